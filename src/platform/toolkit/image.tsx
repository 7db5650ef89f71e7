/**
 * Images that also take the name of a picture that belongs to the app, such as `icon_lock`.
 */
import type { ComponentProps } from 'react';
import type { ImageBackgroundProps, ImageProps, ImageResizeMode, ImageStyle, ViewStyle } from 'react-native';
import { View, Image as WebImage } from 'react-native-web';
import { pictureAddress } from '#/platform/pictures';
import { StyleSheet } from './style-sheet';

/** The name of a picture in the package: unlike an address, it has neither a scheme nor a path. */
function pictureName(source: ImageProps['source']): string | undefined {
  if (typeof source !== 'object' || Array.isArray(source) || !source || !('uri' in source)) return undefined;
  return source.uri && !/[:/]/.test(source.uri) ? source.uri : undefined;
}

const sizes: Record<ImageResizeMode, string> = {
  cover: 'cover',
  contain: 'contain',
  stretch: '100% 100%',
  center: 'auto',
  repeat: 'auto',
  none: 'auto',
};

/** A tint fills the picture's shape: as a mask it stays sharp, and may be animated. */
function look(address: string | undefined, mode: ImageResizeMode, tint: unknown): ViewStyle {
  if (!address) return {};
  const [image, size] = [`url("${address}")`, sizes[mode]];
  const repeat = mode === 'repeat' ? 'repeat' : 'no-repeat';
  const style = tint
    ? { maskImage: image, maskSize: size, maskPosition: 'center', maskRepeat: repeat, backgroundColor: tint }
    : { backgroundImage: image, backgroundSize: size, backgroundPosition: 'center', backgroundRepeat: repeat };
  // The types know a phone's styles only.
  return style as ViewStyle;
}

function Picture({ name, ...props }: ImageProps & { name: string }) {
  const { source, style, resizeMode, tintColor, ...rest } = props;
  const { resizeMode: mode, tintColor: tint, ...box } = StyleSheet.flatten(style) ?? ({} as ImageStyle);
  const role = props.accessibilityLabel ? 'img' : undefined;

  return (
    <View role={role} {...(rest as ComponentProps<typeof View>)} style={[{ overflow: 'hidden' }, box as ViewStyle]}>
      <View
        style={[StyleSheet.absoluteFill, look(pictureAddress(name), resizeMode ?? mode ?? 'cover', tintColor ?? tint)]}
      />
    </View>
  );
}

function AnyImage(props: ImageProps) {
  const name = pictureName(props.source);
  return name ? <Picture {...props} name={name} /> : <WebImage {...props} />;
}

export const Image = Object.assign(AnyImage, {
  getSize: WebImage.getSize,
  prefetch: WebImage.prefetch,
  queryCache: WebImage.queryCache,
  resolveAssetSource: WebImage.resolveAssetSource,
});

export function ImageBackground({ children, style, imageStyle, imageRef, ...image }: ImageBackgroundProps) {
  return (
    <View style={style}>
      <Image {...image} style={[StyleSheet.absoluteFill, imageStyle]} />
      {children}
    </View>
  );
}

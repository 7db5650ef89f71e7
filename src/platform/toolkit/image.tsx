/**
 * Images that also take the name of a picture that belongs to the app, such as `icon_lock`.
 */
import type { ComponentProps, CSSProperties } from 'react';
import type { ImageBackgroundProps, ImageProps, ImageResizeMode, ImageStyle, ViewStyle } from 'react-native';
import { View } from 'react-native-web';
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

const fits: Record<ImageResizeMode, CSSProperties['objectFit']> = {
  cover: 'cover',
  contain: 'contain',
  stretch: 'fill',
  center: 'scale-down',
  repeat: 'none',
  none: 'none',
};

/** Shows nothing where there is nothing to load. */
function Photo({ source, mode }: { source: ImageProps['source']; mode: ImageResizeMode }) {
  const [first] = [source].flat();
  const address = typeof first === 'object' ? first.uri : undefined;
  const place = { position: 'absolute', inset: 0, width: '100%', height: '100%' } as const;
  // Another picture must not look like the last one until it has come.
  return <img alt="" draggable={false} key={address} src={address} style={{ ...place, objectFit: fits[mode] }} />;
}

function AnyImage({ source, style, resizeMode, tintColor, ...rest }: ImageProps) {
  const { resizeMode: styledMode, tintColor: tint, ...box } = StyleSheet.flatten(style) ?? ({} as ImageStyle);
  const mode = resizeMode ?? styledMode ?? 'cover';
  const name = pictureName(source);
  const role = rest.accessibilityLabel ? 'img' : undefined;

  return (
    <View role={role} {...(rest as ComponentProps<typeof View>)} style={[{ overflow: 'hidden' }, box as ViewStyle]}>
      {name ? (
        <View style={[StyleSheet.absoluteFill, look(pictureAddress(name), mode, tintColor ?? tint)]} />
      ) : (
        <Photo mode={mode} source={source} />
      )}
    </View>
  );
}

/** Fails when there is no such picture. */
const prefetch = (address: string) =>
  new Promise<boolean>((resolve, reject) => {
    const picture = document.createElement('img');
    picture.onload = () => resolve(true);
    picture.onerror = () => reject(new Error(`There is no picture at ${address}`));
    picture.src = address;
  });

export const Image = Object.assign(AnyImage, { prefetch });

export function ImageBackground({ children, style, imageStyle, imageRef, ...image }: ImageBackgroundProps) {
  return (
    <View style={style}>
      <Image {...image} style={[StyleSheet.absoluteFill, imageStyle]} />
      {children}
    </View>
  );
}

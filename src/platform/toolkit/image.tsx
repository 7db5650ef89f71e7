/**
 * Images that also take the name of a picture that belongs to the app, such as `icon_lock`.
 */
import { type ComponentProps, type CSSProperties, useId, useState } from 'react';
import type {
  ColorValue,
  ImageBackgroundProps,
  ImageProps,
  ImageResizeMode,
  ImageStyle,
  ViewStyle,
} from 'react-native';
import { View } from 'react-native-web';
import { pictureAddress } from '#/platform/pictures';
import { shape } from '#/platform/shapes';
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

/** A picture takes four bytes for each of them, however small it is drawn. */
const MOST_POINTS = 4096 * 4096;

const isBearable = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight <= MOST_POINTS;

interface PhotoProps extends Pick<ImageProps, 'source' | 'tintColor'> {
  mode: ImageResizeMode;
}

/** Shows nothing where there is nothing to load, nor what would take more memory than a phone has. */
function Photo({ source, mode, tintColor }: PhotoProps) {
  const tint = useId();
  const [first] = [source].flat();
  const address = typeof first === 'object' ? first.uri : undefined;
  const [drawn, setDrawn] = useState<string>();
  const place = { position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: fits[mode] } as const;
  return (
    <>
      {tintColor ? <Tint color={tintColor} id={tint} /> : null}
      <img
        alt=""
        draggable={false}
        // Another picture must not look like the last one until it has come.
        key={address}
        onLoad={({ currentTarget }) => {
          if (isBearable(currentTarget)) setDrawn(address);
        }}
        src={address}
        // Its size is known once it has come, and only a drawn one is unpacked.
        style={{
          ...place,
          filter: tintColor ? `url("#${tint}")` : undefined,
          visibility: drawn === address ? undefined : 'hidden',
        }}
      />
    </>
  );
}

/** A mask would need the leave of the picture's server. */
const Tint = ({ color, id }: { color: ColorValue; id: string }) => (
  <svg aria-hidden="true" height="0" style={{ position: 'absolute' }} width="0">
    <filter id={id}>
      <feFlood floodColor={String(color)} />
      <feComposite in2="SourceAlpha" operator="in" />
    </filter>
  </svg>
);

function AnyImage({ source, style, resizeMode, tintColor, ...rest }: ImageProps) {
  const { resizeMode: styledMode, tintColor: tint, ...box } = StyleSheet.flatten(style) ?? ({} as ImageStyle);
  const mode = resizeMode ?? styledMode ?? 'cover';
  const name = pictureName(source);
  const role = rest.accessibilityLabel ? 'img' : undefined;

  return (
    <View role={role} {...(rest as ComponentProps<typeof View>)} style={[{ overflow: 'hidden' }, box as ViewStyle]}>
      {name ? (
        <View
          {...(tintColor || tint ? shape.full : undefined)}
          style={[StyleSheet.absoluteFill, look(pictureAddress(name), mode, tintColor ?? tint)]}
        />
      ) : (
        <Photo mode={mode} source={source} tintColor={tintColor ?? tint} />
      )}
    </View>
  );
}

/** Fails when there is no such picture, or none that will be shown. */
const prefetch = (address: string) =>
  new Promise<boolean>((resolve, reject) => {
    const picture = document.createElement('img');
    const fail = () => reject(new Error(`There is no picture at ${address}`));
    picture.onload = () => (isBearable(picture) ? resolve(true) : fail());
    picture.onerror = fail;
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

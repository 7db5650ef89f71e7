/**
 * Images. Instead of an address, they also accept the name of one of the app's own pictures, such as `icon_lock`.
 */
import { type ComponentProps, type CSSProperties, useEffect, useId, useRef, useState } from 'react';
import type {
  ColorValue,
  ImageBackgroundProps,
  ImageProps,
  ImageResizeMode,
  ImageStyle,
  ViewStyle,
} from 'react-native';
import { View } from 'react-native-web';
import { growingPause } from '#/platform/growing-pause';
import { pictureAddress } from '#/platform/pictures';
import { shape } from '#/platform/shapes';
import { StyleSheet } from './style-sheet';

/**
 * Returns the name if the source is one of the app's own pictures. Unlike an address, a name has no scheme and no path.
 */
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

/**
 * Returns the style that shows a picture. With a tint, the picture is a mask over the colour, so that it stays sharp
 * and can be animated.
 */
function look(address: string | undefined, mode: ImageResizeMode, tint: unknown): ViewStyle {
  if (!address) return {};
  const [image, size] = [`url("${address}")`, sizes[mode]];
  const repeat = mode === 'repeat' ? 'repeat' : 'no-repeat';
  const style = tint
    ? { maskImage: image, maskSize: size, maskPosition: 'center', maskRepeat: repeat, backgroundColor: tint }
    : { backgroundImage: image, backgroundSize: size, backgroundPosition: 'center', backgroundRepeat: repeat };
  // The types only know the styles of phones.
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

/** The most pixels that a picture may have. Each takes four bytes of memory, however small the picture is drawn. */
const MOST_POINTS = 4096 * 4096;

const isBearable = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight <= MOST_POINTS;

interface PhotoProps {
  address?: string;
  mode: ImageResizeMode;
  tint?: ColorValue;
}

/**
 * Shows a picture from an address. Shows nothing if there is none, or if it would take more memory than a phone has. If
 * it can't be loaded now, it is tried again later.
 */
function Photo({ address, mode, tint }: PhotoProps) {
  const tintId = useId();
  const [isDrawn, setIsDrawn] = useState(false);
  const [attempt, setAttempt] = useState(1);
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pause.current), []);
  const place = { position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: fits[mode] } as const;
  return (
    <>
      {tint ? <Tint color={tint} id={tintId} /> : null}
      <img
        alt=""
        draggable={false}
        // Only a new element loads the picture again.
        key={attempt}
        onError={() => {
          pause.current = setTimeout(setAttempt, growingPause(attempt), attempt + 1);
        }}
        onLoad={({ currentTarget }) => setIsDrawn(isBearable(currentTarget))}
        src={address}
        // The picture is hidden until its size is known. The browser only unpacks it when it is drawn.
        style={{
          ...place,
          filter: tint ? `url("#${tintId}")` : undefined,
          visibility: isDrawn ? undefined : 'hidden',
        }}
      />
    </>
  );
}

/** Colours a picture by a filter, because a mask would need permission from the picture's server. */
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
  const [first] = [source].flat();
  const address = typeof first === 'object' ? first.uri : undefined;
  const role = rest.accessibilityLabel ? 'img' : undefined;

  return (
    <View role={role} {...(rest as ComponentProps<typeof View>)} style={[{ overflow: 'hidden' }, box as ViewStyle]}>
      {name ? (
        <View
          {...(tintColor || tint ? shape.full : undefined)}
          style={[StyleSheet.absoluteFill, look(pictureAddress(name), mode, tintColor ?? tint)]}
        />
      ) : (
        // A new one for each address, so that the last picture disappears before the next one has loaded.
        <Photo address={address} key={address} mode={mode} tint={tintColor ?? tint} />
      )}
    </View>
  );
}

/** Loads a picture before it is needed. Resolves to `false` if it is too large to be shown, and rejects without one. */
const prefetch = (address: string) =>
  new Promise<boolean>((resolve, reject) => {
    const picture = document.createElement('img');
    picture.onload = () => resolve(isBearable(picture));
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

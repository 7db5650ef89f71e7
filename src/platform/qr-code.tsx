/**
 * Draws a QR code. It is dark on white in every theme, because many readers can't read light codes on a dark ground.
 */
import { useMemo } from 'react';
import { Image, type ImageStyle, type StyleProp } from 'react-native';
import { encode } from 'uqr';

export type QRCodeProps = {
  value: string;
  bgColor?: string;
  fgColor?: string;
  style?: StyleProp<ImageStyle>;
};

/** Returns one path for all dark squares. Each is one unit wide, and the margin has two units. */
function draw(value: string, background: string, foreground: string): string {
  const { data, size } = encode(value, { border: 2 });
  const modules = data.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : [])));
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" shape-rendering="crispEdges">`,
    `<path fill="${background}" d="M0 0h${size}v${size}H0z"/><path fill="${foreground}" d="${modules.join('')}"/></svg>`,
  ].join('');
}

export function QRCode({ value, bgColor = '#fff', fgColor = '#0b1020', style }: QRCodeProps) {
  const uri = useMemo(
    () => `data:image/svg+xml,${encodeURIComponent(draw(value, bgColor, fgColor))}`,
    [value, bgColor, fgColor],
  );
  return <Image source={{ uri }} resizeMode="contain" accessibilityLabel={value} style={style} />;
}

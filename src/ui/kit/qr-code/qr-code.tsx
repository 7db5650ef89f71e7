/**
 * A text as a square QR code.
 */
import type { ImageStyle, StyleProp } from 'react-native';
import { QRCode as QRCodeView } from '#/platform/qr-code';

export interface QRCodeProps {
  value: string;
  size: number;
  backgroundColor?: string;
  foregroundColor?: string;
  style?: StyleProp<ImageStyle>;
}

export function QRCode({ value, size, backgroundColor, foregroundColor, style }: QRCodeProps) {
  return (
    <QRCodeView
      bgColor={backgroundColor}
      fgColor={foregroundColor}
      style={[{ width: size, height: size }, style]}
      value={value}
    />
  );
}

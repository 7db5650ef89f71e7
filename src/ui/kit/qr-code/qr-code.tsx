/**
 * Shows a text as a square QR code. The background is white in every theme, because cameras look for a dark code on a
 * light background.
 */
import { type ImageStyle, type StyleProp, View } from 'react-native';
import { AppSizes, StyleService } from '#/app/theme';
import { QRCode as QRCodeView } from '#/platform/qr-code';

export interface QRCodeProps {
  value: string;
  /** The size of the code itself, without the white border. */
  size: number;
  backgroundColor?: string;
  foregroundColor?: string;
  style?: StyleProp<ImageStyle>;
}

export function QRCode({ value, size, backgroundColor, foregroundColor, style }: QRCodeProps) {
  return (
    <View style={styles.frame}>
      <QRCodeView
        bgColor={backgroundColor}
        fgColor={foregroundColor}
        style={[{ width: size, height: size }, style]}
        value={value}
      />
    </View>
  );
}

const styles = StyleService.create({
  frame: {
    alignSelf: 'center',
    padding: AppSizes.paddingMid,
    backgroundColor: '$white',
    borderColor: '$transparentContrast',
    borderRadius: AppSizes.cardRadius,
    borderWidth: 1,
  },
});

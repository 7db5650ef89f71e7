/*
 * Shows a QR code and avatars made from text.
 */
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { QRCode, TextAvatar } from '#/ui/kit';
import type { Examples } from '../show-examples';

export const examples: Examples = {
  'An address': () => <QRCode size={150} value="rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh" />,
  // Covers several words, one lowercase word and no label.
  Initials: () => (
    <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
      <TextAvatar label="Mary Ann Evans" />
      <TextAvatar label="savings" />
      <TextAvatar />
    </View>
  ),
};

/**
 * Tells people, below the field, why their text isn't an amount.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';

export function AmountRefusal({ reason }: { reason?: string }) {
  if (!reason) return null;
  return (
    <Text role="alert" style={[AppStyles.subtext, AppStyles.colorRed, AppStyles.textCenterAligned]}>
      {reason}
    </Text>
  );
}

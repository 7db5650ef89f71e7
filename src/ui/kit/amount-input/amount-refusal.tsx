/**
 * Says, below an amount that is being typed, why it is none.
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

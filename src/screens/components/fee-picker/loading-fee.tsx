/*
 * Fills the place of the fee row until an offer arrives, and shares its row style so that the
 * minimum height stays the same.
 */
import { type StyleProp, Text, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Card, LoadingIndicator } from '#/ui/kit';
import { styles } from './styles';

/** Shown while a fee loads. */
export function LoadingFee({ style }: { style?: StyleProp<ViewStyle> }) {
  return (
    <Card style={[styles.row, style]}>
      <LoadingIndicator />
      <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>{`${Localize.t('global.loading')}...`}</Text>
    </Card>
  );
}

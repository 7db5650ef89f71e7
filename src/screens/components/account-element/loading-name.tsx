/*
 * Draws a greyed loading text and a spinner in one row, to stand where the name of an account or
 * issuer will appear.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { LoadingIndicator } from '#/ui/kit';

/** Shown while a name is looked up. */
export function LoadingName() {
  return (
    <View style={[AppStyles.row, AppStyles.centerAligned]}>
      <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>{`${Localize.t('global.loading')}... `}</Text>
      <LoadingIndicator />
    </View>
  );
}

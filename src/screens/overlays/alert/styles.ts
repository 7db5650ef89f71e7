/*
 * Lays out the alert's buttons, side by side in a row or stacked in a column.
 */
import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignSelf: 'stretch', gap: AppSizes.paddingExtraSml, marginTop: 30 },
  column: { alignSelf: 'stretch', marginTop: 15 },
  stacked: { marginTop: 10 },
});

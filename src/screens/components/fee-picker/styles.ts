/*
 * Lays out the row for a cost or its loading state; the high variants override only ground, size
 * and colour, so they must follow the base styles.
 */
import { AppFonts, StyleService } from '#/app/theme';

const { base, h5, subtext } = AppFonts;

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 50, paddingVertical: 10 },
  highRow: { backgroundColor: '$lightRed' },
  cost: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  amount: { flex: 1, fontFamily: base.familyMonoBold, fontSize: subtext.size, color: '$textPrimary' },
  highAmount: { fontSize: h5.size, color: '$red' },
});

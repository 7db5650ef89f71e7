/*
 * Gives the payment summary its spacing, fonts and colours. `summary-step.tsx` picks the entries
 * by key, and the component may add a value that depends on what it draws.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { base, h4, subtext } = AppFonts;

/**
 * `amount` has no font size, because `WholeAmount` adds one that depends on its text. `worth` is a
 * tenth smaller than `fee`: a subtext size of 20 would give 18.
 */
export const styles = StyleService.create({
  page: { flex: 1, alignSelf: 'stretch' },
  content: { padding: AppSizes.paddingSml, paddingTop: 10 },
  // Keeps the button away from the focus ring of the field below it.
  all: { marginBottom: 3 },
  parties: { marginBottom: AppSizes.paddingMid },
  rule: { marginVertical: 10 },
  tagRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10, marginTop: 10 },
  tagLabel: { flexShrink: 1, fontFamily: base.family, fontSize: subtext.size, color: '$textSecondary' },
  tag: { fontFamily: base.familyMonoBold, color: '$textPrimary' },
  amountBox: { alignItems: 'center', gap: 5, paddingVertical: 8 },
  amount: { fontFamily: base.familyMonoBold, color: '$blue', textAlign: 'center' },
  sentAmount: { fontFamily: base.familyMonoBold, fontSize: h4.size, color: '$textPrimary' },
  worth: { fontFamily: base.familyMono, fontSize: subtext.size * 0.9, color: '$textSecondary' },
  fee: { fontFamily: base.familyMonoBold, fontSize: subtext.size, color: '$textPrimary' },
});

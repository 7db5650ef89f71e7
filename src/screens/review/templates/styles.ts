import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { base, h5, subtext } = AppFonts;

/** The styles that all templates share. */
export const TemplateStyles = StyleService.create({
  /** Letters can have many marks above and below them. `overflow` keeps those from covering other texts. */
  value: { fontFamily: base.familyMonoBold, fontSize: subtext.size, color: '$textPrimary', overflow: 'hidden' },
  large: { fontSize: h5.size },
  danger: { color: '$red' },
  field: { marginBottom: AppSizes.paddingMid },
  list: { gap: 10 },
  /** The field around the account has a margin already. */
  account: { paddingVertical: 0 },

  amountBox: { alignItems: 'center', gap: 5, paddingVertical: 12 },
  /** For an amount that isn't the main one. */
  amountBoxLow: { paddingVertical: 6 },
  amountBoxOnTint: { backgroundColor: '$lightGrey' },
  amountInput: { fontFamily: base.familyMonoBold, color: '$blue', textAlign: 'center' },
  amountLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', maxWidth: '100%', gap: 10 },
  amountCurrency: { flexShrink: 1 },
  rateContainer: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: 10,
  },
  rateText: { fontFamily: base.familyMono, fontSize: 0.9 * subtext.size, color: '$textSecondary' },

  columns: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 10 },
  half: { flexGrow: 1, flexBasis: '40%' },
  wholeLine: { flexBasis: '100%' },
  /** The captions of two amounts may take a different number of lines. */
  halfAmount: { alignSelf: 'flex-end' },

  box: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  boxLine: { width: '100%' },
  boxLabel: { fontFamily: base.family, fontSize: subtext.size, color: '$textSecondary' },

  chips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 5 },
  hookParamText: {
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: AppSizes.borderRadius,
    backgroundColor: '$tint',
  },

  /** The last row inside has a margin already. */
  objectTemplateChildContainer: { paddingBottom: 0 },
});

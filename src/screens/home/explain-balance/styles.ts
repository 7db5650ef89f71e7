import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  explanation: { marginBottom: AppSizes.paddingSml, color: '$textSecondary' },
  warning: { marginBottom: 10 },
  native: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  nativeAmount: {
    flex: 1,
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.h5.size,
    textAlign: 'right',
    color: '$textPrimary',
  },
  grey: { color: '$textSecondary' },
  // The pictures differ a little in width. With the same width for all, the texts beside them are aligned.
  picture: { width: AppSizes.scale(32), alignItems: 'center' },
  row: { paddingVertical: 6 },
  // Covers the rows that scroll below it.
  total: { backgroundColor: '$background' },
  note: { fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
});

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
  // Their widths differ a little, the texts beside them stand on one line.
  picture: { width: AppSizes.scale(32), alignItems: 'center' },
  row: { paddingVertical: 6 },
  // The others pass beneath it.
  total: { backgroundColor: '$background' },
  note: { fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
});

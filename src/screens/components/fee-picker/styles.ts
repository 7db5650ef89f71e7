import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 50, paddingVertical: 10 },
  amount: {
    flex: 1,
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.subtext.size,
    color: '$textPrimary',
  },
});

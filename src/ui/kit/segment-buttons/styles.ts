import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { flexGrow: 0 },
  item: { marginRight: AppSizes.paddingExtraSml },
  label: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size, color: '$grey' },
  labelActive: { color: '$textContrast' },
});

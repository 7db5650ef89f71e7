import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  // The ring of a focused choice needs room inside of what scrolls.
  row: { flexGrow: 0, margin: -4 },
  content: { padding: 4, gap: AppSizes.paddingExtraSml },
  label: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size, color: '$grey' },
  labelActive: { color: '$textContrast' },
});

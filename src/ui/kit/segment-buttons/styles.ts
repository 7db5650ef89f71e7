import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  // The row cuts off its content, so it needs some room for the outline of the focus.
  row: { flexGrow: 0, margin: -4 },
  content: { padding: 4, gap: AppSizes.paddingExtraSml },
  label: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size, color: '$grey' },
  labelActive: { color: '$textContrast' },
});

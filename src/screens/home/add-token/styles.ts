import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  explanation: { marginBottom: AppSizes.paddingSml, textAlign: 'center', color: '$textSecondary' },
  middle: { flex: 1, justifyContent: 'center', gap: 10 },
  // The background of a chosen row is 10 wider than its content on both sides.
  columns: { flex: 1, flexDirection: 'row', gap: 10, marginHorizontal: -10 },
  column: { flex: 1, minWidth: 0 },
  rule: { width: 1, backgroundColor: '$transparentContrast' },
  title: { paddingHorizontal: 10 },
  rows: { gap: 5, paddingHorizontal: 10, paddingBottom: 10 },
  name: { fontFamily: AppFonts.base.family },
  chosen: { color: '$blue' },
  footer: { paddingVertical: AppSizes.paddingMid },
});

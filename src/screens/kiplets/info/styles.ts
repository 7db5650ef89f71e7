/*
 * Styles of the Kiplet info sheet, where `gap` on the parents does most of the spacing and the
 * label takes its colour from a `$` name instead of a fixed value.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  header: { flexDirection: 'row', gap: AppSizes.paddingExtraSml },
  // Centres the icon next to the button.
  icon: { marginTop: AppSizes.scale(1.5) },
  body: { gap: 20, paddingBottom: AppSizes.paddingSml },
  block: { gap: 5 },
  label: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
  amounts: { gap: 10 },
  choose: { alignSelf: 'flex-start', marginTop: 5 },
  footer: { flexDirection: 'row', gap: 10, paddingVertical: 15 },
  footerButton: { flex: 1 },
});

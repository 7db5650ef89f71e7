/*
 * Styles the card around the address and pushes the footer to the bottom through its automatic top
 * margin.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  addressBox: { gap: 15, padding: 10, paddingTop: 20 },
  address: {
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.p.size,
    textAlign: 'center',
    color: '$textPrimary',
  },
  footer: { marginTop: 'auto', paddingBottom: AppSizes.paddingSml },
});

import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  addressBox: { gap: 15, padding: 10, paddingTop: 20 },
  address: {
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.p.size,
    textAlign: 'center',
    color: '$textPrimary',
  },
  code: {
    alignSelf: 'center',
    marginTop: 5,
    padding: 15,
    backgroundColor: '$white',
    borderColor: '$transparentContrast',
    borderRadius: AppSizes.cardRadius,
    borderWidth: 1,
  },
  footer: { marginTop: 'auto', paddingBottom: AppSizes.paddingSml },
});

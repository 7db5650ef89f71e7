import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  unmeasured: { opacity: 0 },
  fullText: { position: 'absolute', top: 0, left: 0, opacity: 0 },
  footer: { flexDirection: 'row', alignSelf: 'center', alignItems: 'center', paddingVertical: 5 },
  footerText: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.small.size,
    color: '$grey',
    marginRight: 5,
  },
});

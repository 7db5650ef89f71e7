import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  unmeasured: { opacity: 0 },
  /** Takes no room, also not in a scroll view around it. */
  measured: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: 0,
    overflow: 'hidden',
    visibility: 'hidden',
  },
  footer: { flexDirection: 'row', alignSelf: 'center', alignItems: 'center', paddingVertical: 5 },
  footerText: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.small.size,
    color: '$grey',
    marginRight: 5,
  },
});

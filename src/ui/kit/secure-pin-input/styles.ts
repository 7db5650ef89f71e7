import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { moderateScale, verticalScale } = AppSizes;

/** On a low screen, a condensed keypad is closer to the dots. */
const isLow = AppSizes.screen.height < 800;

export const styles = StyleService.create({
  // In a window that has become low, as in a split screen, the keys shrink, so that people can reach the last ones.
  container: {
    flexShrink: 1,
    alignItems: 'center',
  },
  // Gives way before the keys do, because people miss keys that are too low.
  code: {
    flexShrink: 99,
    minHeight: 30,
  },
  dots: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    height: verticalScale(80),
  },
  dotsCondensed: {
    height: verticalScale(isLow ? 50 : 65),
  },
  dot: {
    width: 18,
    height: 18,
    marginHorizontal: 12,
    backgroundColor: '$silver',
    borderRadius: 9,
    opacity: 0.3,
  },
  dotFilled: {
    backgroundColor: '$blueInk',
    opacity: 1,
  },
  keypad: {
    flexShrink: 1,
    width: AppSizes.screen.width,
    marginTop: verticalScale(50),
    touchAction: 'none',
  },
  keypadCondensed: {
    marginTop: verticalScale(isLow ? 20 : 50),
  },
  row: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    flexShrink: 1,
    height: verticalScale(65) + 10,
  },
  key: {
    width: moderateScale(90),
    margin: 5,
    borderRadius: 45,
  },
  keyContent: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 45,
  },
  digit: {
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.h3.size,
    color: '$textPrimary',
  },
  // They give way first when the keys shrink. Otherwise they would stand on the digits below them.
  letters: {
    flexShrink: 1,
    overflow: 'hidden',
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.base.size * 0.65,
    letterSpacing: 2,
    color: '$textPrimary',
  },
  icon: {
    tintColor: '$contrast',
  },
});

/*
 * Lays out the boxes in one row, where `flex: 1` gives them equal widths and the height stops
 * growing at 70. The hidden field is absolute and transparent, so it takes no room from the boxes
 * but stays mounted and can hold the focus.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { verticalScale } = AppSizes;

export const styles = StyleService.create({
  container: {
    flexDirection: 'row',
    width: '92%',
    alignSelf: 'center',
  },
  box: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    height: Math.min(verticalScale(55), 70),
    marginHorizontal: 5,
    backgroundColor: '$tint',
    borderColor: '$grey',
    borderRadius: verticalScale(10),
    borderWidth: 1,
  },
  boxActive: {
    backgroundColor: '$lightBlue',
    borderColor: '$blueInk',
  },
  digit: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.h2.size,
    color: '$blueInk',
  },
  hiddenField: {
    position: 'absolute',
    width: 1,
    height: 1,
    opacity: 0,
  },
});

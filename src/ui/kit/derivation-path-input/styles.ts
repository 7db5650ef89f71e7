/*
 * Makes three separate inputs look like one field. The container draws the background, the border
 * and the focus ring, so `level` turns off its own outline. The levels share the width that the
 * fixed texts leave.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';
import { focusRing } from '#/ui/kit/focus-ring';

/**
 * The height is at least 55: a share of 49 becomes 55, but 63 stays.
 */
export const styles = StyleService.create({
  container: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    width: '100%',
    height: Math.max(AppSizes.heightPercentageToDP(7), 55),
    backgroundColor: '$tint',
    borderColor: '$lightGrey',
    borderRadius: 10,
    borderWidth: 2,
  },
  containerFocused: focusRing,
  refusal: {
    marginTop: 10,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.subtext.size,
    textAlign: 'center',
    color: '$red',
  },
  fixed: {
    marginHorizontal: 10,
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.subtext.size,
    color: '$textSecondary',
  },
  level: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    paddingLeft: 0,
    paddingRight: 20,
    textAlign: 'left',
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.subtext.size,
    color: '$blueInk',
    outlineWidth: 0,
  },
});

/*
 * The look of the passphrase field and of the strength bar below it, which share these styles.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';
import { focusRing } from '#/ui/kit/focus-ring';

const { heightPercentageToDP } = AppSizes;

/**
 * The input has no outline of its own, because the row around it shows the focus. Its `minWidth`
 * of 0 lets it shrink beside the toggle. The track cuts the bar off at its round corners. The
 * label is placed 18 from the top, just below the track, which is 15 high.
 */
export const styles = StyleService.create({
  container: {
    alignSelf: 'stretch',
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    height: heightPercentageToDP(7),
    backgroundColor: '$tint',
    borderRadius: 12,
  },
  rowFocused: focusRing,
  input: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    paddingLeft: 15,
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.p.size,
    color: '$blueInk',
    outlineWidth: 0,
  },
  toggle: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 50,
    height: '100%',
  },
  icon: {
    tintColor: '$contrast',
  },
  iconDisabled: {
    tintColor: '$grey',
  },
  strength: {
    height: heightPercentageToDP(6),
    marginVertical: 5,
  },
  track: {
    height: 15,
    paddingHorizontal: 2,
    backgroundColor: '$tint',
    borderRadius: 12,
    overflow: 'hidden',
  },
  bar: {
    height: 15,
    borderRadius: 12,
  },
  strengthLabel: {
    position: 'absolute',
    top: 18,
    right: 0,
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.base.size * 0.7,
    color: '$textPrimary',
  },
});

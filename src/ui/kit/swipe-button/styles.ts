import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { scale } = AppSizes;

/** The empty space that screens leave at least around the track. */
const margin = 15;

export const styles = StyleService.create({
  track: {
    alignSelf: 'stretch',
    height: scale(55),
    justifyContent: 'center',
    backgroundColor: '$blue',
    borderColor: '$blue',
    borderWidth: 1,
    borderRadius: scale(55) * 0.25,
  },
  trackSecondary: {
    backgroundColor: '$green',
    borderColor: '$green',
  },
  trackDisabled: {
    opacity: 0.8,
    backgroundColor: '$silver',
    borderColor: '$silver',
  },
  label: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.h5.size * 0.9,
    textAlign: 'center',
    color: '$white',
  },
  labelSecondary: {
    color: '$darkGrey',
  },
  /** Leaves as much room at both ends as the thumb needs at rest. */
  labelArea: {
    position: 'absolute',
    left: scale(45) + 15,
    right: scale(45) + 15,
    pointerEvents: 'none',
  },
  /** The thumb is one width too far to the left. `rest`, its translation at rest, moves it to its place. */
  thumb: {
    alignItems: 'center',
    justifyContent: 'center',
    width: scale(45),
    height: scale(44),
    marginVertical: 1,
    marginHorizontal: 5,
    left: -scale(45),
    backgroundColor: '$transparentWhite',
    borderRadius: scale(45) * 0.21,
    cursor: 'pointer',
    touchAction: 'none',
  },
  /**
   * Enlarges the thumb for fingers, which are less exact than the mouse. It fills the space around the track, but never
   * covers a field beside it.
   */
  touchArea: {
    position: 'absolute',
    top: -scale(5) - margin,
    bottom: -scale(5) - margin,
    left: -5 - margin,
    right: -50,
  },
  icon: {
    tintColor: '$white',
  },
  iconSecondary: {
    tintColor: '$darkGrey',
  },
  plain: {
    flex: 1,
    justifyContent: 'center',
    borderRadius: scale(55) * 0.25,
  },
  unseen: {
    position: 'absolute',
    width: 1,
    height: 1,
    opacity: 0,
    pointerEvents: 'none',
  },
});

/*
 * Styles for the two forms of the network button: a pill with a segment for each main network, and
 * a button that opens the list.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/**
 * The default height of the list button. Its corner radius is half of this, even if a caller sets
 * another height.
 */
export const buttonHeight = AppSizes.scale(30);
/**
 * At a scale of 1, the padding leaves 27 of the 31 for a segment. Its radius of 15.5 is more than
 * half of that, so its ends are fully round.
 */
export const pillHeight = AppSizes.scale(31);

export const styles = StyleService.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    backgroundColor: '$tint',
    borderRadius: buttonHeight / 2,
  },
  name: {
    flexShrink: 1,
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.base.size * 0.9,
    color: '$textPrimary',
  },
  /** Keeps the arrow at the end of a button that is wider than its name. */
  chevron: { marginLeft: 'auto' },

  pill: {
    flexDirection: 'row',
    height: pillHeight,
    padding: 2,
    backgroundColor: '$tint',
    borderRadius: pillHeight / 2,
  },
  segment: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: pillHeight / 2,
  },
  segmentCurrent: {
    backgroundColor: '$white',
    shadowColor: '$black',
    shadowOffset: { width: 0, height: 1 },
    shadowOpacity: 0.15,
    shadowRadius: 2,
  },
  segmentLabel: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.base.size * 0.9,
    color: '$textSecondary',
  },
  segmentLabelCurrent: { color: '$black' },
});

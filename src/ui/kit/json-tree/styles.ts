/*
 * Styles the nested rows of the JSON tree. Every node draws its children inside its own `content`,
 * so the indents of the levels add up.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/** High enough to press a single line with a finger. */
const lineHeight = AppFonts.small.size * 1.8;
/**
 * Shared by the dotted guide and the mark of an open branch.
 */
const guideColor = StyleService.select({ light: '$silver', dark: '$light' });

/**
 * An indented level moves its content by 4 + 1 + 3 + 5 = 13 points, so twelve levels take 156.
 * `string`, `number` and `boolean` set only a colour and take their font from `value`.
 */
export const styles = StyleService.create({
  node: {
    flexDirection: 'row',
    overflow: 'hidden',
  },
  guide: {
    marginLeft: 4,
    marginRight: 3,
    borderLeftWidth: 1,
    borderStyle: 'dotted',
    borderColor: guideColor,
  },
  content: {
    flex: 1,
  },
  indented: {
    paddingLeft: 5,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
  },
  mark: {
    marginRight: 3,
    borderRadius: AppSizes.borderRadius,
    borderWidth: 1,
  },
  markClosed: {
    borderColor: '$red',
    tintColor: '$red',
  },
  markOpen: {
    borderColor: guideColor,
    tintColor: guideColor,
  },
  name: {
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.small.size,
    lineHeight,
    color: '$textSecondary',
  },
  value: {
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.small.size,
    lineHeight,
    color: '$textPrimary',
  },
  string: {
    color: '$greenInk',
  },
  number: {
    color: '$blueInk',
  },
  boolean: {
    color: '$textSecondary',
  },
});

/*
 * Draws the block as a title, a content area and a footer. `area` cuts off the content while its
 * height moves, and `closed` takes it out of the layout afterwards.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/**
 * The container doesn't clip, so the title and the footer round their own outer corners with the
 * same radius.
 */
const { cardRadius } = AppSizes;

export const styles = StyleService.create({
  container: {
    width: '100%',
    backgroundColor: '$tint',
    borderRadius: cardRadius,
  },
  title: {
    padding: 10,
    backgroundColor: '$lightGrey',
    borderTopLeftRadius: cardRadius,
    borderTopRightRadius: cardRadius,
  },
  titleText: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.subtext.size,
    color: '$textPrimary',
  },
  area: {
    overflow: 'hidden',
  },
  closed: {
    display: 'none',
  },
  content: {
    padding: 10,
  },
  footer: {
    alignItems: 'center',
    padding: 5,
    backgroundColor: '$lightGrey',
    borderBottomLeftRadius: cardRadius,
    borderBottomRightRadius: cardRadius,
  },
  icon: {
    tintColor: '$contrast',
  },
});

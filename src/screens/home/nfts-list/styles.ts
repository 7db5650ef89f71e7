/*
 * Styles the filter, the list and its rows. The negative margin of the list and the equal padding
 * of its content cancel out, so rows keep their place while the scroll area is wider.
 */
import { AppSizes, StyleService } from '#/app/theme';

const { paddingSml, scale } = AppSizes;

/**
 * The height of `item` must match ListItem.Height.
 */
export const styles = StyleService.create({
  search: { marginVertical: 10 },
  list: { marginHorizontal: -paddingSml },
  content: { paddingHorizontal: paddingSml },
  loading: { paddingVertical: 30 },
  item: { height: scale(55), paddingVertical: 0 },
  nameless: { color: '$textSecondary' },
  placeholder: {
    width: scale(90),
    height: scale(10),
    marginVertical: 4,
    backgroundColor: '$lightGrey',
    borderRadius: 4,
  },
});

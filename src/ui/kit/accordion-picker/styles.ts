/*
 * Holds the styles of the picker's field, its floating list and the text for an empty list, with
 * one shadow shared by field and list.
 */
import { AppSizes, StyleService } from '#/app/theme';

const { cardRadius } = AppSizes;

const shadow = { shadowColor: '$grey', shadowOpacity: 0.1, shadowRadius: 8 };

/**
 * The picker computes the height of its list from these numbers: `item.height` 70 and
 * `row.marginTop` 2 make its `ROW_HEIGHT` of 72, and `list.padding` 5 on both edges makes the 10
 * that it adds. Change them together.
 */
export const styles = StyleService.create({
  container: {
    padding: 5,
    backgroundColor: '$tint',
    borderRadius: cardRadius,
  },
  containerExpanded: {
    ...shadow,
    shadowOffset: { width: 0, height: 3 },
  },
  empty: {
    marginLeft: 10,
  },
  item: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 70,
    paddingHorizontal: 12,
    borderRadius: 12,
  },
  choice: {
    flex: 1,
  },
  toggle: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 40,
    height: 25,
    backgroundColor: '$contrast',
    borderRadius: 8,
  },
  toggleIcon: {
    tintColor: '$textContrast',
  },
  layer: {
    position: 'absolute',
    inset: 0,
  },
  list: {
    ...shadow,
    position: 'absolute',
    padding: 5,
    backgroundColor: '$tint',
    borderBottomLeftRadius: cardRadius,
    borderBottomRightRadius: cardRadius,
    shadowOffset: { width: 0, height: 8 },
  },
  row: {
    marginTop: 2,
  },
  rowSelected: {
    backgroundColor: '$lightBlue',
  },
  checkMark: {
    tintColor: '$blueInk',
  },
});

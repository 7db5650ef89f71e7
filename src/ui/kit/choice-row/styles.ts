/*
 * Draws a choice with its round mark at the end. The unchecked row already has a transparent
 * border of 3, so checking it only changes colours and doesn't move the content.
 */
import { AppSizes, StyleService } from '#/app/theme';

/**
 * `choicePanelSize` counts the least height plus `marginBottom` for each row, so these have to
 * change together with it.
 */
export const styles = StyleService.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'stretch',
    gap: 10,
    minHeight: AppSizes.scale(80),
    marginBottom: 10,
    paddingHorizontal: 17,
    paddingVertical: 10,
    backgroundColor: '$lightGrey',
    borderColor: '$transparent',
    borderRadius: 20,
    borderWidth: 3,
    // Inside the border, because the list in a sheet cuts off everything beside its rows.
    outlineOffset: -7,
  },
  rowChecked: { backgroundColor: '$tint', borderColor: '$blueInk' },
  content: { flex: 1, minWidth: 0 },
  mark: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: '$greyInk',
    borderRadius: 12,
    borderWidth: 2,
  },
  markChecked: { borderColor: '$blueInk' },
  disc: { width: 12, height: 12, borderRadius: 6, backgroundColor: '$blueInk' },
});

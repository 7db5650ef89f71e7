/*
 * Styles for the fee levels, drawn as rows with a round radio mark. Each row has a transparent
 * border from the start, so selecting it changes only the colour and the contents don't move. Each
 * round part has a radius of half its width.
 */
import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  list: { alignSelf: 'stretch', gap: 10 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    minHeight: 66,
    paddingHorizontal: 17,
    backgroundColor: '$lightGrey',
    borderColor: '$transparent',
    borderRadius: 20,
    borderWidth: 3,
  },
  rowSelected: { backgroundColor: '$tint' },
  mark: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: '$greyInk',
    borderRadius: 13,
    borderWidth: 2,
  },
  disc: { width: 15, height: 15, borderRadius: 7.5 },
  label: { flex: 1, color: '$textSecondary' },
  value: {
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.subtext.size,
    color: '$textSecondary',
  },
});

/*
 * Places the search icon and the clear button over the two ends of the field. The field's side
 * padding of 35 keeps the text away from the icon, which ends at 25 with its usual size of 20. The
 * field has no outline, because its container shows the focus.
 */
import { AppFonts, StyleService } from '#/app/theme';
import { focusRing } from '#/ui/kit/focus-ring';

export const styles = StyleService.create({
  searchContainer: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: '$tint',
  },
  searchContainerFocused: focusRing,
  searchContainerBorder: { borderColor: '$lightBlue', borderWidth: 1.5 },
  // The icon lies on the field, which also gets the presses on the icon.
  searchIcon: { position: 'absolute', left: 5, zIndex: 1, pointerEvents: 'none' },
  searchInput: {
    flex: 1,
    paddingHorizontal: 35,
    paddingVertical: 0,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.p.size,
    color: '$textPrimary',
    outlineWidth: 0,
  },
  searchClear: {
    position: 'absolute',
    right: 0,
    top: 0,
    bottom: 0,
    width: 50,
    alignItems: 'center',
    justifyContent: 'center',
  },
});

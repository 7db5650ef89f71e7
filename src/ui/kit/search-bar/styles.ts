import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  searchContainer: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: '$tint',
  },
  searchContainerBorder: { borderColor: '$lightBlue', borderWidth: 1.5 },
  // The field lies under the icon and takes the presses on it.
  searchIcon: { position: 'absolute', left: 5, zIndex: 1, pointerEvents: 'none' },
  searchInput: {
    flex: 1,
    paddingHorizontal: 35,
    paddingVertical: 0,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.p.size,
    color: '$textPrimary',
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

import { AppSizes, StyleService } from '#/app/theme';

/** How far the panel can be pulled above its highest place. */
export const PULL = 20;

export const styles = StyleService.create({
  // It cuts nothing off: a browser would scroll it to a field that somebody types into while the panel rises.
  container: { flex: 1 },
  backdrop: {
    position: 'absolute',
    inset: 0,
    backgroundColor: '$darkGrey',
  },
  panel: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    padding: 15,
    // The panel reaches below the screen, its content doesn't.
    paddingBottom: AppSizes.safeAreaBottomInset + 2 * PULL,
    backgroundColor: '$background',
    // The dimmed page of some dark themes has the sheet's own colour.
    borderColor: StyleService.select({ light: '$tint', dark: '$transparentContrast' }),
    borderTopLeftRadius: 30,
    borderTopRightRadius: 30,
    borderWidth: 1,
    shadowColor: '$grey',
    shadowOpacity: 0.3,
    shadowRadius: 5,
  },
  leaving: {
    pointerEvents: 'none',
  },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 6,
    marginBottom: 20,
    backgroundColor: '$grey',
    borderRadius: 4,
  },
});

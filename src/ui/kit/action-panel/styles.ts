import { AppSizes, StyleService } from '#/app/theme';

/** The distance that people can pull the panel above its highest position. */
export const PULL = 20;

export const styles = StyleService.create({
  // It has no `overflow: hidden`, because a browser would scroll it to the field in which people type while the
  // panel rises.
  container: { flex: 1 },
  backdrop: {
    position: 'absolute',
    inset: 0,
    backgroundColor: '$darkGrey',
  },
  panel: {
    top: 'auto',
    maxHeight: '100%',
    paddingTop: 15,
    // The panel continues below the screen, but its content must not.
    paddingBottom: AppSizes.safeAreaBottomInset + 2 * PULL,
    backgroundColor: '$background',
    // In some dark themes, the dimmed page has the same colour as the sheet, so the sheet needs a border.
    borderColor: StyleService.select({ light: '$tint', dark: '$transparentContrast' }),
    borderTopLeftRadius: 30,
    borderTopRightRadius: 30,
    borderWidth: 1,
    shadowColor: '$grey',
    shadowOpacity: 0.3,
    shadowRadius: 5,
  },
  // As high as the panel, so that a list in it scrolls by itself. In a low window, people scroll to the rest.
  content: {
    height: '100%',
    // The outline of a button at the top would be cut off.
    paddingTop: 5,
    paddingHorizontal: 20,
  },
  leaving: {
    pointerEvents: 'none',
  },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 6,
    marginBottom: 15,
    backgroundColor: '$grey',
    borderRadius: 4,
  },
});

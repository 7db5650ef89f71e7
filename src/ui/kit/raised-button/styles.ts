/*
 * Holds the looks of the button and of the parts inside it. `button`, `label` and `icon` are the
 * base, and the variants list only what differs, so they have to come after the base in a style
 * list. The shadow is a layer of its own, so its opacity can change without fading the button.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { select } = StyleService;

const { scale } = AppSizes;
/**
 * Shared by the button and its shadow layer, so that their corners match. A small button keeps the
 * same radius, although its height is `scale(35)` instead of `scale(50)`.
 */
const radius = scale(75) / 6;

export const styles = StyleService.create({
  button: {
    width: '100%',
    height: scale(50),
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    // White would be too bright in dark themes.
    backgroundColor: select({ light: '$white', dark: '$tint' }),
    borderRadius: radius,
  },
  shadow: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
    borderRadius: radius,
    shadowColor: '$grey',
    shadowOffset: { width: 0, height: 3 },
    shadowRadius: 3,
    shadowOpacity: 0.3,
    // Draws the upper edge, which couldn't be seen on a white page.
    boxShadow: '0px 0px 2px rgba(96,104,133,0.4)',
  },
  buttonOnTint: { backgroundColor: select({ light: '$white', dark: '$lightGrey' }) },
  buttonPrimary: { backgroundColor: '$blue' },
  buttonSmall: { height: scale(35) },
  content: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', maxWidth: '100%' },
  contentDisabled: { opacity: 0.3 },
  label: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.base.size * 1.1,
    textAlign: 'center',
    marginHorizontal: 5,
    flexShrink: 1,
    color: '$textPrimary',
  },
  labelPrimary: { color: '$white' },
  icon: { tintColor: '$blue' },
  iconPrimary: { tintColor: '$white' },
  iconLeft: { marginRight: 3 },
  iconRight: { marginLeft: 3 },
});

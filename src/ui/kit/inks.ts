/**
 * The brand's colours as text. Its blue is lost on a dark ground and its green on a white one, so each has a shade that
 * can be read there.
 */
import { ColorsGeneral, ColorUtils, StyleService } from '#/app/theme';

export const blueInk = StyleService.select({ light: '$blue', dark: '#8ea2ff' });
export const greenInk = StyleService.select({
  light: ColorUtils.ColorLuminance(ColorsGeneral.green, -0.5),
  dark: '$green',
});

/** The ring of the focus, for a box that frames the field in use. */
export const focusRing = { outlineColor: blueInk, outlineOffset: 2, outlineStyle: 'solid', outlineWidth: 2 } as const;

/**
 * The colours of the app: general ones that never change, and a palette for each theme.
 */
import { ColorUtils } from './color-utils';

/**
 * The functions can be taken out of the object because none of them uses `this`.
 */
const { ColorLuminance, HexToRgbA } = ColorUtils;

/**
 * Write accents with "#" and 3 or 6 digits, because `HexToRgbA` throws for anything else, and that
 * would happen while this module loads. So `transparent` can't be given to it.
 */
const base = {
  blue: '#0030CF',
  darkBlue: '#181D41',
  orange: '#F8BF4C',
  green: '#3BDC96',
  red: '#FF5B5B',
  purple: '#572B81',
  black: '#000000',
  white: '#ffffff',
  grey: '#606885',
  silver: '#ACB1C1',
  light: '#F3F6FA',
  themeLight: '#ffffff',
  themeDark: '#000000',
  themeMoonlight: '#181A21',
  themeRoyal: '#030B36',
  transparent: 'transparent',
  brandBithomp: '#3fa3b5',
  brandXrplns: '#3767CE',
  brandXrpscan: '#004a7c',
  brandPayid: '#38D39F',
  brandFIO: '#564FC6',
};

/**
 * These variants are calculated once from `base`. For darkGrey, a quarter of 96, 104 and 133
 * remains: 24, 26 and 33.25, which is written as #181a21.
 */
export const ColorsGeneral = {
  ...base,
  transparentBlue: HexToRgbA(base.blue, 0.7),
  transparentBlack: HexToRgbA(base.black, 0.7),
  transparentWhite: HexToRgbA(base.white, 0.4),
  darkGrey: ColorLuminance(base.grey, -0.75),
  darkRed: ColorLuminance(base.red, -0.3),
  darkGreen: ColorLuminance(base.green, -0.3),
};

/**
 * Makes the palette of a theme, with transparent variants of its accent colours. `blueAlpha` is the opacity of the blue
 * one. A theme can also replace general colours.
 */
function palette<Own extends object>(own: Own, alpha: number, blueAlpha = alpha) {
  // The theme's own colours come last, so a replaced accent also changes its transparent variant.
  const { blue, orange, green, red, grey } = { ...base, ...own };
  return {
    ...own,
    lightBlue: HexToRgbA(blue, blueAlpha),
    lightOrange: HexToRgbA(orange, alpha),
    lightGreen: HexToRgbA(green, alpha),
    lightRed: HexToRgbA(red, alpha),
    lightGrey: HexToRgbA(grey, alpha),
  };
}

/**
 * Shared by all themes except the light one.
 */
const darkTexts = {
  contrast: base.white,
  transparentContrast: HexToRgbA(base.white, 0.1),
  textContrast: base.black,
  textPrimary: base.white,
  textSecondary: base.silver,
};

/**
 * Style sheets can only name theme colours that `light` has, so a new colour must be added there
 * too. Royal has a separate opacity for blue: its lightBlue is rgba(0,48,207,0.25), while its
 * other accents get 0.17.
 */
export const ColorsTheme = {
  light: palette(
    {
      background: base.themeLight,
      tint: base.light,
      contrast: base.black,
      transparentContrast: HexToRgbA(base.black, 0.1),
      textContrast: base.white,
      textPrimary: base.black,
      textSecondary: base.grey,
    },
    0.06,
  ),
  dark: palette({ background: base.themeDark, tint: ColorLuminance(base.grey, -0.75), ...darkTexts }, 0.22),
  moonlight: palette({ background: base.themeMoonlight, tint: ColorLuminance(base.grey, -0.65), ...darkTexts }, 0.17),
  royal: palette({ background: base.themeRoyal, tint: ColorLuminance(base.blue, -0.55), ...darkTexts }, 0.17, 0.25),
};

export type ThemeName = keyof typeof ColorsTheme;

/**
 * The app's colours: a general set that never changes, and a palette for each theme.
 */
import { ColorUtils } from './color-utils';

const { ColorLuminance, HexToRgbA } = ColorUtils;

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

export const ColorsGeneral = {
  ...base,
  transparentBlue: HexToRgbA(base.blue, 0.7),
  transparentBlack: HexToRgbA(base.black, 0.7),
  transparentWhite: HexToRgbA(base.white, 0.4),
  darkGrey: ColorLuminance(base.grey, -0.75),
  darkRed: ColorLuminance(base.red, -0.3),
  darkGreen: ColorLuminance(base.green, -0.3),
};

/** Soft grounds in the accent colours; blue has a strength of its own. */
const softColors = (alpha: number, blueAlpha = alpha) => ({
  lightBlue: HexToRgbA(base.blue, blueAlpha),
  lightOrange: HexToRgbA(base.orange, alpha),
  lightGreen: HexToRgbA(base.green, alpha),
  lightRed: HexToRgbA(base.red, alpha),
  lightGrey: HexToRgbA(base.grey, alpha),
});

const darkInks = {
  contrast: base.white,
  transparentContrast: HexToRgbA(base.white, 0.1),
  textContrast: base.black,
  textPrimary: base.white,
  textSecondary: base.silver,
};

export const ColorsTheme = {
  light: {
    background: base.themeLight,
    tint: base.light,
    contrast: base.black,
    transparentContrast: HexToRgbA(base.black, 0.1),
    textContrast: base.white,
    textPrimary: base.black,
    textSecondary: base.grey,
    ...softColors(0.06),
  },
  dark: {
    background: base.themeDark,
    tint: ColorLuminance(base.grey, -0.75),
    ...darkInks,
    ...softColors(0.22),
  },
  moonlight: {
    background: base.themeMoonlight,
    tint: ColorLuminance(base.grey, -0.65),
    ...darkInks,
    ...softColors(0.17),
  },
  royal: {
    background: base.themeRoyal,
    tint: ColorLuminance(base.blue, -0.55),
    ...darkInks,
    ...softColors(0.17, 0.25),
  },
};

export type ThemeName = keyof typeof ColorsTheme;

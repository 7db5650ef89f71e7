/**
 * Colours, fonts, sizes, pictures, shared styles, and the service that updates style sheets when the theme changes.
 * Screens and controls import all of these from this file only.
 */
export { AppStyles } from './app-styles';
export { ColorUtils } from './color-utils';
export { ColorsGeneral as AppColors, ColorsTheme, type ThemeName } from './colors';
export { AppFonts, scaleFontSize } from './fonts';
export { type ImageName, Images } from './images';
export type { ColorReference } from './inks';
export { AppSizes } from './sizes';
export { StyleService } from './style-service';

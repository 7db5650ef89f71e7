/**
 * Everything that is drawn with: colours, fonts, sizes, pictures, the shared styles, and the service that makes style
 * sheets follow the theme. Screens and controls import it from here and nowhere else.
 */
export { AppStyles } from './app-styles';
export { ColorUtils } from './color-utils';
export { ColorsGeneral as AppColors, ColorsTheme, type ThemeName } from './colors';
export { AppFonts, scaleFontSize } from './fonts';
export { type ImageName, Images } from './images';
export type { ColorReference } from './inks';
export { AppSizes } from './sizes';
export { StyleService } from './style-service';

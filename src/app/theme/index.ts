export { ColorUtils } from './color-utils';
export { ColorsGeneral, ColorsTheme, type ThemeName } from './colors';
export { AppFonts, scaleFontSize } from './fonts';
export { type ImageName, Images } from './images';
export { AppSizes } from './sizes';
export { StyleService } from './style-service';

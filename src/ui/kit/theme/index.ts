/**
 * What controls and screens draw with: the fixed colours, the fonts, the sizes and the shared styles.
 */
export { AppFonts, AppSizes, ColorsGeneral as AppColors } from '#/app/theme';
export { AppStyles } from './app-styles';

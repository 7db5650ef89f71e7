import type { ViewStyle } from 'react-native';
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/** The space that screens leave at their sides. */
const side = AppSizes.paddingSml;

export const styles = StyleService.create({
  // The row cuts off its content, so it reaches to the edges of the screen, and has some room for the outline of the
  // focus.
  row: { flexGrow: 0, marginVertical: -4, marginHorizontal: -side, scrollPaddingInline: side } as ViewStyle,
  content: { paddingVertical: 4, paddingHorizontal: side, gap: AppSizes.paddingExtraSml },
  label: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size, color: '$grey' },
  labelActive: { color: '$textContrast' },
});

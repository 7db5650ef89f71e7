/*
 * Sizes the logo relative to the screen and gives the page the height that remains.
 */
import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  logo: { width: AppSizes.screen.width * 0.35, height: AppSizes.screen.height * 0.1, resizeMode: 'contain' },
  page: { flex: 1, alignSelf: 'stretch', borderTopWidth: 1, borderBottomWidth: 1, borderColor: '$lightGrey' },
});

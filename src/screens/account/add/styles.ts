/*
 * Styles of the screen for adding accounts. The automatic margins of `description` take up the
 * free height, which pushes the buttons down.
 */
import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  page: {
    flex: 1,
    alignSelf: 'stretch',
    gap: 10,
    padding: AppSizes.paddingSml,
    paddingBottom: AppSizes.padding,
  },
  waiting: { flex: 1, justifyContent: 'center' },
  description: { marginBottom: 'auto', marginTop: 'auto', textAlign: 'center' },
  or: { paddingVertical: 5, textAlign: 'center', color: '$textSecondary' },
});

/*
 * Centres the passcode question on the screen, keeps it above the bottom inset and spaces out its
 * texts.
 */
import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 15,
    marginBottom: AppSizes.safeAreaBottomInset,
  },
  texts: { alignItems: 'center', gap: 5, paddingHorizontal: AppSizes.paddingSml },
  explanation: { textAlign: 'center', color: '$textSecondary' },
});

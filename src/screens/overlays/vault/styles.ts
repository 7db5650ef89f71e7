/*
 * Holds the styles that the vault's dialogs share, with sizes taken from the theme.
 */
import { AppSizes, StyleService } from '#/app/theme';

/**
 * On a screen 400 wide this is 360, which makes `signButton` 288.
 */
const dialogWidth = 0.9 * AppSizes.screen.width;

export const styles = StyleService.create({
  dialog: { padding: AppSizes.paddingSml },
  question: { alignSelf: 'stretch', color: '$textSecondary' },
  signers: { alignSelf: 'stretch', gap: 10, marginTop: 40, marginBottom: 20 },
  signer: { marginBottom: 0 },
  signButton: { width: 0.8 * dialogWidth },
  account: { color: '$blue' },
  card: { alignItems: 'center', paddingVertical: 40 },
});

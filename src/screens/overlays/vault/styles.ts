import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  dialog: { padding: AppSizes.paddingSml },
  question: { alignSelf: 'stretch', color: '$textSecondary' },
  signers: { alignSelf: 'stretch', gap: 10, marginTop: 40, marginBottom: 20 },
  signButton: { width: '80%' },
  account: { color: '$blue' },
  card: { alignItems: 'center', paddingVertical: 40 },
});

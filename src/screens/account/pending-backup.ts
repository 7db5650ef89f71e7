/**
 * Accounts whose secret numbers people still have to write down. Until then the app has the only copy.
 */
import { Prompt } from '#/app/dialogs';
import { ask } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { hasOwnKey } from '#/base/enums';
import { Localize } from '#/base/localize';
import { askForAccountKey, askForPasscode } from '#/screens/overlays/account-key';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

export const isBackupPending = ({ additionalInfo }: Account): boolean => Boolean(additionalInfo?.degenMode);

/** Shows the numbers to the user, and asks for them again to check his copy. */
export async function backUp(account: Account): Promise<void> {
  const purpose = `${Localize.t('account.degenBackUpNowBtn')}: ${account.label}`;
  // A read-only account has no key, but an early release may have left its secret numbers in the app.
  const key = await (hasOwnKey(account) ? askForAccountKey(account, purpose) : askForPasscode(purpose));
  if (!key) return;
  const secretNumbers = await AccountRepository.getPendingBackup(account, key);
  if (secretNumbers) {
    await Navigator.push(AppScreens.Account.Generate, { initial: { step: 'ViewPrivateKey', secretNumbers } });
  } else if (isBackupPending(account)) {
    // The key is right, but it doesn't open the backup vault.
    Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
  }
}

/**
 * Asks the user before the app deletes the only copy of an account's secret. Returns `true` if he agrees, or if
 * there is another copy.
 */
export async function confirmLossOfSecret(account: Account): Promise<boolean> {
  if (!isBackupPending(account)) return true;
  const choice = await ask(AppScreens.Overlay.Alert, (answer: (choice: 'backUp' | 'proceed') => void) => ({
    type: 'warning',
    text: Localize.t('account.degenBackUpHomeWrn'),
    buttons: [
      { text: Localize.t('account.degenBackUpNowBtn'), onPress: () => answer('backUp') },
      { text: Localize.t('account.degenModeProceedBtn'), light: true, onPress: () => answer('proceed') },
    ],
  }));
  if (choice === 'backUp') void backUp(account);
  return choice === 'proceed';
}

/**
 * Accounts whose secret numbers have yet to be written down: the app holds the only copy.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { AccessLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { askForAccountKey, askForPasscode } from '#/screens/overlays/account-key';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

export const isBackupPending = ({ additionalInfo }: Account): boolean => Boolean(additionalInfo?.degenMode);

/** Shows the numbers to the account's owner, and has them entered again. */
export async function backUp(account: Account): Promise<void> {
  const purpose = `${Localize.t('account.degenBackUpNowBtn')}: ${account.label}`;
  // A read-only account has no key of its own, but an early release may have left its numbers in the app.
  const isReadonly = account.accessLevel === AccessLevels.Readonly;
  const key = await (isReadonly ? askForPasscode(purpose) : askForAccountKey(account, purpose));
  const secretNumbers = key && (await AccountRepository.getPendingBackup(account, key));
  if (!secretNumbers) return;
  await Navigator.push(AppScreens.Account.Generate, { initial: { step: 'ViewPrivateKey', secretNumbers } });
}

/** Before the app forgets the account's secret. Answers whether it may: the only copy is asked about. */
export async function mayForgetSecret(account: Account): Promise<boolean> {
  if (!isBackupPending(account)) return true;
  return new Promise((resolve) => {
    const backUpInstead = () => {
      resolve(false);
      backUp(account);
    };
    Navigator.showAlertModal({
      type: 'warning',
      text: Localize.t('account.degenBackUpHomeWrn'),
      buttons: [
        // Not the answer when a link takes the question away: nobody has asked for a backup then.
        { text: Localize.t('account.degenBackUpNowBtn'), onPress: backUpInstead },
        {
          text: Localize.t('account.degenModeProceedBtn'),
          type: 'continue',
          light: true,
          onPress: () => resolve(true),
        },
      ],
    });
  });
}

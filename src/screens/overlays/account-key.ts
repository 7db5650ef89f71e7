/**
 * The keys that open vaults, from the user. Nothing when he leaves without an answer, or is being asked already.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { EncryptionLevels } from '#/base/enums';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';

type Key = string | undefined;

/** The hash of the app's passcode, once its owner has entered it. */
export const askForPasscode = (): Promise<Key> =>
  ask((answer) =>
    Navigator.showOverlay(AppScreens.Overlay.Auth, {
      canAuthorizeBiometrics: false,
      onSuccess: answer,
      onDismissed: () => answer(undefined),
    }),
  );

/** Asks only when nobody has entered the passcode since the app was opened or locked. */
export const ensurePasscode = async (): Promise<boolean> =>
  Boolean(CoreRepository.getSettings().passcode || (await askForPasscode()));

/** What opens the account's vault: the same hash, or the account's own password. */
export async function askForAccountKey(account: Account): Promise<Key> {
  if (account.encryptionLevel === EncryptionLevels.Passcode) return askForPasscode();
  if (account.encryptionLevel !== EncryptionLevels.Passphrase) return undefined;
  return ask((answer) =>
    Navigator.showOverlay(AppScreens.Overlay.PassphraseAuthentication, {
      account,
      onSuccess: answer,
      onDismissed: () => answer(undefined),
    }),
  );
}

const ask = (open: (answer: (key: Key) => void) => Promise<boolean>): Promise<Key> =>
  new Promise((resolve) => {
    open(resolve).then((isShown) => {
      if (!isShown) resolve(undefined);
    });
  });

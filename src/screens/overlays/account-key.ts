/**
 * Asks the user for the keys that open vaults. The result is `undefined` if the user leaves without an answer, if the
 * app locks, or if the same question is open already. `purpose` is a short text that the question shows.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { EncryptionLevels } from '#/base/enums';
import { AuthenticationService } from '#/services/authentication-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';

type Key = string | undefined;

interface Answers {
  onSuccess: (key: string) => void;
  onDismissed: () => void;
}

const { Auth, PassphraseAuthentication } = AppScreens.Overlay;

/** Resolves to the hash of the app's passcode after the user has entered it. */
export const askForPasscode = (purpose: string): Promise<Key> =>
  ask(Auth, (answers) => Navigator.showOverlay(Auth, { purpose, canAuthorizeBiometrics: false, ...answers }));

/** Only asks if nobody has entered the passcode since the app was opened or locked. */
export const ensurePasscode = async (purpose: string): Promise<boolean> =>
  Boolean(CoreRepository.getSettings().passcode || (await askForPasscode(purpose)));

/** Resolves to the key of the account's vault: the hash of the passcode, or the account's own password. */
export async function askForAccountKey(account: Account, purpose: string): Promise<Key> {
  if (account.encryptionLevel === EncryptionLevels.Passcode) return askForPasscode(purpose);
  if (account.encryptionLevel !== EncryptionLevels.Passphrase) return undefined;
  return ask(PassphraseAuthentication, (answers) =>
    Navigator.showOverlay(PassphraseAuthentication, { account, purpose, ...answers }),
  );
}

async function ask(id: ScreenId, open: (answers: Answers) => Promise<boolean>): Promise<Key> {
  const { presence } = AuthenticationService;
  if (presence.aborted) return undefined;
  return new Promise((resolve) => {
    open({ onSuccess: resolve, onDismissed: () => resolve(undefined) }).then((isShown) => {
      if (!isShown) resolve(undefined);
      // The question came too late, because the app was locked and unlocked while it was opening.
      else if (presence.aborted) void Navigator.dismissOverlay(id);
    });
  });
}

/**
 * Asks the user for the keys that open vaults. The result is `undefined` if the user leaves without an answer, if the
 * app locks, or if the same question is open already. `purpose` is a short text that the question shows.
 */
import { ask } from '#/app/dialogs/questions';
import { AppScreens } from '#/base/constants';
import { EncryptionLevels } from '#/base/enums';
import { AuthenticationService } from '#/services/authentication-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';

type Key = string | undefined;
type Answer = (key: string) => void;

const { Auth, PassphraseAuthentication } = AppScreens.Overlay;

/** Resolves to the hash of the app's passcode after the user has entered it. */
export const askForPasscode = (purpose: string): Promise<Key> =>
  ask(
    Auth,
    (onSuccess: Answer) => ({ purpose, canAuthorizeBiometrics: false, onSuccess }),
    AuthenticationService.presence,
  );

/** Only asks if nobody has entered the passcode since the app was opened or locked. */
export const ensurePasscode = async (purpose: string): Promise<boolean> =>
  Boolean(CoreRepository.getSettings().passcode || (await askForPasscode(purpose)));

/** Resolves to the key of the account's vault: the hash of the passcode, or the account's own password. */
export async function askForAccountKey(account: Account, purpose: string): Promise<Key> {
  if (account.encryptionLevel === EncryptionLevels.Passcode) return askForPasscode(purpose);
  if (account.encryptionLevel !== EncryptionLevels.Passphrase) return undefined;
  const propsFor = (onSuccess: Answer) => ({ account, purpose, onSuccess });
  return ask(PassphraseAuthentication, propsFor, AuthenticationService.presence);
}

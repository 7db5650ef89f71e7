/**
 * The keys that open vaults, from the user. Nothing when he leaves without an answer, when the app locks, or when he is
 * being asked already. He is told the purpose, in one line.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { EncryptionLevels } from '#/base/enums';
import { AuthenticationService } from '#/services/authentication-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';

type Key = string | undefined;

const { Auth, PassphraseAuthentication } = AppScreens.Overlay;

/** The hash of the app's passcode, once its owner has entered it. */
export const askForPasscode = (purpose: string): Promise<Key> =>
  ask(Auth, (answer) =>
    Navigator.showOverlay(Auth, {
      purpose,
      canAuthorizeBiometrics: false,
      onSuccess: answer,
      onDismissed: () => answer(undefined),
    }),
  );

/** Asks only when nobody has entered the passcode since the app was opened or locked. */
export const ensurePasscode = async (purpose: string): Promise<boolean> =>
  Boolean(CoreRepository.getSettings().passcode || (await askForPasscode(purpose)));

/** What opens the account's vault: the same hash, or the account's own password. */
export async function askForAccountKey(account: Account, purpose: string): Promise<Key> {
  if (account.encryptionLevel === EncryptionLevels.Passcode) return askForPasscode(purpose);
  if (account.encryptionLevel !== EncryptionLevels.Passphrase) return undefined;
  return ask(PassphraseAuthentication, (answer) =>
    Navigator.showOverlay(PassphraseAuthentication, {
      account,
      purpose,
      onSuccess: answer,
      onDismissed: () => answer(undefined),
    }),
  );
}

async function ask(id: ScreenId, open: (answer: (key: Key) => void) => Promise<boolean>): Promise<Key> {
  const { presence } = AuthenticationService;
  if (presence.aborted) return undefined;
  return new Promise((resolve) => {
    open(resolve).then((isShown) => {
      if (!isShown) resolve(undefined);
      // It has come up too late: the app was locked and opened again on its way.
      else if (presence.aborted) void Navigator.dismissOverlay(id);
    });
  });
}

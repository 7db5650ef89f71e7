/**
 * The app's storage without its screens. `window.user` makes the changes that users make, and reports what is stored.
 */
import { disk } from '#/platform/disk';
import { Storage } from '#/storage/database/storage';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { Vault } from '#/storage/vault';

export interface State {
  passcode: string;
  minutesAutoLock: number;
  /** Passphrases by address. `null` when the app's passcode protects the account. */
  accounts: Record<string, string | null>;
}

const publicKeyOf = (address: string) => `key of ${address}`;
const secretOf = (address: string) => `secret of ${address}`;

function accountOf(address: string) {
  const account = AccountRepository.findOne({ address });
  if (!account) throw new Error(`There is no account ${address}.`);
  return account;
}

const user = {
  async add(address: string, passphrase: string | null): Promise<void> {
    const record = {
      address,
      publicKey: publicKeyOf(address),
      accessLevel: 'Full',
      encryptionLevel: passphrase ? 'Passphrase' : 'Passcode',
      additionalInfoString: JSON.stringify({ degenMode: secretOf(address) }),
    } as const;
    await AccountRepository.add(record, secretOf(address), passphrase ?? CoreRepository.getSettings().passcode);
  },

  async remove(address: string): Promise<void> {
    await AccountRepository.purge(accountOf(address));
  },

  changePassphrase: (address: string, from: string, to: string): Promise<void> =>
    AccountRepository.changeVaultKey(accountOf(address), from, to),

  async changePasscode(passcode: string): Promise<void> {
    const { passcode: isSet } = CoreRepository.getSettings();
    await (isSet ? AccountRepository.changePasscode(passcode) : CoreRepository.setPasscode(passcode));
  },

  async saveSettings(minutesAutoLock: number): Promise<void> {
    CoreRepository.saveSettings({ minutesAutoLock });
    await disk.settled();
  },

  /**
   * Returns what is stored, and whether the keys of the given state open it. Afterwards the app has the passcode, as if
   * it had been entered.
   */
  async look({ passcode, accounts }: State) {
    const settings = CoreRepository.getSettings();
    const { minutesAutoLock } = settings;
    const hash = await CoreRepository.checkPasscode(passcode);
    settings.holdPasscode(hash || undefined);
    const isOpen = AccountRepository.findAll().map(async ({ address, publicKey = '' }) => {
      const key = accounts[address] ?? hash;
      const contents = await Promise.all([Vault.open(publicKey, key), Vault.openBackup(publicKey, key)]);
      return [address, contents.every((content) => content === secretOf(address))];
    });
    return {
      isPasscode: hash !== '',
      minutesAutoLock,
      accounts: Object.fromEntries(await Promise.all(isOpen)),
      vaults: disk.keys('vaults').length,
    };
  },
};

await disk.open();
await new Storage().initialize();

export type User = typeof user;
Object.assign(globalThis, { user });
document.title = 'Ready';

/**
 * The app's storage without its screens: the changes that users make, and a look at what came of them.
 */
import { disk } from '#/platform/disk';
import { Storage } from '#/storage/database/storage';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { Vault } from '#/storage/vault';

export interface State {
  passcode: string;
  minutesAutoLock: number;
  /** Passphrases by address; null where the app's passcode opens the vault. */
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

  /** What there is, and whether the keys of the given state open it. The passcode counts as entered then. */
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

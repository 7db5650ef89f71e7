/**
 * The accounts of the user, and the only place where a record and its vault are changed: always both or neither.
 */
import { AccessLevels, AccountTypes, EncryptionLevels } from '#/base/enums';
import type { Collection } from '#/platform/objects';
import { Account, type AdditionalInfo } from '#/storage/models/account';
import { AccountDetails } from '#/storage/models/account-details';
import type { Fields } from '#/storage/models/fields';
import { TrustLine } from '#/storage/models/trust-line';
import { PASSCODE_VAULT, Vault } from '#/storage/vault';
import { BaseRepository, type Conditions } from './base-repository';
import { CoreRepository } from './core-repository';

interface Events {
  accountCreate: [account: Account];
  accountUpdate: [account: Account, changes: Fields<Account> | Fields<AccountDetails>];
  accountRemove: [removed: Pick<Account, 'address' | 'publicKey'>];
}

/** A change of vaults that runs the given function at its moment. */
type VaultChange = (also: () => void) => Promise<void>;

/** Stands in the account's additional information while its secret has yet to be written down. */
const BACKUP_PENDING = JSON.stringify({ degenMode: true } satisfies AdditionalInfo);
const NO_INFO = '{}';

const isBackupPending = (info?: string | null) => 'degenMode' in JSON.parse(info || NO_INFO);

class AccountRecords extends BaseRepository<Account, Events> {
  /**
   * Stores an account, one with full access together with its vault. For a fast backup the additional information brings
   * the secret numbers, joined by ".", as `degenMode`: they go to the backup vault, and the record keeps a mark only.
   */
  async add(record: Fields<Account>, privateKey?: string, encryptionKey?: string): Promise<Account> {
    const isWithoutVault = record.accessLevel === AccessLevels.Readonly || record.type === AccountTypes.Tangem;
    const account = await (isWithoutVault ? this.create(record) : this.addWithVault(record, privateKey, encryptionKey));
    this.emit('accountCreate', account);
    return account;
  }

  private addWithVault(record: Fields<Account>, privateKey?: string, encryptionKey?: string): Promise<Account> {
    const { publicKey, encryptionLevel } = record;
    if (!privateKey || !encryptionKey) {
      throw new Error('private key and encryption key is required for full access accounts!');
    }
    if (!publicKey) throw new Error('account public key is required');

    const numbers = this.numbersToKeep(record);
    // A vault under a passcode that was replaced in the meantime could never be opened again.
    const beside = encryptionLevel === EncryptionLevels.Passcode ? PASSCODE_VAULT : undefined;
    const createVaults: VaultChange = (also) =>
      Vault.createWithBackup(publicKey, privateKey, numbers, encryptionKey, also, beside);
    return this.writeWith(createVaults, {
      ...record,
      encryptionVersion: Vault.getLatestCipherVersion(),
      additionalInfoString: numbers ? BACKUP_PENDING : NO_INFO,
    });
  }

  /** The vaults are written anew: with a mark but without the numbers, the only copy of them would go. */
  private numbersToKeep({ address, additionalInfoString }: Fields<Account>): string | undefined {
    const stored = this.database.objectForPrimaryKey(Account, address);
    const info = additionalInfoString ?? stored?.additionalInfoString;
    if (!isBackupPending(info)) return undefined;
    const { degenMode: numbers }: AdditionalInfo = JSON.parse(info ?? NO_INFO);
    if (numbers && numbers !== true) return numbers;
    // An early release left the mark on accounts that it made read-only. The owner brings the secret now, so none is lost.
    if (!additionalInfoString && stored?.accessLevel === AccessLevels.Readonly) return undefined;
    throw new Error('A pending backup requires the secret numbers!');
  }

  /** Changes vaults and the record in one: the disk has both or neither. */
  private async writeWith(vaults: VaultChange, record: Fields<Account>): Promise<Account> {
    let account!: Account;
    await vaults(() => {
      account = this.database.write(() => this.database.create(Account, record, 'update'));
    });
    return account;
  }

  /**
   * Gives the given fields other values. Whoever takes the pending backup out of the additional information has
   * written the secret down: the backup vault goes.
   */
  async update(record: Fields<Account>): Promise<Account> {
    if (!record.address) throw new Error('Update require primary key to be set');
    const stored = this.database.objectForPrimaryKey(Account, record.address);
    const { additionalInfoString } = record;
    const isBackedUp =
      isBackupPending(stored?.additionalInfoString) &&
      additionalInfoString !== undefined &&
      !isBackupPending(additionalInfoString);
    const { publicKey = '' } = stored ?? {};
    return this.change(record, isBackedUp ? (also) => Vault.purgeBackup(publicKey, also) : undefined);
  }

  private async change(record: Fields<Account>, vaults?: VaultChange): Promise<Account> {
    const account = await (vaults ? this.writeWith(vaults, record) : this.create(record, true));
    this.emit('accountUpdate', account, record);
    return account;
  }

  /** Writes the account's state on one network. */
  async updateDetails(address: string, details: Fields<AccountDetails>): Promise<Account> {
    if (!address) throw new Error('Update require primary key to be set');
    if (!details.id) throw new Error('Update details requires id to be set!');
    return this.store(() => {
      const account = this.database.objectForPrimaryKey(Account, address);
      if (!account) throw new Error(`Account with address ${address} not found!`);
      for (const { id } of details.lines ?? []) if (id) this.adoptFormerLine(id, address, details.id ?? '');
      const stored = this.database.create(AccountDetails, details, 'update');
      if (!account.details.includes(stored)) account.details.push(stored);
      this.emit('accountUpdate', account, details);
      return account;
    });
  }

  /**
   * Earlier releases had one line for all networks, and the first ones left out the closing brace of its id. Under its new
   * id a line keeps the user's order and mark.
   */
  private adoptFormerLine(id: string, address: string, state: string): void {
    if (this.database.objectForPrimaryKey(TrustLine, id)) return;
    const formerId = id.replace(state, address);
    const former = [formerId, formerId.replace(/}$/, '')]
      .map((key) => this.database.objectForPrimaryKey(TrustLine, key))
      .find((line) => line !== undefined);
    if (!former) return;
    const { order, favorite, owners } = former;
    const isShared = owners.some((owner) => owner.id !== state);
    if (isShared) this.database.create(TrustLine, { id, order, favorite });
    else former.id = id;
  }

  /** Takes the secret away, with the numbers of a pending backup. The account stays, to be looked at. */
  async downgrade(account: Account): Promise<void> {
    const { address, accessLevel, publicKey, additionalInfoString } = account;
    if (accessLevel === AccessLevels.Readonly) return;
    const record: Fields<Account> = {
      address,
      accessLevel: AccessLevels.Readonly,
      encryptionLevel: EncryptionLevels.None,
      encryptionVersion: null,
      ...(isBackupPending(additionalInfoString) && { additionalInfoString: NO_INFO }),
    };
    await this.change(record, publicKey ? (also) => Vault.purge(publicKey, also) : undefined);
  }

  /** Removes the account with its vaults, its states and its trust lines on every network. */
  async purge(account: Account): Promise<true> {
    const { address, publicKey } = account;
    const belongs = ({ id }: { id: string }) => id.startsWith(`${address}.`);
    const remove = () => {
      // The account may be back by now, with another record and a vault that has to stay.
      if (!account.isValid()) throw new Error('Item not found!');
      this.database.delete(this.database.objects(TrustLine).filter(belongs));
      this.database.delete(this.database.objects(AccountDetails).filter(belongs));
      this.database.delete(account);
    };
    if (publicKey) {
      await Vault.purge(publicKey, () => this.database.write(remove));
    } else await this.store(remove);
    this.emit('accountRemove', { address, publicKey });
    return true;
  }

  /**
   * The secret numbers that have yet to be written down, by their groups; nothing when there are none or the key is
   * wrong. The key is that of the account's vault. A read-only account has no vault: its key is that of the app's passcode.
   */
  async getPendingBackup(account: Account, encryptionKey: string): Promise<string[] | undefined> {
    const { address, publicKey = '', accessLevel, additionalInfo } = account;
    const numbers = additionalInfo?.degenMode;
    if (!numbers) return undefined;
    if (accessLevel === AccessLevels.Readonly) return this.getLeftBackup(account, numbers, encryptionKey);
    if (numbers === true) return (await Vault.openBackup(publicKey, encryptionKey))?.split('.');

    // An early release left them in the record itself.
    if (!(await Vault.open(publicKey, encryptionKey))) return undefined;
    const record = { address, additionalInfoString: BACKUP_PENDING };
    await this.change(record, (also) => Vault.createBackup(publicKey, numbers, encryptionKey, also));
    return numbers.split('.');
  }

  /**
   * Returns the numbers that an early release left behind when it made an account read-only: in the record itself, or in the
   * backup vault under the app's passcode. They may be the only copy of the secret, so they stay until the user has written
   * them down. A mark without numbers is removed.
   */
  private async getLeftBackup(
    { address, publicKey = '' }: Account,
    mark: true | string,
    passcodeHash: string,
  ): Promise<string[] | undefined> {
    if (!(await Vault.open(PASSCODE_VAULT, passcodeHash))) return undefined;
    const numbers = mark === true ? await Vault.openBackup(publicKey, passcodeHash) : mark;
    if (!numbers) await this.change({ address, additionalInfoString: NO_INFO });
    return numbers?.split('.');
  }

  /** Gives an account's vault another key, or the latest cipher under the same one. */
  async changeVaultKey(account: Account, oldKey: string, newKey: string): Promise<void> {
    const { address, publicKey = '' } = account;
    const record = { address, encryptionVersion: Vault.getLatestCipherVersion() };
    await this.change(record, (also) => Vault.reKey(publicKey, oldKey, newKey, also));
  }

  /**
   * Gives the hash of a new passcode to the vaults that open with the passcode. Gives the hash, or "" when there is none;
   * then, as after a failure, the old passcode still holds for everything. The old one was entered before.
   */
  async changePasscode(passcode: string): Promise<string> {
    const settings = CoreRepository.getSettings();
    const { passcode: oldHash } = settings;
    if (!oldHash) throw new Error('Core settings passcode has not been set!');
    const newHash = await CoreRepository.hashPasscode(passcode);
    if (!newHash) return '';
    const vaults = this.vaultsUnderPasscode();
    await Vault.reKeyBatch([PASSCODE_VAULT, ...vaults], oldHash, newHash, () => {
      // Encrypting takes a while. An account that came in the meantime would be left with the old passcode.
      const isComplete = this.vaultsUnderPasscode().every((name) => vaults.includes(name));
      if (!isComplete) throw new Error('An account was added in the meantime.');
    });
    // Unless the app has locked itself in the meantime.
    if (settings.passcode) settings.holdPasscode(newHash);
    return newHash;
  }

  /** Includes read-only accounts: an early release may have left the backup vault of one. */
  private vaultsUnderPasscode(): string[] {
    return this.findAll()
      .filter(
        ({ encryptionLevel, accessLevel, additionalInfoString }) =>
          encryptionLevel === EncryptionLevels.Passcode ||
          (accessLevel === AccessLevels.Readonly && isBackupPending(additionalInfoString)),
      )
      .flatMap(({ publicKey }) => publicKey ?? []);
  }

  getAccounts(conditions?: Conditions<Account>): Collection<Account> {
    return conditions ? this.query(conditions) : this.findAll();
  }

  getFullAccessAccounts(): Account[] {
    return this.findAll().filter(({ accessLevel }) => accessLevel === AccessLevels.Full);
  }

  /** The accounts that something in the app can sign for. */
  getSignableAccounts(): Account[] {
    const keys = this.getFullAccessAccounts().map(({ address }) => address);
    return this.findAll().filter(({ accessLevel, regularKey, flags }) => {
      const isKeyHeld = Boolean(regularKey) && keys.includes(regularKey as string);
      return isKeyHeld || (accessLevel === AccessLevels.Full && !flags?.disableMasterKey);
    });
  }

  /** Signable accounts that have some of the native asset. */
  getSpendableAccounts(includeHidden = false): Account[] {
    return this.getSignableAccounts().filter(({ balance, hidden }) => balance > 0 && (includeHidden || !hidden));
  }

  isSignable({ address }: Pick<Account, 'address'>): boolean {
    return this.getSignableAccounts().some((account) => account.address === address);
  }

  /** The accounts that have the address as their regular key. */
  getRegularKeys(address: string): Account[] {
    return this.findAll().filter(({ regularKey }) => regularKey === address);
  }

  /** The accounts that can be signed for with the key of this one alone, be it on another network. */
  getDependents({ address, accessLevel }: Account): Account[] {
    if (accessLevel !== AccessLevels.Full) return [];
    return this.findAll().filter((account) =>
      account.details.some(
        ({ regularKey, flags }) =>
          regularKey === address && (account.accessLevel !== AccessLevels.Full || flags.disableMasterKey),
      ),
    );
  }

  hasCurrency(account: Account, token: { issuer: string; currency: string }): boolean {
    const isToken = ({ currency }: TrustLine) =>
      currency?.issuer === token.issuer && currency.currencyCode === token.currency;
    return account.lines?.some(isToken) ?? false;
  }
}

/** These would leave a record without its vault, or a vault without its record. */
type PastTheVaults = 'create' | 'createList' | 'upsert' | 'delete' | 'deleteById' | 'deleteAll';

export const AccountRepository: Omit<AccountRecords, PastTheVaults> = new AccountRecords(Account);

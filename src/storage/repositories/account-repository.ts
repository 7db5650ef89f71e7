/**
 * Stores the user's accounts. Their records and vaults are only changed here, so that both change together or not at
 * all.
 */
import { AccessLevels, EncryptionLevels, hasOwnKey, hasVault } from '#/base/enums';
import type { Collection } from '#/platform/objects';
import { Account, type AdditionalInfo } from '#/storage/models/account';
import { AccountDetails } from '#/storage/models/account-details';
import type { TokenId } from '#/storage/models/currency';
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

export interface KeyHolders {
  /** The account itself, if the app has its key and the ledger accepts that. */
  signer?: Account;
  /** The account that is its regular key, if the app has the key of that account. */
  signerDelegate?: Account;
}

/** Changes vaults, and saves them together with what `also` writes to the database. */
type VaultChange = (also: () => void) => Promise<void>;

/** The additional information of an account while people still have to write down its secret. */
const BACKUP_PENDING = JSON.stringify({ degenMode: true } satisfies AdditionalInfo);
const NO_INFO = '{}';

const isBackupPending = (info?: string | null) => 'degenMode' in JSON.parse(info || NO_INFO);

class AccountRecords extends BaseRepository<Account, Events> {
  /**
   * Stores an account, and with full access also its vault. If people postpone the backup, `degenMode` in the
   * additional information has the secret numbers, joined by ".". They go to the backup vault, and the record only
   * keeps a mark.
   */
  async add(record: Fields<Account>, privateKey?: string, encryptionKey?: string): Promise<Account> {
    const account = await (hasVault(record)
      ? this.addWithVault(record, privateKey, encryptionKey)
      : this.create(record));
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
    // The key must also open this vault. If the passcode was changed meanwhile, no key could ever open the new vault.
    const beside = encryptionLevel === EncryptionLevels.Passcode ? PASSCODE_VAULT : undefined;
    const createVaults: VaultChange = (also) =>
      Vault.createWithBackup(publicKey, privateKey, numbers, encryptionKey, also, beside);
    return this.writeWith(createVaults, {
      // A hidden account whose secret people enter is one that they want to use.
      hidden: false,
      ...record,
      encryptionVersion: Vault.getLatestCipherVersion(),
      additionalInfoString: numbers ? BACKUP_PENDING : NO_INFO,
    });
  }

  /**
   * Returns the secret numbers for the backup vault, which is replaced with the account's vault. Throws when there is
   * only a mark, because the only copy of the numbers would be lost.
   */
  private numbersToKeep({ address, additionalInfoString }: Fields<Account>): string | undefined {
    const stored = this.database.objectForPrimaryKey(Account, address);
    const info = additionalInfoString ?? stored?.additionalInfoString;
    if (!isBackupPending(info)) return undefined;
    const { degenMode: numbers }: AdditionalInfo = JSON.parse(info ?? NO_INFO);
    if (numbers && numbers !== true) return numbers;
    // An early release left the mark on accounts that it made read-only. The user enters the secret now, so nothing is
    // lost.
    if (!additionalInfoString && stored && !hasOwnKey(stored)) return undefined;
    throw new Error('A pending backup requires the secret numbers!');
  }

  /** Changes the vaults and the record together. The disk gets both or neither. */
  private async writeWith(vaults: VaultChange, record: Fields<Account>): Promise<Account> {
    let account!: Account;
    await vaults(() => {
      account = this.database.write(() => this.database.create(Account, record, 'update'));
    });
    return account;
  }

  /**
   * Changes the given fields. If they end a pending backup, people have written the secret down, and the backup vault
   * is deleted.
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

  /** Stores the account's data on one network. */
  async updateDetails(address: string, details: Fields<AccountDetails>): Promise<Account> {
    if (!address) throw new Error('Update require primary key to be set');
    if (!details.id) throw new Error('Update details requires id to be set!');
    return this.store(() => {
      const account = this.database.objectForPrimaryKey(Account, address);
      if (!account) throw new Error(`Account with address ${address} not found!`);
      for (const { id } of details.lines ?? []) if (id) this.adoptFormerLine(id, address, details.id ?? '');
      const known = this.database.objectForPrimaryKey(AccountDetails, details.id ?? '');
      const lost = new Set(known?.lines);
      const stored = this.database.create(AccountDetails, details, 'update');
      // The record of a lost token stays, with the user's order and mark, and open screens may still show its balance.
      for (const line of stored.lines) lost.delete(line);
      for (const line of lost) if (line.owners.isEmpty()) line.balance = '0';
      if (!account.details.includes(stored)) account.details.push(stored);
      this.emit('accountUpdate', account, details);
      return account;
    });
  }

  /**
   * Takes over the trust line of an earlier release, so that it keeps its order and its mark as a favourite. Those
   * releases had one line for all networks, and the first ones left out the closing brace of its id.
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

  /**
   * Deletes the secret and the numbers of a pending backup. The account stays in the app, and is read-only from then
   * on.
   */
  async downgrade(account: Account): Promise<void> {
    const { address, publicKey, additionalInfoString } = account;
    if (!hasOwnKey(account)) return;
    const record: Fields<Account> = {
      address,
      accessLevel: AccessLevels.Readonly,
      encryptionLevel: EncryptionLevels.None,
      encryptionVersion: null,
      ...(isBackupPending(additionalInfoString) && { additionalInfoString: NO_INFO }),
    };
    await this.change(record, publicKey ? (also) => Vault.purge(publicKey, also) : undefined);
  }

  /**
   * Makes the first account that isn't hidden the default one. If all are hidden, the first one becomes visible again.
   */
  async selectFirst(): Promise<void> {
    const accounts = this.findAll();
    const account = accounts.find(({ hidden }) => !hidden) ?? accounts[0];
    if (account?.hidden) await this.update({ address: account.address, hidden: false });
    CoreRepository.saveSettings({ account });
  }

  /** Deletes the account and its vaults, with its data and trust lines on all networks. */
  async purge(account: Account): Promise<true> {
    const { address, publicKey } = account;
    const belongs = ({ id }: { id: string }) => id.startsWith(`${address}.`);
    const remove = () => {
      // People may have added the account again meanwhile. The new record and its vault have to stay.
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
   * Returns the rows of secret numbers that people still have to write down, or `undefined` when there are none or the
   * key is wrong. `encryptionKey` is the key of the account's vault. A read-only account has no vault: its key is the
   * hash of the app's passcode.
   */
  async getPendingBackup(account: Account, encryptionKey: string): Promise<string[] | undefined> {
    const { address, publicKey = '', additionalInfo } = account;
    const numbers = additionalInfo?.degenMode;
    if (!numbers) return undefined;
    if (!hasOwnKey(account)) return this.getLeftBackup(account, numbers, encryptionKey);
    if (numbers === true) return (await Vault.openBackup(publicKey, encryptionKey))?.split('.');

    // An early release left the numbers in the record. They move to the backup vault.
    if (!(await Vault.open(publicKey, encryptionKey))) return undefined;
    const record = { address, additionalInfoString: BACKUP_PENDING };
    await this.change(record, (also) => Vault.createBackup(publicKey, numbers, encryptionKey, also));
    return numbers.split('.');
  }

  /**
   * Returns the numbers that an early release left behind when it made an account read-only: in the record itself, or
   * in the backup vault under the app's passcode. They may be the only copy of the secret, so they stay until the user
   * has written them down. A mark without numbers is removed.
   */
  private async getLeftBackup(
    { address, publicKey = '' }: Account,
    mark: true | string,
    passcodeHash: string,
  ): Promise<string[] | undefined> {
    if (!(await Vault.open(PASSCODE_VAULT, passcodeHash))) return undefined;
    if (mark !== true) return mark.split('.');
    if (await Vault.hasBackup(publicKey)) return (await Vault.openBackup(publicKey, passcodeHash))?.split('.');
    await this.change({ address, additionalInfoString: NO_INFO });
    return undefined;
  }

  /** Changes the key of the account's vault. If both keys are the same, the vault only gets the latest cipher. */
  async changeVaultKey(account: Account, oldKey: string, newKey: string): Promise<void> {
    const { address, publicKey = '' } = account;
    const record = { address, encryptionVersion: Vault.getLatestCipherVersion() };
    await this.change(record, (also) => Vault.reKey(publicKey, oldKey, newKey, also));
  }

  /**
   * Changes the passcode, and with it the key of all vaults that it opens. Returns the new hash, or "" when there is
   * none. In that case, and after an error, the old passcode is still valid for everything. It must have been entered
   * before.
   */
  async changePasscode(passcode: string): Promise<string> {
    const settings = CoreRepository.getSettings();
    const { passcode: oldHash } = settings;
    if (!oldHash) throw new Error('Core settings passcode has not been set!');
    const newHash = await CoreRepository.hashPasscode(passcode);
    if (!newHash) return '';
    const vaults = this.vaultsUnderPasscode();
    const check = () => {
      // Encrypting takes a while. An account that was added meanwhile would keep the old passcode.
      const isComplete = this.vaultsUnderPasscode().every((name) => vaults.includes(name));
      if (!isComplete) throw new Error('An account was added in the meantime.');
    };
    await Vault.reKeyBatch([PASSCODE_VAULT, ...vaults], oldHash, newHash, check, this.leftBackups());
    // If the app has locked itself meanwhile, it must not have the hash any more.
    if (settings.passcode) settings.holdPasscode(newHash);
    return newHash;
  }

  private vaultsUnderPasscode(): string[] {
    return this.findBy('encryptionLevel', EncryptionLevels.Passcode).flatMap(({ publicKey }) => publicKey ?? []);
  }

  /** Returns the public keys of read-only accounts whose backup vault an early release may have left behind. */
  private leftBackups(): string[] {
    return this.findAll()
      .filter((account) => !hasOwnKey(account) && isBackupPending(account.additionalInfoString))
      .flatMap(({ publicKey }) => publicKey ?? []);
  }

  getAccounts(conditions?: Conditions<Account>): Collection<Account> {
    return conditions ? this.query(conditions) : this.findAll();
  }

  getFullAccessAccounts(): Account[] {
    return this.findAll().filter(hasOwnKey);
  }

  /** Returns the accounts whose keys can sign for this account on the selected network. */
  getKeyHolders(account: Account): KeyHolders {
    const { regularKey, flags } = account;
    const isHolder = ({ address }: Account) => address === regularKey;
    return {
      signer: hasOwnKey(account) && !flags?.disableMasterKey ? account : undefined,
      signerDelegate: regularKey ? this.getFullAccessAccounts().find(isHolder) : undefined,
    };
  }

  private readonly hasValidKey = (account: Account): boolean =>
    Object.values(this.getKeyHolders(account)).some(Boolean);

  /** Returns the accounts for which the app has a valid key: their own, or their regular key. */
  getSignableAccounts(): Account[] {
    return this.findAll().filter(this.hasValidKey);
  }

  /** Returns the signable accounts that have some of the native asset. */
  getSpendableAccounts(includeHidden = false): Account[] {
    return this.getSignableAccounts().filter(({ balance, hidden }) => balance > 0 && (includeHidden || !hidden));
  }

  isSignable({ address }: Pick<Account, 'address'>): boolean {
    return this.findBy('address', address).some(this.hasValidKey);
  }

  /** Returns the accounts that have the address as their regular key. */
  getRegularKeys(address: string): Account[] {
    return this.findAll().filter(({ regularKey }) => regularKey === address);
  }

  /** Returns the accounts that only this one can sign for, on any network. */
  getDependents({ address, accessLevel }: Account): Account[] {
    if (!hasOwnKey({ accessLevel })) return [];
    return this.findAll().filter((account) =>
      account.details.some(
        ({ regularKey, flags }) => regularKey === address && (!hasOwnKey(account) || flags.disableMasterKey),
      ),
    );
  }

  hasCurrency(account: Account, token: TokenId): boolean {
    const isToken = ({ currency }: TrustLine) =>
      currency?.issuer === token.issuer && currency.currencyCode === token.currency;
    return account.lines?.some(isToken) ?? false;
  }
}

/** Functions that would leave a record without its vault, or a vault without its record. */
type PastTheVaults = 'create' | 'createList' | 'upsert' | 'delete' | 'deleteById' | 'deleteAll';

export const AccountRepository: Omit<AccountRecords, PastTheVaults> = new AccountRecords(Account);

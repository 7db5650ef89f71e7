/**
 * Access to the phone's vault, which has the secrets of all accounts and the key of the database.
 *
 * Functions that change it accept a function `also`. What that writes to the database is saved together with the vault,
 * or not at all.
 */
import { LoggerService } from '#/base/logger';
import { HexEncoding } from '#/base/strings';
import { VaultManagerModule } from '#/platform/modules/vault-manager';

type Also = () => void;

const KEY_BYTES = 64;

/**
 * The vault that proves the passcode of the app, because the passcode itself isn't stored. Its content has no meaning.
 * It has the same key as all vaults of the level "Passcode", and changes together with them.
 */
export const PASSCODE_VAULT = 'passcode';

const logger = LoggerService.createLogger('Vault');

/** The vault with the secret numbers of an account, if people still have to write them down. */
const backupOf = (name: string) => `${name}.backup`;

async function logged<Result>(operation: string, result: Promise<Result>): Promise<Result> {
  try {
    return await result;
  } catch (failure) {
    logger.error(operation, failure);
    throw failure;
  }
}

async function existing(names: string[]): Promise<string[]> {
  const exist = await Promise.all(names.map((name) => VaultManagerModule.vaultExist(name)));
  return names.filter((_, index) => exist[index]);
}

async function openedBy(key: string, names: string[]): Promise<string[]> {
  const results = await Promise.allSettled(names.map((name) => VaultManagerModule.openVault(name, key)));
  return names.filter((_, index) => results[index]?.status === 'fulfilled');
}

/**
 * Skips accounts without a vault. They can't be repaired here, and the others must still get their new key. The same
 * holds for a backup vault that is left without its vault, if the old key doesn't open it.
 */
async function reKeyExisting(names: string[], left: string[], oldKey: string, newKey: string, also?: Also) {
  const vaults = await existing(names);
  const missing = names.filter((name) => !vaults.includes(name));
  for (const name of missing) logger.warn(`reKeyBatch, there is no vault [${name}]`);
  const backups = await existing(vaults.map(backupOf));
  const leftBackups = await openedBy(oldKey, [...missing, ...left].map(backupOf));
  await VaultManagerModule.reKeyBatchVaults([...vaults, ...backups, ...leftBackups], oldKey, newKey, also);
}

async function reKeyOne(name: string, oldKey: string, newKey: string, also?: Also): Promise<void> {
  const backups = await existing([backupOf(name)]);
  await VaultManagerModule.reKeyBatchVaults([name, ...backups], oldKey, newKey, also);
}

async function open(name: string, key: string, vault = name): Promise<string | undefined> {
  let content: string;
  try {
    content = await VaultManagerModule.openVault(vault, key);
  } catch (failure) {
    logger.error(`open [${name}]`, failure);
    return undefined;
  }
  if (!content) throw new Error('Vault open, received empty clear text!');
  return content;
}

export const Vault = {
  getLatestCipherVersion: (): number => VaultManagerModule.latestCipherVersion,

  /** `name` is the account's public key. An existing vault with this name is replaced. */
  create: (name: string, content: string, key: string, also?: Also): Promise<void> =>
    Vault.createWithBackup(name, content, undefined, key, also),

  /** Returns `undefined` if the key is wrong. */
  open: (name: string, key: string): Promise<string | undefined> => open(name, key),

  exist: (name: string): Promise<boolean> => logged(`exist [${name}]`, VaultManagerModule.vaultExist(name)),

  /** Encrypts the vault and its backup vault again, with the latest cipher. The two keys may be equal. */
  reKey: (name: string, oldKey: string, newKey: string, also?: Also): Promise<void> =>
    logged(`reKey [${name}]`, reKeyOne(name, oldKey, newKey, also)),

  /** Changes all vaults or none. `left` names accounts that have no vault, but may still have a backup vault. */
  reKeyBatch: (names: string[], oldKey: string, newKey: string, also?: Also, left: string[] = []): Promise<void> =>
    logged('reKeyBatch', reKeyExisting(names, left, oldKey, newKey, also)),

  /** Also deletes its backup vault. Succeeds even if there is no vault. */
  purge: (name: string, also?: Also): Promise<void> =>
    logged(`purge [${name}]`, VaultManagerModule.purgeVaults([name, backupOf(name)], also)),

  /**
   * Makes a vault and its backup vault together. Without `numbers`, an old backup vault is deleted: it may be from an
   * earlier installation, and no key of this one could open it, so that no vault could get a new key. If `beside` names
   * a vault, the key must also open that one.
   */
  createWithBackup: (
    name: string,
    content: string,
    numbers: string | undefined,
    key: string,
    also?: Also,
    beside?: string,
  ): Promise<void> =>
    logged(
      `create [${name}]`,
      VaultManagerModule.createVaults({ [name]: content, [backupOf(name)]: numbers }, key, also, beside),
    ),

  /** Only for numbers in the record of an early release. New numbers are stored together with their vault. */
  createBackup: (name: string, numbers: string, key: string, also?: Also): Promise<void> =>
    logged(`create [${name}]`, VaultManagerModule.createVault(backupOf(name), numbers, key, also)),

  hasBackup: (name: string): Promise<boolean> =>
    logged(`exist [${name}]`, VaultManagerModule.vaultExist(backupOf(name))),

  openBackup: (name: string, key: string): Promise<string | undefined> => open(name, key, backupOf(name)),

  purgeBackup: (name: string, also?: Also): Promise<void> =>
    logged(`purge [${name}]`, VaultManagerModule.purgeVault(backupOf(name), also)),

  isStorageEncryptionKeyExist: (): Promise<boolean> =>
    logged('isStorageEncryptionKeyExist', VaultManagerModule.isStorageEncryptionKeyExist()),

  /** Made by the first call. */
  async getStorageEncryptionKey(): Promise<Uint8Array> {
    const text = await logged('getStorageEncryptionKey', VaultManagerModule.getStorageEncryptionKey());
    if (text?.length !== 2 * KEY_BYTES) throw new Error('Encryption key size is wrong or not present!');
    const key = HexEncoding.toBinary(text);
    if (key.length !== KEY_BYTES) throw new Error('Encryption key size is wrong!');
    return key;
  },

  /** Deletes all vaults and the key of the database. Later writes of this process are ignored. */
  clearStorage: (also?: Also): Promise<void> => logged('clearStorage', VaultManagerModule.clearStorage(also)),
};

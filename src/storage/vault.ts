/**
 * The way to the phone's vault, which keeps the accounts' secrets and the key of the database.
 *
 * Changing operations take a function whose writes to the database reach the disk together with the vault's, or not
 * at all.
 */
import { LoggerService } from '#/base/logger';
import { HexEncoding } from '#/base/strings';
import { VaultManagerModule } from '#/platform/modules/vault-manager';

type Also = () => void;

const KEY_BYTES = 64;

/**
 * Says nothing but that it opens: by that the app knows its passcode, which it doesn't keep. Its key is that of all vaults
 * of the level "Passcode", and changes together with theirs.
 */
export const PASSCODE_VAULT = 'passcode';

const logger = LoggerService.createLogger('Vault');

/** Beside its vault, an account whose secret has yet to be written down has one with its secret numbers. */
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

/** An account without its vault can't be helped here, and must not keep the others from their new key. */
async function reKeyExisting(names: string[], oldKey: string, newKey: string, also?: Also): Promise<void> {
  const vaults = await existing(names);
  for (const name of names) if (!vaults.includes(name)) logger.warn(`reKeyBatch, there is no vault [${name}]`);
  const backups = await existing(vaults.map(backupOf));
  await VaultManagerModule.reKeyBatchVaults([...vaults, ...backups], oldKey, newKey, also);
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

  /** A vault is named by its account's public key. One of the same name is replaced. */
  create: (name: string, content: string, key: string, also?: Also): Promise<void> =>
    Vault.createWithBackup(name, content, undefined, key, also),

  /** Gives nothing for a wrong key. */
  open: (name: string, key: string): Promise<string | undefined> => open(name, key),

  exist: (name: string): Promise<boolean> => logged(`exist [${name}]`, VaultManagerModule.vaultExist(name)),

  /** Under the latest cipher, also when both keys are the same. The backup vault goes along. */
  reKey: (name: string, oldKey: string, newKey: string, also?: Also): Promise<void> =>
    logged(`reKey [${name}]`, reKeyOne(name, oldKey, newKey, also)),

  /** All or none. */
  reKeyBatch: (names: string[], oldKey: string, newKey: string, also?: Also): Promise<void> =>
    logged('reKeyBatch', reKeyExisting(names, oldKey, newKey, also)),

  /** With its backup vault. Succeeds also when there is none. */
  purge: (name: string, also?: Also): Promise<void> =>
    logged(`purge [${name}]`, VaultManagerModule.purgeVaults([name, backupOf(name)], also)),

  /**
   * The vault and its backup vault at once. Without numbers a backup vault that an earlier installation left goes: no
   * key of this one opens it, and so it would keep all vaults from a new key. Where a vault is named beside it, the key has
   * to open that one, too.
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

  /** Only for numbers that an early release left in the record: new ones come together with their vault. */
  createBackup: (name: string, numbers: string, key: string, also?: Also): Promise<void> =>
    logged(`create [${name}]`, VaultManagerModule.createVault(backupOf(name), numbers, key, also)),

  openBackup: (name: string, key: string): Promise<string | undefined> => open(name, key, backupOf(name)),

  purgeBackup: (name: string, also?: Also): Promise<void> =>
    logged(`purge [${name}]`, VaultManagerModule.purgeVault(backupOf(name), also)),

  isStorageEncryptionKeyExist: (): Promise<boolean> =>
    logged('isStorageEncryptionKeyExist', VaultManagerModule.isStorageEncryptionKeyExist()),

  /** Made at the first call. */
  async getStorageEncryptionKey(): Promise<Uint8Array> {
    const text = await logged('getStorageEncryptionKey', VaultManagerModule.getStorageEncryptionKey());
    if (text?.length !== 2 * KEY_BYTES) throw new Error('Encryption key size is wrong or not present!');
    const key = HexEncoding.toBinary(text);
    if (key.length !== KEY_BYTES) throw new Error('Encryption key size is wrong!');
    return key;
  },

  /** Deletes every vault and the key of the database. What is written later in this process is dropped. */
  clearStorage: (also?: Also): Promise<void> => logged('clearStorage', VaultManagerModule.clearStorage(also)),
};

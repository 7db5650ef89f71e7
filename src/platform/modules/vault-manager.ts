/**
 * Secrets under a key that only the user knows, and the key of the database.
 *
 * Operations that change entries take a function to run at the moment of the change: what it writes to the database
 * reaches the disk together with the entries, or not at all. If it fails, the entries stay as they were.
 */
import { disk } from '#/platform/disk';
import { cipherFor, latestCipherVersion, type VaultCipher } from './vault-cipher';
import { databaseKey, databaseKeyExists, removeDatabaseKey } from './vault-database-key';

type Also = () => void;

let lastChange: Promise<unknown> = Promise.resolve();

/** Encrypting takes a while. A change waits for the one before, or it would bring back what that one has replaced. */
function inTurn<Result>(change: () => Promise<Result>): Promise<Result> {
  const result = lastChange.then(change);
  lastChange = result.catch(() => {});
  return result;
}

async function readEntry(name: string, cipher: VaultCipher): Promise<string> {
  const sealed = disk.get('vaults', name);
  if (!(sealed instanceof Uint8Array)) throw new Error('There is no such vault.');
  return cipher.open(name, sealed);
}

type Contents = Record<string, string | undefined>;

/** All entries are encrypted before the first is written. Those without content go. */
async function writeEntries(contents: Contents, key: string, also?: Also): Promise<void> {
  const cipher = cipherFor(key);
  const entries = Object.entries(contents).map(
    async ([name, content]) => [name, content === undefined ? content : await cipher.seal(name, content)] as const,
  );
  const sealed = await Promise.all(entries);
  also?.();
  for (const [name, data] of sealed) {
    if (data) disk.put('vaults', name, data);
    else disk.remove('vaults', name);
  }
  await disk.settled();
}

export const VaultManagerModule = {
  latestCipherVersion,

  /** Replaces an entry of the same name. */
  createVault: (name: string, content: string, key: string, also?: Also): Promise<void> =>
    VaultManagerModule.createVaults({ [name]: content }, key, also),

  /**
   * Several at once, all or none. A name without content loses its entry. Where an entry is named beside them, they come
   * only under the key that opens it, too.
   */
  createVaults: (contents: Contents, key: string, also?: Also, beside?: string): Promise<void> =>
    inTurn(async () => {
      if (beside && disk.get('vaults', beside)) await readEntry(beside, cipherFor(key));
      await writeEntries(contents, key, also);
    }),

  openVault: (name: string, key: string): Promise<string> => readEntry(name, cipherFor(key)),

  vaultExist: async (name: string): Promise<boolean> => disk.get('vaults', name) !== undefined,

  reKeyVault: (name: string, oldKey: string, newKey: string, also?: Also): Promise<void> =>
    VaultManagerModule.reKeyBatchVaults([name], oldKey, newKey, also),

  /** All or none. Fails when one of them has no entry. */
  reKeyBatchVaults: (names: string[], oldKey: string, newKey: string, also?: Also): Promise<void> =>
    inTurn(async () => {
      const cipher = cipherFor(oldKey);
      const entries = await Promise.all(names.map(async (name) => [name, await readEntry(name, cipher)]));
      await writeEntries(Object.fromEntries(entries), newKey, also);
    }),

  /** Unknown names count as purged. */
  purgeVaults: (names: string[], also?: Also): Promise<void> =>
    inTurn(async () => {
      also?.();
      for (const name of names) disk.remove('vaults', name);
      await disk.settled();
    }),

  purgeVault: (name: string, also?: Also): Promise<void> => VaultManagerModule.purgeVaults([name], also),

  isStorageEncryptionKeyExist: async (): Promise<boolean> => databaseKeyExists(),

  /** 128 hex digits, made at the first call. */
  getStorageEncryptionKey: (): Promise<string> => inTurn(databaseKey),

  /** Erases every entry and the key of the database, and whatever `also` erases. Nothing is written afterwards. */
  async clearStorage(also?: Also): Promise<void> {
    also?.();
    disk.clear('vaults');
    removeDatabaseKey();
    disk.seal();
    await disk.settled();
  },
};

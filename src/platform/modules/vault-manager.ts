/**
 * Stores secrets that only the user can open, and the key of the database.
 *
 * Functions that change entries accept a function `also`, which they call at the moment of the change. Everything that
 * it writes to the database is saved together with the entries, or not at all. If it throws, the entries stay
 * unchanged.
 */
import { disk } from '#/platform/disk';
import { cipherFor, latestCipherVersion, type VaultCipher } from './vault-cipher';
import { databaseKey, databaseKeyExists, removeDatabaseKey } from './vault-database-key';

type Also = () => void;

let lastChange: Promise<unknown> = Promise.resolve();

/** Runs one change at a time. Encrypting takes a while, and a parallel change could restore a replaced entry. */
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

/** Encrypts all entries before it writes the first. Entries without content are deleted. */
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

  /** Replaces an existing entry of the same name. */
  createVault: (name: string, content: string, key: string, also?: Also): Promise<void> =>
    VaultManagerModule.createVaults({ [name]: content }, key, also),

  /**
   * Writes several entries, all or none. An entry without content is deleted. If `beside` names an entry, `key` must
   * also open that one.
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

  /** Changes the key of all entries or of none. Rejects if one of them doesn't exist. */
  reKeyBatchVaults: (names: string[], oldKey: string, newKey: string, also?: Also): Promise<void> =>
    inTurn(async () => {
      const cipher = cipherFor(oldKey);
      const entries = await Promise.all(names.map(async (name) => [name, await readEntry(name, cipher)]));
      await writeEntries(Object.fromEntries(entries), newKey, also);
    }),

  /** Ignores names that don't exist. */
  purgeVaults: (names: string[], also?: Also): Promise<void> =>
    inTurn(async () => {
      also?.();
      for (const name of names) disk.remove('vaults', name);
      await disk.settled();
    }),

  purgeVault: (name: string, also?: Also): Promise<void> => VaultManagerModule.purgeVaults([name], also),

  isStorageEncryptionKeyExist: async (): Promise<boolean> => databaseKeyExists(),

  /** Returns 128 hexadecimal digits, which are made by the first call. */
  getStorageEncryptionKey: (): Promise<string> => inTurn(databaseKey),

  /** Deletes all entries, the key of the database, and what `also` deletes. Nothing can be written afterwards. */
  async clearStorage(also?: Also): Promise<void> {
    also?.();
    disk.clear('vaults');
    removeDatabaseKey();
    disk.seal();
    await disk.settled();
  },
};

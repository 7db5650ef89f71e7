/**
 * Secrets under a key that only the user knows, and the key of the database.
 *
 * Operations that change entries take a function to run at the moment of the change: what it writes to the database
 * reaches the disk together with the entries, or not at all. If it fails, the entries stay as they were.
 */
import { disk } from '#/platform/disk';
import { open, seal, unwrap, wrap } from './vault-cipher';

const latestCipherVersion = 1;
const databaseKeyName = 'database-key';
const databaseKeyBytes = 64;

type Also = () => void;

async function readEntry(name: string, key: string): Promise<string> {
  const sealed = disk.get('vaults', name);
  if (!(sealed instanceof Uint8Array)) throw new Error('There is no such vault.');
  return open(name, sealed, key);
}

/** All entries are encrypted before the first is written. */
async function writeEntries(entries: Record<string, string>, key: string, also?: Also): Promise<void> {
  const names = Object.keys(entries);
  const sealed = await Promise.all(names.map((name) => seal(name, entries[name] as string, key)));
  also?.();
  for (const [index, name] of names.entries()) disk.put('vaults', name, sealed[index] as Uint8Array);
  await disk.settled();
}

export const VaultManagerModule = {
  latestCipherVersion,

  /** Replaces an entry of the same name. */
  createVault: (name: string, content: string, key: string, also?: Also): Promise<void> =>
    writeEntries({ [name]: content }, key, also),

  /** Several at once, all or none. */
  createVaults: writeEntries,

  openVault: readEntry,

  vaultExist: async (name: string): Promise<boolean> => disk.get('vaults', name) !== undefined,

  reKeyVault: (name: string, oldKey: string, newKey: string, also?: Also): Promise<void> =>
    VaultManagerModule.reKeyBatchVaults([name], oldKey, newKey, also),

  /** All or none. Fails when one of them has no entry. */
  async reKeyBatchVaults(names: string[], oldKey: string, newKey: string, also?: Also): Promise<void> {
    const contents = await Promise.all(names.map((name) => readEntry(name, oldKey)));
    await writeEntries(Object.fromEntries(names.map((name, index) => [name, contents[index] ?? ''])), newKey, also);
  },

  /** Unknown names count as purged. */
  async purgeVaults(names: string[], also?: Also): Promise<void> {
    also?.();
    for (const name of names) disk.remove('vaults', name);
    await disk.settled();
  },

  purgeVault: (name: string, also?: Also): Promise<void> => VaultManagerModule.purgeVaults([name], also),

  isStorageEncryptionKeyExist: async (): Promise<boolean> => disk.get('keys', databaseKeyName) !== undefined,

  /** 128 hex digits, made at the first call. The key is on the disk before anything is encrypted with it. */
  async getStorageEncryptionKey(): Promise<string> {
    const wrapped = disk.get('keys', databaseKeyName);
    if (wrapped instanceof Uint8Array) return unwrap(wrapped);
    const key = crypto.getRandomValues(new Uint8Array(databaseKeyBytes));
    disk.put('keys', databaseKeyName, await wrap(key));
    await disk.settled();
    return VaultManagerModule.getStorageEncryptionKey();
  },

  /** Erases every entry and the key of the database, and whatever `also` erases. Nothing is written afterwards. */
  async clearStorage(also?: Also): Promise<void> {
    also?.();
    disk.clear('vaults');
    disk.remove('keys', databaseKeyName);
    disk.seal();
    await disk.settled();
  },
};

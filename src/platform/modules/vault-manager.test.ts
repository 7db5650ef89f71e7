import { beforeEach, expect, test } from 'vitest';
import { disk, openMemoryDisk } from '#/platform/disk';
import { VaultManagerModule as vault } from './vault-manager';

beforeEach(openMemoryDisk);

const contents = (name: string, ...keys: string[]) =>
  Promise.all(keys.map((key) => vault.openVault(name, key).catch((error: Error) => error.message)));

test('makes changes in the order of the calls, although encrypting takes a while', async () => {
  await vault.createVaults({ replaced: 'old', purged: 'old' }, 'key');
  await Promise.all([
    vault.reKeyBatchVaults(['replaced', 'purged'], 'key', 'new key'),
    vault.createVault('replaced', 'new', 'key'),
    vault.purgeVault('purged'),
  ]);
  expect(await contents('replaced', 'key', 'new key')).toEqual(['new', 'The key does not open this vault.']);
  expect(await vault.vaultExist('purged')).toBe(false);
});

test('opens an entry only under its own name, and only with a known cipher', async () => {
  await vault.createVault('a', 'secret', 'key');
  const entry = disk.get('vaults', 'a') as Uint8Array;
  disk.put('vaults', 'b', entry);
  disk.put('vaults', 'c', Uint8Array.of(vault.latestCipherVersion + 1, ...entry.subarray(1)));
  expect(await contents('a', 'key')).toEqual(['secret']);
  expect(await contents('b', 'key')).toEqual(['The key does not open this vault.']);
  expect(await contents('c', 'key')).toEqual([expect.stringContaining('newer version')]);
});

test('makes the key of the database once, and again only when nothing needs the old one', async () => {
  const [key, ...others] = await Promise.all([1, 2, 3].map(() => vault.getStorageEncryptionKey()));
  expect(key).toMatch(/^[0-9a-f]{128}$/);
  expect(others).toEqual([key, key]);

  disk.put('keys', 'database-key', new Uint8Array(92));
  disk.put('rows', 'record', '');
  await expect(vault.getStorageEncryptionKey()).rejects.toThrow('Could not decrypt data');
  disk.clear('rows');
  expect(await vault.getStorageEncryptionKey()).not.toBe(key);
});

test('clearing deletes all secrets, and nothing is written afterwards', async () => {
  await vault.createVault('a', 'secret', 'key');
  await vault.getStorageEncryptionKey();
  const fail = () => {
    throw new Error('no');
  };
  await expect(vault.clearStorage(fail)).rejects.toThrow('no');
  expect(await vault.vaultExist('a')).toBe(true);

  await vault.clearStorage();
  await vault.createVault('late', 'secret', 'key');
  expect([...disk.keys('vaults'), ...disk.keys('keys')]).toEqual([]);
});

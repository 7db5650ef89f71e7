/*
 * Checks the vault module against a disk in memory, which is opened before each test. Most tests
 * write through the module and read back through `openVault`. Where a test needs a state that the
 * module wouldn't write itself, such as a copied, outdated or damaged entry, it puts the bytes on
 * the disk directly.
 */
import { hexToBytes } from '@noble/ciphers/utils.js';
import { beforeEach, expect, test } from 'vitest';
import { disk, openMemoryDisk } from '#/platform/disk';
import { VaultManagerModule as vault } from './vault-manager';

beforeEach(openMemoryDisk);

/**
 * A refusal becomes its message, so one array shows the result for each key, in order. `openVault`
 * doesn't wait for queued changes, so await those first.
 */
const contents = (name: string, ...keys: string[]) =>
  Promise.all(keys.map((key) => vault.openVault(name, key).catch((error: Error) => error.message)));

test('makes changes in the order of the calls, although encrypting takes a while', async () => {
  await vault.createVaults({ replaced: 'old', purged: 'old' }, 'key');
  // Each call joins the queue at once, in this order. Otherwise the slow re-keying could write the
  // old entries back after the other two had finished.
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
  // Only the first byte differs, which holds the cipher's version. The name is wrong too, but the
  // version has to be reported.
  disk.put('vaults', 'c', Uint8Array.of(vault.latestCipherVersion + 1, ...entry.subarray(1)));
  expect(await contents('a', 'key')).toEqual(['secret']);
  expect(await contents('b', 'key')).toEqual(['The key does not open this vault.']);
  expect(await contents('c', 'key')).toEqual([expect.stringContaining('newer version')]);
});

// Some keyboards write a letter and its marks as several characters.
test.each(['m\u1eadt', 'm\u00e2\u0323t', 'ma\u0323\u0302t'])(
  'opens with the same password on all keyboards: %j',
  async (key) => {
    await vault.createVault('a', 'secret', key);
    const refused = 'The key does not open this vault.';
    expect(await contents('a', 'm\u1eadt', 'ma\u0323\u0302t', 'mat')).toEqual(['secret', 'secret', refused]);
  },
);

// Earlier releases took the key as it was typed. The first one was "gru\u0308n".
test.each([
  [
    'gr\u00fcn',
    '012a464b1b88e5a37af01a23fcdef78b6028cbfdb2837e254e0f74652b5b1fa7e8e53b497971b8883453da1858de2004be6536',
  ],
  ['ﬁsh ½', '015939ba1d468f8dc7fe9cc9fe8e3a21e81989822c7c73459feaeb81e5e1386c2c79787ca8879eeef80804fdabe0457067a890'],
])('opens an entry of an earlier release with %j, also after a change', async (key, sealed) => {
  disk.put('vaults', 'a', hexToBytes(sealed));
  expect(await contents('a', key)).toEqual(['secret']);
  // Sealing again makes both spellings work: "ﬁsh ½" and its NFKC form "fish 1⁄2".
  await vault.reKeyVault('a', key, key);
  expect(await contents('a', key, key.normalize('NFKC'))).toEqual(['secret', 'secret']);
});

test('makes the key of the database once, and again only when nothing needs the old one', async () => {
  // The first call makes the key, and the queued others unwrap it. Unqueued, each could make its
  // own.
  const [key, ...others] = await Promise.all([1, 2, 3].map(() => vault.getStorageEncryptionKey()));
  expect(key).toMatch(/^[0-9a-f]{128}$/);
  expect(others).toEqual([key, key]);

  // 12 bytes of nonce, 64 of key and 16 of AES-GCM tag: the length fits, so only decrypting fails.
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
  // `also` runs before anything is deleted, so its error leaves the entries in place.
  await expect(vault.clearStorage(fail)).rejects.toThrow('no');
  expect(await vault.vaultExist('a')).toBe(true);

  await vault.clearStorage();
  await vault.createVault('late', 'secret', 'key');
  expect([...disk.keys('vaults'), ...disk.keys('keys')]).toEqual([]);
});

/*
 * Checks the vault functions against an in-memory disk: opening, changing keys, purging, and
 * reading the key of the database. A recurring rule is that a vault and its backup, or a whole
 * batch, change together or stay as they were. Failures that are hard to cause for real are
 * simulated by replacing a single answer of the platform module.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { LoggerService } from '#/base/logger';
import { openMemoryDisk } from '#/platform/disk';
import { VaultManagerModule } from '#/platform/modules/vault-manager';
import { Vault } from './vault';

beforeEach(() => {
  openMemoryDisk();
  LoggerService.clearLogs();
});

test('returns undefined for a wrong key or name, and logs it', async () => {
  await Vault.create('name', 'secret', 'key');
  expect(await Vault.open('name', 'key')).toBe('secret');
  expect(await Vault.open('name', 'wrong')).toBeUndefined();
  expect(await Vault.open('unknown', 'key')).toBeUndefined();
  // The successful opening logs nothing. The messages have the name but not the key.
  expect(LoggerService.getLogs()).toMatchObject([{ message: 'open [name]' }, { message: 'open [unknown]' }]);

  // Opening succeeds here but gives no content. That throws, unlike a wrong key, which gives
  // `undefined`.
  vi.spyOn(VaultManagerModule, 'openVault').mockResolvedValueOnce('');
  await expect(Vault.open('name', 'key')).rejects.toThrow('Vault open, received empty clear text!');
});

test('the backup vault changes together with its vault', async () => {
  await Vault.createWithBackup('name', 'secret', 'numbers', 'old');
  await Vault.reKey('name', 'old', 'new');
  expect(await Vault.open('name', 'new')).toBe('secret');
  expect(await Vault.openBackup('name', 'new')).toBe('numbers');
  // The old key is wrong, so this fails, and the backup vault must still open with 'new'.
  await expect(Vault.reKey('name', 'wrong', 'newer')).rejects.toThrow();
  expect(await Vault.openBackup('name', 'new')).toBe('numbers');

  await Vault.purge('name');
  expect(await Vault.exist('name')).toBe(false);
  expect(await Vault.openBackup('name', 'new')).toBeUndefined();
  // Purging again succeeds, although neither vault is left.
  await Vault.purge('name');
});

test('changes the keys of all vaults or of none, and skips names without a vault', async () => {
  await Vault.create('a', 'secret a', 'old');
  await Vault.create('b', 'secret b', 'old');
  // This vault has another key, so the batch with it must fail, and 'a' must still open with its
  // old key.
  await Vault.create('c', 'secret c', 'other');
  const also = vi.fn();
  await expect(Vault.reKeyBatch(['a', 'b', 'c'], 'old', 'new', also)).rejects.toThrow();
  expect(also).not.toHaveBeenCalled();
  expect(await Vault.open('a', 'old')).toBe('secret a');

  await Vault.reKeyBatch(['a', 'missing', 'b'], 'old', 'new', also);
  expect(also).toHaveBeenCalledOnce();
  expect([await Vault.open('a', 'new'), await Vault.open('b', 'new')]).toEqual(['secret a', 'secret b']);
});

// The key must be 128 hexadecimal digits for 64 bytes. The first text has 63 × 2 = 126 characters
// and fails the check of the length. The second has 128 and passes it, but 'xy' isn't hexadecimal,
// so the check after decoding refuses it.
test.each([
  ['ab'.repeat(63), 'Encryption key size is wrong or not present!'],
  [`${'ab'.repeat(63)}xy`, 'Encryption key size is wrong!'],
])('refuses an invalid key of the database', async (text, message) => {
  vi.spyOn(VaultManagerModule, 'getStorageEncryptionKey').mockResolvedValueOnce(text);
  await expect(Vault.getStorageEncryptionKey()).rejects.toThrow(message);
});

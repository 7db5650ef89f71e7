/*
 * Checks the passcode and the settings record on a storage that is opened anew before each test.
 * The passcode's hash depends on the device id, so tests that need a certain id mock it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { HMAC256, SHA512 } from '#/base/crypto';
import { UniqueIdProviderModule } from '#/platform/modules/unique-id-provider';
import { openTestStorage, restartTestStorage } from '#/storage/testing';
import { CoreRepository } from './core-repository';

beforeEach(openTestStorage);

// The second id has 15 characters and gets a leading zero, so both cases end in the same key.
test.each([
  ['0123456789abcdef', '0123456789abcdef'],
  ['123456789abcdef', '0123456789abcdef'],
])('the hash of a passcode depends on the device id %s', async (id, key) => {
  vi.spyOn(UniqueIdProviderModule, 'getDeviceUniqueId').mockReturnValue(id);
  const hash = await CoreRepository.setPasscode('123456');
  expect(hash).toBe(await HMAC256(await SHA512('123456'), key));
  expect(CoreRepository.getSettings().passcode).toBe(hash);
});

test('recognises a passcode by the vault that it opens, and keeps its hash only after it was entered', async () => {
  const hash = await CoreRepository.setPasscode('123456');
  // The restart drops the hash held in memory, but the vault stays and can still tell a right
  // passcode from a wrong one.
  await restartTestStorage();
  expect(CoreRepository.getSettings().passcode).toBeUndefined();
  expect([await CoreRepository.checkPasscode('123457'), await CoreRepository.checkPasscode('123456')]).toEqual([
    '',
    hash,
  ]);
});

test('refuses to store a passcode without a device id', async () => {
  vi.spyOn(UniqueIdProviderModule, 'getDeviceUniqueId').mockReturnValue('');
  expect(await CoreRepository.setPasscode('123456')).toBe('');
  expect(CoreRepository.getSettings().passcode).toBeUndefined();
});

test('a field that is set to undefined becomes empty, unless it is required', () => {
  CoreRepository.saveSettings({ network: undefined, biometricMethod: 'FaceID' });
  expect(CoreRepository.getSelectedNetwork()).toBeUndefined();
  // One write sets both fields. The required theme makes it fail, which also undoes the change to
  // "None".
  expect(() => CoreRepository.saveSettings({ biometricMethod: 'None', theme: undefined })).toThrow();
  expect(CoreRepository.getSettings().biometricMethod).toBe('FaceID');
});

test('throws without a settings record', () => {
  CoreRepository.purge();
  expect(() => CoreRepository.getSettings()).toThrow('Core settings object not found!');
});

/*
 * Fills the vault, the preferences and the database, erases everything, and checks that just the
 * signed requests remain and that the app is told to end.
 */
import { expect, test, vi } from 'vitest';
import { ExitApp } from '#/base/app-utils';
import { Preferences } from '#/base/preferences';
import { disk } from '#/platform/disk';
import { CoreRepository } from './repositories';
import { eraseEverything } from './reset';
import { openTestStorage } from './testing';
import { Vault } from './vault';

// The real function would end the app. With the mock, the test goes on after the reset, as other
// running code might.
vi.mock('#/base/app-utils', () => ({ ExitApp: vi.fn() }));

test('after a reset, only the list of signed requests is left, even if other code still runs', async () => {
  await openTestStorage();
  await Vault.create('name', 'secret', 'key');
  // People may add the same accounts again, and must not pay this request twice.
  const signed = '[["id",{"reports":[]}]]';
  await Preferences.set('SIGNED_REQUESTS', signed);
  await Preferences.set('PUSH_ACCOUNTS', '[["rA","wanted"]]');
  await Preferences.set('SENT_PAYMENTS', '[{"payment":"rA"}]');
  await eraseEverything();
  // This write comes after the reset and must leave no row behind.
  CoreRepository.saveSettings({ theme: 'dark' });
  expect([...disk.keys('rows'), ...disk.keys('vaults')]).toEqual([]);
  expect([await Preferences.get('SIGNED_REQUESTS'), disk.keys('preferences').length]).toEqual([signed, 1]);
  expect(await Vault.isStorageEncryptionKeyExist()).toBe(false);
  expect(ExitApp).toHaveBeenCalledOnce();
});

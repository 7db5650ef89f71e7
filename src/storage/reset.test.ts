import { expect, test, vi } from 'vitest';
import { ExitApp } from '#/base/app-utils';
import { Preferences } from '#/base/preferences';
import { disk } from '#/platform/disk';
import { CoreRepository } from './repositories';
import { eraseEverything } from './reset';
import { openTestStorage } from './testing';
import { Vault } from './vault';

vi.mock('#/base/app-utils', () => ({ ExitApp: vi.fn() }));

test('after a reset nothing is left, whatever still runs', async () => {
  await openTestStorage();
  await Vault.create('name', 'secret', 'key');
  await Preferences.set('SIGNED_REQUESTS', '[]');
  await eraseEverything();
  CoreRepository.saveSettings({ theme: 'dark' });
  expect([...disk.keys('rows'), ...disk.keys('vaults'), ...disk.keys('preferences')]).toEqual([]);
  expect(await Vault.isStorageEncryptionKeyExist()).toBe(false);
  expect(ExitApp).toHaveBeenCalledOnce();
});

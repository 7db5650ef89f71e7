/**
 * Adds a read-only account to the wallet in the browser's storage, and selects it.
 */
import { disk } from '#/platform/disk';
import { Storage } from '#/storage/database/storage';
import { AccountRepository, CoreRepository } from '#/storage/repositories';

async function fill(address: string): Promise<void> {
  await disk.open();
  await new Storage().initialize();
  const account = await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None' });
  CoreRepository.setDefaultAccount(account);
  CoreRepository.saveSettings({ minutesAutoLock: 0 });
  await disk.settled();
}

Object.assign(window, { fill });

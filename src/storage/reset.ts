/**
 * Deletes everything that the app has stored.
 */
import { ExitApp } from '#/base/app-utils';
import { Storage } from './database/storage';
import { Vault } from './vault';

/** Deletes all secrets and records at once, and ends the app. The next start is like the first one. */
export async function eraseEverything(): Promise<void> {
  await Vault.clearStorage(() => Storage.wipe());
  ExitApp();
}

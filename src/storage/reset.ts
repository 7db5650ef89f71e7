/**
 * The end of an installation.
 */
import { ExitApp } from '#/base/app-utils';
import { Storage } from './database/storage';
import { Vault } from './vault';

/** Erases every secret and every record in one, and ends the app. The next start is a first one. */
export async function eraseEverything(): Promise<void> {
  await Vault.clearStorage(() => Storage.wipe());
  ExitApp();
}

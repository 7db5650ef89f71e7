/**
 * For tests: the storage of a new installation, in memory.
 */
import { openMemoryDisk } from '#/platform/disk';
import { Storage } from './database/storage';

export async function openTestStorage(): Promise<Storage> {
  openMemoryDisk();
  return restartTestStorage();
}

/** Opens the storage again, as the next start of the app does. */
export async function restartTestStorage(): Promise<Storage> {
  const storage = new Storage();
  storage.close();
  await storage.initialize();
  return storage;
}

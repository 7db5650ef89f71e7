/**
 * Stores a few texts outside the database.
 */
import { disk } from '#/platform/disk';

export const SharedPreferencesModule = {
  async get(key: string): Promise<string | undefined> {
    const value = disk.get('preferences', key);
    // A missing entry and one that isn't text both give `undefined`.
    return typeof value === 'string' ? value : undefined;
  },

  async set(key: string, value: string): Promise<void> {
    disk.put('preferences', key, value);
    // The promise resolves only after the disk has settled, so callers can wait for that.
    await disk.settled();
  },

  async del(key: string): Promise<void> {
    disk.remove('preferences', key);
    await disk.settled();
  },
};

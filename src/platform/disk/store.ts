/**
 * The browser's database under the disk: one table of names and values.
 */
import type { Value } from './index';

export interface Change {
  key: string;
  /** None: the entry goes. */
  value?: Value;
}
export type Entry = [key: string, value: Value];

export interface Store {
  write(changes: Change[]): Promise<void>;
}

const databaseName = 'kelvo';
const table = 'entries';

/** Nothing where there is no such database. */
export async function openStore(): Promise<{ store: Store; entries: Entry[] } | 'held elsewhere' | undefined> {
  if (!('indexedDB' in globalThis)) return undefined;
  if (!(await takeLock())) return 'held elsewhere';
  // Asks the browser not to clear it when space runs short.
  navigator.storage?.persist?.().catch(() => {});

  const request = indexedDB.open(databaseName, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(table);
  const database = await settled(request);
  const content = database.transaction(table).objectStore(table);
  const [keys, values] = await Promise.all([settled(content.getAllKeys()), settled(content.getAll())]);
  return {
    store: { write: (changes) => write(database, changes) },
    entries: keys.map((key, index): Entry => [String(key), values[index]]),
  };
}

/** Held for as long as the page lives. */
function takeLock(): Promise<boolean> {
  return new Promise((resolve, reject) => {
    navigator.locks
      .request(databaseName, { ifAvailable: true }, (lock) => {
        resolve(lock !== null);
        return lock ? new Promise(() => {}) : undefined;
      })
      .catch(reject);
  });
}

/** Commits at once: a page that is closed in the next moment has still saved its changes. */
function write(database: IDBDatabase, changes: Change[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(table, 'readwrite', { durability: 'strict' });
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error ?? new Error('The transaction was aborted.'));
    const content = transaction.objectStore(table);
    for (const { key, value } of changes) {
      if (value === undefined) content.delete(key);
      else content.put(value, key);
    }
    transaction.commit();
  });
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

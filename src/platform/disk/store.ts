/**
 * The browser's database under the disk: one table of names and values.
 */
export type Value = Uint8Array | string | CryptoKey;

export interface Change {
  name: string;
  /** None: the entry goes. */
  value?: Value;
}

export type Entry = [name: string, value: Value];

export interface Store {
  write(changes: Change[]): Promise<void>;
}

const databaseName = 'kelvo';
const table = 'entries';
const longestWaitMs = 1000;

/** With all that it holds; nothing while another page has the storage. */
export async function openStore(): Promise<{ store: Store; entries: Entry[] } | undefined> {
  if (!navigator.locks) throw new Error('This browser stores nothing without a secure connection.');
  if (!(await takeLock())) return undefined;
  // Asks the browser not to clear it when space runs short.
  navigator.storage.persist().catch(() => {});

  const request = indexedDB.open(databaseName, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(table);
  const database = await settled(request);
  const content = database.transaction(table).objectStore(table);
  const [names, values] = await Promise.all([settled(content.getAllKeys()), settled(content.getAll())]);
  return {
    store: { write: (changes) => write(database, changes) },
    entries: names.map((name, index) => [String(name), values[index]]),
  };
}

/**
 * Held for as long as the page lives. A page that the browser only keeps for its Back button gives it up when another
 * one waits for it, so a moment's wait tells it from one that is open.
 */
function takeLock(): Promise<boolean> {
  const signal = AbortSignal.timeout(longestWaitMs);
  return new Promise((resolve, reject) => {
    const hold = () => {
      resolve(true);
      return new Promise(() => {});
    };
    navigator.locks
      .request(databaseName, { signal }, hold)
      .catch((failure) => (signal.aborted ? resolve(false) : reject(failure)));
  });
}

function write(database: IDBDatabase, changes: Change[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(table, 'readwrite', { durability: 'strict' });
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error ?? new Error('The transaction was aborted.'));
    const content = transaction.objectStore(table);
    try {
      for (const { name, value } of changes) {
        if (value === undefined) content.delete(name);
        else content.put(value, name);
      }
      // At once: a page that is closed in the next moment has still saved its changes.
      transaction.commit();
    } catch (failure) {
      // Left alone, the transaction would save what came before the failure.
      transaction.abort();
      reject(failure);
    }
  });
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/**
 * The browser's database under the disk: one table of names and values.
 */
export type Value = Uint8Array | Uint8Array[] | string | CryptoKey;

export interface Change {
  name: string;
  /** None: the entry goes. */
  value?: Value;
}

export type Entry = [name: string, value: Value];

export interface Store {
  write(changes: Change[]): Promise<void>;
}

/** Also of the lock that an open app holds. */
export const databaseName = 'kelvo';
const table = 'entries';
/** How often in a row another page has to be found with the lock before this one gives up, and the time between. */
const [looks, betweenLooksMs] = [5, 200];

/** With all that it holds; nothing while another page has the storage. */
export async function openStore(): Promise<{ store: Store; entries: Entry[] } | undefined> {
  if (!navigator.locks) throw new Error('This browser stores nothing without a secure connection.');
  // Takes as long as the lock, and changes nothing that another page has. Should it fail, that is told further below.
  const opening = openDatabase();
  opening.catch(() => {});
  if (!(await takeLock().catch(explain))) return undefined;

  const database = await opening;
  const content = database.transaction(table).objectStore(table);
  const [names, values] = await Promise.all([settled(content.getAllKeys()), settled(content.getAll())]);
  return {
    store: { write: (changes) => write(database, changes) },
    entries: names.map((name, index) => [String(name), values[index]]),
  };
}

async function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(databaseName, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(table);
  return settled(request);
}

/** The lock is the first thing that a browser refuses a site that may store nothing. */
function explain(cause: unknown): never {
  if (!(cause instanceof DOMException && cause.name === 'SecurityError')) throw cause;
  const message =
    'Your browser blocks site data for this page. Allow it in the settings of the browser, then try again.';
  throw new Error(message, { cause });
}

/** Held for as long as the page lives. */
function takeLock(): Promise<boolean> {
  const waiting = new AbortController();
  return new Promise((resolve, reject) => {
    const hold = () => {
      resolve(true);
      return new Promise(() => {});
    };
    const giveUp = () => {
      resolve(false);
      waiting.abort();
    };
    navigator.locks.request(databaseName, { signal: waiting.signal }, hold).catch(reject);
    heldElsewhere().then(giveUp, reject);
  });
}

/**
 * Settles when another page keeps the lock. One that the browser only has for its Back button gives it up soon after
 * somebody waits for it. Time alone tells nothing: this page may have been too busy to hear that the lock is its own.
 */
async function heldElsewhere(): Promise<void> {
  for (let look = 0; look < looks; look++) {
    await new Promise((resolve) => setTimeout(resolve, betweenLooksMs));
    const { pending = [] } = await navigator.locks.query();
    // Nobody waits any longer: the lock is this page's.
    if (!pending.some(({ name }) => name === databaseName)) return new Promise(() => {});
  }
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

/**
 * The browser's database behind `disk`: one table of names and values.
 */
export type DiskValue = Uint8Array | Uint8Array[] | string | CryptoKey;

export interface Change {
  name: string;
  /** `undefined` deletes the entry. */
  value?: DiskValue;
}

export type Entry = [name: string, value: DiskValue];

export interface Store {
  write(changes: Change[]): Promise<void>;
  /** Resolves to `true` if the browser has closed the database, as it does when it deletes the data of a site. */
  isClosed(): Promise<boolean>;
}

interface Opened {
  store: Store;
  entries: Entry[];
}

/** Without this advice, people might make room by deleting browsing data, and lose their keys. */
export const adviceWhenFull =
  'If it is full, delete other files first, but no browsing data: your accounts are part of it.';
export const doesNotOpen = `The storage of this device does not open. ${adviceWhenFull}`;

/** Also the name of the lock that an open app holds. */
export const databaseName = 'kelvo';
const table = 'entries';
/**
 * This page gives up after it has found another page with the lock this many times in a row, with this pause in
 * between.
 */
const [looks, betweenLooksMs] = [5, 200];

/**
 * Returns the database with all its entries, or `undefined` while another page uses it. `onClose` is called when the
 * browser closes the database.
 */
export async function openStore(onClose: () => void): Promise<Opened | undefined> {
  if (!navigator.locks) throw new Error('This browser stores nothing without a secure connection.');
  // Opening takes as long as getting the lock, so both run at once. It changes nothing that another page has. If it
  // fails, the error is handled below.
  const opening = openDatabase();
  opening.catch(() => {});
  const hasLock = await takeLock().catch(explain);
  if (hasLock) return opening.then((database) => read(database, onClose)).catch(explain);
  // While it is open, the other page can't recover from a deletion of the database.
  opening.then((database) => database.close()).catch(() => {});
  return undefined;
}

/** Opens the database again after the browser has closed it. */
export async function reopenStore(onClose: () => void): Promise<Opened> {
  const database = await openDatabase();
  keepLock();
  return read(database, onClose);
}

/**
 * With the data of a site, Chromium forgets its locks, and a second page could begin a wallet of its own. The two would
 * overwrite each other's keys. Only a new frame can take the lock again. Where this page still has it, nothing happens.
 * The frame isn't in the body, because a notice that ends the app would remove it.
 */
function keepLock(): void {
  const frame = document.createElement('iframe');
  frame.hidden = true;
  document.documentElement.append(frame);
  void frame.contentWindow?.navigator.locks.request(databaseName, { ifAvailable: true }, () => new Promise(() => {}));
}

async function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(databaseName, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(table);
  return settled(request);
}

async function read(database: IDBDatabase, onClose: () => void): Promise<Opened> {
  let giveUp = (_reason: Error) => {};
  database.onclose = () => {
    // A transaction that was almost complete would hear nothing any more.
    giveUp(new Error('The browser has closed the database.'));
    onClose();
  };
  // Another page of this address deletes the database. It would have to wait until this page is closed, and the data
  // would be gone at the next start, when nobody can save them any more.
  database.onversionchange = ({ newVersion }) => {
    if (newVersion !== null) return;
    database.close();
    onClose();
  };
  const content = database.transaction(table).objectStore(table);
  const [names, values] = await Promise.all([settled(content.getAllKeys()), settled(content.getAll())]);
  const store = {
    write: (changes: Change[]) =>
      new Promise<void>((resolve, reject) => {
        giveUp = reject;
        write(database, changes).then(resolve, reject);
      }),
    isClosed: () => isClosed(database),
  };
  return { store, entries: names.map((name, index) => [String(name), values[index]]) };
}

/** A write may fail a moment before the database is closed. The browser closes it before it answers anything else. */
async function isClosed(database: IDBDatabase): Promise<boolean> {
  await openDatabase().then(
    (other) => other.close(),
    () => {},
  );
  try {
    database.transaction(table);
    return false;
  } catch {
    return true;
  }
}

/**
 * Replaces the browser's own errors, because people wouldn't understand them. A site that may not store anything is
 * refused the lock first, so that error has the reason.
 */
function explain(cause: unknown): never {
  if (!(cause instanceof DOMException)) throw cause;
  const message =
    cause.name === 'SecurityError'
      ? 'Your browser blocks site data for this page. Allow it in the settings of the browser, then try again.'
      : doesNotOpen;
  throw new Error(message, { cause });
}

/** The page holds the lock until it is closed. */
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
 * Resolves when another page keeps the lock. A page that the browser only keeps for its Back button gives the lock up
 * soon after somebody waits for it. Measuring time isn't enough: this page may have been too busy to notice that it has
 * got the lock.
 */
async function heldElsewhere(): Promise<void> {
  for (let look = 0; look < looks; look++) {
    await new Promise((resolve) => setTimeout(resolve, betweenLooksMs));
    const { pending = [] } = await navigator.locks.query();
    // Nobody waits for the lock any more, so this page has it.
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
      // Commits at once, so that the changes are saved even if the page is closed in the next moment.
      transaction.commit();
    } catch (failure) {
      // Without this, the transaction would save everything before the failure.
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

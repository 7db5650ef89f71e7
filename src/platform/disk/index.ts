/**
 * The phone's storage. It is kept in memory, so that it can be read and written without waiting. All changes of one
 * task are saved to the browser's database as a single transaction: either all of them or none.
 *
 * Outside a browser, as in unit tests, there is only the memory.
 */
import { asking } from '#/platform/browser-questions';
import { showNotice } from '#/platform/frame/notice';
import { oneAtATime } from '#/platform/one-at-a-time';
import { rescue } from './rescue';
import { adviceWhenFull, type Change, type DiskValue, doesNotOpen, openStore, type Store } from './store';

/**
 * `rows` has the records of the object database, `vaults` the entries of the vault, `keys` the keys and ids of this
 * installation, and `preferences` short texts.
 */
export type Area = 'rows' | 'vaults' | 'keys' | 'preferences';

/** The start-up recognises by this text that another tab uses the storage. */
const heldElsewhere = 'Encrypted interprocess sharing is currently unsupported';

const areas: Record<Area, Map<string, DiskValue>> = {
  rows: new Map(),
  vaults: new Map(),
  keys: new Map(),
  preferences: new Map(),
};

/** Tells why the storage can't be used. `undefined` when it can. */
let refusal = 'indexedDB' in globalThis ? 'The storage is not open yet.' : undefined;
let store: Store | undefined;
let isSealed = false;
/** Changes that aren't saved yet. */
let changes = new Map<string, Change>();
/** Settles when all changes until now are saved. Each transaction waits for the one before. */
let written: Promise<void> = Promise.resolve();
const stop = new AbortController();
/** See `disk.tellAfter`. */
let untilFree = async (): Promise<string> => '';

function areaOf(area: Area): Map<string, DiskValue> {
  if (refusal) throw new Error(refusal);
  return areas[area];
}

function change(area: Area, key: string, value?: DiskValue): void {
  const values = areaOf(area);
  if (isSealed) return;
  stop.signal.throwIfAborted();
  if (value === undefined) values.delete(key);
  else values.set(key, value);
  if (!store) return;
  // The transaction begins after the current task, with all of its changes. If one fails, later ones must not follow,
  // because they may build on it.
  if (changes.size === 0) follow(written.then(save));
  const name = `${area}/${key}`;
  changes.set(name, { name, value });
}

function save(): Promise<void> {
  const leaving = [...changes.values()];
  changes = new Map();
  return write(leaving);
}

function follow(work: Promise<unknown>): void {
  written = work.then(() => {}, fail);
  // The failure reaches callers through `settled()` and through every later write.
  written.catch(() => {});
}

/** Writes the same again if the browser has closed the database meanwhile. It may do so several times in a row. */
async function write(leaving: Change[]): Promise<void> {
  const to = store;
  try {
    await to?.write(leaving);
  } catch (cause) {
    if (to === store && !(await reconnect())) throw cause;
    await write(leaving);
  }
}

const onClose = () => follow(Promise.all([written, reconnect()]));

/**
 * Call it when the browser may have deleted the database. This page then has the last copy of the keys, even if the app
 * has stopped. Resolves to `false` if the database is still open.
 */
const reconnect = oneAtATime(async (): Promise<boolean> => {
  if (!(await store?.isClosed())) return false;
  const opened = await rescue(onClose, everything);
  if (opened) {
    store = opened;
    return true;
  }
  // People want to begin with a new wallet. Until the page is gone, nothing may be saved.
  disk.seal();
  location.reload();
  return new Promise(() => {});
});

const everything = (): Change[] =>
  Object.entries(areas).flatMap(([area, values]) =>
    [...values].map(([key, value]) => ({ name: `${area}/${key}`, value })),
  );

/** Stops the app, which would otherwise go on showing data that is gone at the next start. */
function fail(cause: unknown): never {
  const message = 'Kelvo could not save your last changes: the storage of this device is full or gone.';
  if (!stop.signal.aborted) {
    stop.abort(new Error(message, { cause }));
    void untilFree().then((more) => showNotice(`${message} ${adviceWhenFull} ${more}`, 'Start again', startAgain));
  }
  throw stop.signal.reason;
}

function startAgain(): Promise<void> {
  return reconnect().then(
    () => location.reload(),
    () => showNotice(doesNotOpen, 'Try again', startAgain),
  );
}

export const disk = {
  /** Reads everything into memory. Await it before anything else uses the storage. */
  async open(): Promise<void> {
    const opened = await openStore(onClose);
    refusal = opened ? undefined : heldElsewhere;
    if (!opened) return;
    store = opened.store;
    for (const [name, value] of opened.entries) {
      const slash = name.indexOf('/');
      areas[name.slice(0, slash) as Area]?.set(name.slice(slash + 1), value);
    }
    // A browser may keep a page for its Back button. Meanwhile another page may have taken over the storage, and this
    // one would overwrite its changes. The browser may also have deleted the data, without an event.
    window.addEventListener('pageshow', async ({ persisted }) => {
      if (!persisted) return;
      disk.seal();
      await startAgain();
    });
  },

  /** Values aren't copied, so callers must never change the bytes of a value that they have read or written. */
  get: (area: Area, key: string): DiskValue | undefined => areaOf(area).get(key),
  keys: (area: Area): string[] => [...areaOf(area).keys()],
  put: (area: Area, key: string, value: DiskValue): void => change(area, key, value),
  remove: (area: Area, key: string): void => change(area, key),

  clear(area: Area): void {
    for (const key of disk.keys(area)) change(area, key);
  },

  /** Aborted when the app has to stop, because it can't save anything any more. */
  stopped: stop.signal,

  /**
   * The notice that the app has stopped covers what people are reading. It therefore waits until `until` resolves, and
   * ends with the text from there.
   */
  tellAfter(until: () => Promise<string>): void {
    untilFree = until;
  },

  /** Resolves when all changes so far are saved, and rejects when they can't be. */
  settled: (): Promise<void> => written,

  /**
   * Asks the browser to keep the storage even when space runs short. Some browsers ask the user first, and some can't
   * do it.
   */
  async protect(): Promise<void> {
    const { storage } = store ? (navigator as Partial<Navigator>) : {};
    if (storage && !(await storage.persisted())) await asking(storage.persist());
  },

  /** Ignores all later changes. After everything was erased, code that still runs must not write it back. */
  seal(): void {
    isSealed = true;
  },
};

/** For tests: starts with an empty storage in memory, like a new installation. */
export function openMemoryDisk(): void {
  for (const values of Object.values(areas)) values.clear();
  isSealed = false;
}

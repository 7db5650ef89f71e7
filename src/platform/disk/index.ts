/**
 * The phone's storage. All of it is in memory, so that it can be read and written at once; what one task changes leaves
 * for the browser's database as one transaction, whole or not at all.
 *
 * Outside a browser, as in tests, the memory is all there is.
 */
import { showNotice } from '#/platform/frame/notice';
import { asking } from '#/platform/questions';
import { type Change, openStore, type Store, type Value } from './store';

/** Rows of the object database; entries of the vault; keys and ids of this installation; small texts. */
export type Area = 'rows' | 'vaults' | 'keys' | 'preferences';

/** How the start-up knows that another tab has the storage. */
const heldElsewhere = 'Encrypted interprocess sharing is currently unsupported';

const areas: Record<Area, Map<string, Value>> = {
  rows: new Map(),
  vaults: new Map(),
  keys: new Map(),
  preferences: new Map(),
};

/** Why nothing can be read or written. */
let refusal = 'indexedDB' in globalThis ? 'The storage is not open yet.' : undefined;
let store: Store | undefined;
let isSealed = false;
/** What has yet to leave. */
let changes = new Map<string, Change>();
let isWriting = false;
let written: Promise<void> = Promise.resolve();
let failure: Error | undefined;

function areaOf(area: Area): Map<string, Value> {
  if (refusal) throw new Error(refusal);
  return areas[area];
}

function change(area: Area, key: string, value?: Value): void {
  const values = areaOf(area);
  if (isSealed) return;
  if (failure) throw failure;
  if (value === undefined) values.delete(key);
  else values.set(key, value);
  if (!store) return;
  // Everything that the running code still changes goes along.
  if (changes.size === 0) queueMicrotask(save);
  const name = `${area}/${key}`;
  changes.set(name, { name, value });
}

/** One transaction at a time: when it fails, nothing may follow that builds on it. */
function save(): void {
  if (!store || isWriting || changes.size === 0) return;
  isWriting = true;
  const leaving = [...changes.values()];
  changes = new Map();
  written = store.write(leaving).then(() => {
    isWriting = false;
    save();
  }, fail);
  // Whoever asks with `settled` learns of it, and so does everyone who writes later.
  written.catch(() => {});
}

/** The app would go on showing what the next start doesn't find. */
function fail(cause: unknown): never {
  const message = 'Kelvo could not save your last changes: the storage of this device is full or gone.';
  failure ??= new Error(message, { cause });
  // The next start writes, too. Whoever cleans up would begin with the browser, and lose the keys.
  const advice = 'If it is full, delete other files first, but no browsing data: your accounts are part of it.';
  showNotice(`${message} ${advice}`, 'Start again', () => location.reload());
  throw failure;
}

export const disk = {
  /** Reads everything into memory. To be awaited before anything else uses the storage. */
  async open(): Promise<void> {
    const opened = await openStore();
    refusal = opened ? undefined : heldElsewhere;
    if (!opened) return;
    store = opened.store;
    for (const [name, value] of opened.entries) {
      const slash = name.indexOf('/');
      areas[name.slice(0, slash) as Area]?.set(name.slice(slash + 1), value);
    }
    // A page that a browser keeps for its Back button may lose the storage to another one, and would write over its changes.
    window.addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      disk.seal();
      location.reload();
    });
  },

  /** Values are not copied: nobody changes the bytes of one that was read or written. */
  get: (area: Area, key: string): Value | undefined => areaOf(area).get(key),
  keys: (area: Area): string[] => [...areaOf(area).keys()],
  put: (area: Area, key: string, value: Value): void => change(area, key, value),
  remove: (area: Area, key: string): void => change(area, key),

  clear(area: Area): void {
    for (const key of disk.keys(area)) change(area, key);
  },

  /** Settles when everything so far is on the disk, and fails when it can't get there. */
  async settled(): Promise<void> {
    // The running task's changes leave in a microtask that was queued before this one.
    await Promise.resolve();
    // What waits behind a transaction is in the next one, which has left when that one has ended.
    if (changes.size > 0) await written;
    await written;
  },

  /** Has the browser keep it also when space runs short. Some browsers ask the user first, and some can't do it. */
  async protect(): Promise<void> {
    const { storage } = store ? (navigator as Partial<Navigator>) : {};
    if (storage && !(await storage.persisted())) await asking(storage.persist());
  },

  /** Drops all later changes: after everything was erased, what still runs must not write it back. */
  seal(): void {
    isSealed = true;
  },
};

/** For tests: an empty disk in memory, as a new installation has it. */
export function openMemoryDisk(): void {
  for (const values of Object.values(areas)) values.clear();
  isSealed = false;
}

/**
 * The phone's storage. All of it is in memory, so that it can be read and written at once; what one task changes leaves
 * for the browser's database as one transaction, whole or not at all.
 *
 * Where there is no such database, as in tests, the memory is all there is.
 */
import { type Change, type Entry, openStore, type Store } from './store';

/** Rows of the object database; entries of the vault; keys and ids of this installation; small texts. */
export type Area = 'rows' | 'vaults' | 'keys' | 'preferences';
export type Value = Uint8Array | string | CryptoKey;

/** How the start-up knows that another tab has the storage. */
const heldElsewhere = 'Encrypted interprocess sharing is currently unsupported';

const areas: Record<Area, Map<string, Value>> = {
  rows: new Map(),
  vaults: new Map(),
  keys: new Map(),
  preferences: new Map(),
};

let store: Store | undefined;
let isHeldElsewhere = false;
let isSealed = false;
let changes = new Map<string, Change>();
let written: Promise<void> = Promise.resolve();
let failure: Error | undefined;

function areaOf(area: Area): Map<string, Value> {
  if (isHeldElsewhere) throw new Error(heldElsewhere);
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
  if (changes.size === 0) queueMicrotask(writeChanges);
  changes.set(`${area}/${key}`, { key: `${area}/${key}`, value });
}

function writeChanges(): void {
  const batch = [...changes.values()];
  changes = new Map();
  if (!store || failure) return;
  const result = store.write(batch).catch((cause: unknown) => {
    failure = new Error('Kelvo could not save your changes: the storage of this device is full or gone.', { cause });
    throw failure;
  });
  written = Promise.all([written, result]).then(() => {});
  // Whoever asks with `settled` learns of it, and so does everyone who writes later.
  written.catch(() => {});
}

export const disk = {
  /** Reads everything into memory. To be awaited before anything else runs. */
  async open(): Promise<void> {
    const opened = await openStore();
    if (opened === 'held elsewhere') {
      isHeldElsewhere = true;
      return;
    }
    store = opened?.store;
    for (const [name, value] of opened?.entries ?? []) {
      const slash = name.indexOf('/');
      areas[name.slice(0, slash) as Area]?.set(name.slice(slash + 1), value);
    }
  },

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
    await written;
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

export type { Entry };

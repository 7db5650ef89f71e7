/**
 * Does the same work with the app's storage and with the bare functions of the browser. All times are in milliseconds.
 */
import { disk } from '#/platform/disk';
import { Storage } from '#/storage/database/storage';
import { AccountRepository, NetworkRepository, TrustLineRepository } from '#/storage/repositories';

/**
 * The order matters, as callers read the times by position and divide the first by the second.
 */
type Times = [storage: number, yardstick: number];

const [accounts, lines] = [20, 500];
const rounds = 30;

async function openStorage(): Promise<void> {
  await disk.open();
  await new Storage().initialize();
}

function openBare(): Promise<IDBDatabase> {
  const request = indexedDB.open('bare', 1);
  // Runs only if the database doesn't exist yet. The first call, in `fill`, creates the store;
  // later page loads find it with its entries.
  request.onupgradeneeded = () => request.result.createObjectStore('entries');
  return settled(request);
}

async function readBare(): Promise<void> {
  const entries = (await openBare()).transaction('entries').objectStore('entries');
  // Both requests are made before either is awaited, so they share one transaction, which would
  // otherwise end by itself once it has nothing left to do.
  await Promise.all([settled(entries.getAllKeys()), settled(entries.getAll())]);
}

/**
 * Resolves when the whole transaction is complete, not when a single `put` succeeds. Strict
 * durability asks the browser to report this only once the data is on the disk. A `put` that fails
 * later aborts the transaction, and so rejects the promise. The explicit `commit` ends the
 * transaction without waiting for further requests.
 */
function writeBare(database: IDBDatabase, entries: [name: string, value: unknown][]): Promise<void> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction('entries', 'readwrite', { durability: 'strict' });
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
    for (const [name, value] of entries) transaction.objectStore('entries').put(value, name);
    transaction.commit();
  });
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/**
 * Returns the time of all calls together, not of one. The calls run one after another, and each is
 * awaited, even if `run` is synchronous; both sides of a comparison bear that same cost.
 */
async function timeOf(run: () => unknown, calls = 1): Promise<number> {
  const start = performance.now();
  for (let call = 0; call < calls; call++) await run();
  return performance.now() - start;
}

/** Runs both sides in turn, and returns the fastest round of each. */
async function best(run: () => unknown, yardstick: () => unknown, calls: number): Promise<Times> {
  const times: Times = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < rounds; round++) {
    // The sides alternate within a round, so a slow phase of the machine hits both rather than
    // just one. For `write`, 30 rounds of 10 calls make 300 writes per side.
    times[0] = Math.min(times[0], await timeOf(run, calls));
    times[1] = Math.min(times[1], await timeOf(yardstick, calls));
  }
  return times;
}

const bench = {
  /** Stores the accounts with the app's storage, and then the same bytes in a bare database. */
  async fill(): Promise<void> {
    await openStorage();
    const [network] = NetworkRepository.findAll();
    for (let number = 0; number < accounts; number++) {
      const address = `rAccount${number}`.padEnd(34, 'x');
      // 500 lines over 20 accounts make 25 for each. The issuers are numbered from 0 to 24 in
      // every account, so each issuer has 20 lines, one per account. That is how many `query` has
      // to find among the 500.
      const held = Array.from({ length: lines / accounts }, (_, index) => {
        const issuer = `rIssuer${index}`.padEnd(34, 'x');
        const currency = { id: `${issuer}.USD`, issuer, currencyCode: 'USD' };
        return { id: `${address}.${currency.id}}`, currency, balance: `${index}.5`, limit: '1000000' };
      });
      await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None' });
      await AccountRepository.updateDetails(address, { id: `${address}.0`, network, balance: 25, lines: held });
    }
    const rows = disk.keys('rows').map((name): [string, unknown] => [name, disk.get('rows', name)]);
    await writeBare(await openBare(), rows);
  },

  /**
   * Works once per page load. The side that goes first also has to start the browser's database, so callers change the
   * order.
   */
  async open(isStorageFirst: boolean): Promise<Times> {
    // The storage's time comes first in the result, whichever side ran first. An array evaluates
    // its elements from left to right, so only the other order needs a variable.
    if (isStorageFirst) return [await timeOf(openStorage), await timeOf(readBare)];
    const yardstick = await timeOf(readBare);
    return [await timeOf(openStorage), yardstick];
  },

  async write(): Promise<Times> {
    const [line] = TrustLineRepository.findAll();
    // The bare database is opened here, outside the timed calls, so that the yardstick covers
    // nothing but writing.
    const [database, bytes] = [await openBare(), new Uint8Array(400)];
    let order = 0;
    return best(
      () => TrustLineRepository.update({ id: line?.id, order: ++order }),
      () => writeBare(database, [['line', bytes]]),
      10,
    );
  },

  query(): Promise<Times> {
    const [line] = TrustLineRepository.findAll();
    const issuer = line?.currency?.issuer ?? '';
    // Plain copies that hold just the issuer, made before the clock starts. The yardstick is then
    // a pure array filter that doesn't touch the storage's records.
    const records = TrustLineRepository.findAll().map((line) => ({ currency: { issuer: line.currency?.issuer } }));
    return best(
      () => TrustLineRepository.findBy('currency.issuer', issuer).length,
      () => records.filter(({ currency }) => currency.issuer === issuer).length,
      300,
    );
  },
};

export type Bench = typeof bench;
// The variables of a module aren't global, so without this line the callbacks of `page.evaluate`
// couldn't reach `bench`.
Object.assign(globalThis, { bench });

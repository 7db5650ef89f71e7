/*
 * Runs the feed against a simulated node and a mocked backend, and checks what it shows, how often
 * it asks and what it reports as lacking. Each test starts with fresh storage, an empty `Ledger`
 * and a new feed. A typical test lets the ledger grow, calls `follow`, waits with `settled` and
 * then compares `hashes()` with `all()`. Tests about failures or slow answers replace
 * `ledger.reply` or a mock first. `ledger.asked` holds one marker for each request that reached
 * the ledger, so its length is the number of requests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import type { Message } from '#/platform/ledger-client';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { type AccountName, ResolverService } from '#/services/resolver-service';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { EventFeed } from './feed';
import { followWallet } from './follow-wallet';

const me = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const stranger = 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe';

/** Creates a transaction. The oldest one has the lowest number. The list never shows failed ones. */
const entry = (number: number, TransactionResult = 'tesSUCCESS') => ({
  tx: { hash: `H${number}`, ledger_index: number, TransactionType: 'TrustSet', Account: me },
  meta: { TransactionResult, AffectedNodes: [] },
});

/** A node that remembers the marker of each request. The test can replace its answers. */
class Ledger {
  /**
   * Newest first, as a node sends them. The numbers run from 0, so 40 entries are H39 down to H0.
   */
  entries = [] as ReturnType<typeof entry>[];
  /** The oldest ledger that the node knows. */
  first = 0;
  asked: unknown[] = [];
  reply?: () => Promise<object>;

  /**
   * The marker is the hash of the last transaction sent. With 40 entries and a limit of 20, the
   * first answer holds H39 to H20 and the marker H20, and the next one starts after it with H19.
   */
  readonly ask = async ({ marker, limit, ledger_index_max: last = this.entries.length }: Message): Promise<object> => {
    this.asked.push(marker);
    if (this.reply) return this.reply();
    // Refuses a request that ends before the oldest known ledger, which is how the feed meets a
    // node with a short history.
    if (Number(last) < this.first) throw new NodeRefusal('lgrIdxsInvalid');
    const known = this.entries.filter(({ tx }) => tx.ledger_index >= this.first && tx.ledger_index <= Number(last));
    // A hash that isn't found gives -1 + 1 = 0, so an unknown marker starts from the newest
    // transaction again.
    const start = marker === undefined ? 0 : known.findIndex(({ tx }) => tx.hash === marker) + 1;
    const transactions = known.slice(start, start + Number(limit));
    // There is a marker only if at least one more transaction follows this page.
    const next = known[start + Number(limit)] && transactions.at(-1)?.tx.hash;
    return { transactions, ledger_index_min: this.first, ...(next && { marker: next }) };
  };

  /**
   * Numbers continue from the present length, and each new entry goes to the front. Two calls with
   * different results thus give a newer block on top of an older one.
   */
  grow(count: number, result?: string): void {
    for (let i = 0; i < count; i++) this.entries.unshift(entry(this.entries.length, result));
  }
}

let ledger: Ledger;
let feed: EventFeed;
const hashes = () => feed.history.items.map(({ hash }) => hash);
const all = () => ledger.entries.map(({ tx }) => tx.hash);
/**
 * Waits until the feed has no more work under way. Without this, a test would compare a list that
 * is still loading.
 */
const settled = () => expect.poll(() => Reflect.get(feed, 'running').size).toBe(0);

// By default the backend has no requests, so that a test only sees the failures it causes itself.
beforeEach(async () => {
  await openTestStorage();
  ledger = new Ledger();
  feed = new EventFeed();
  vi.spyOn(NetworkService, 'ask').mockImplementation(ledger.ask as never);
  vi.spyOn(BackendService, 'getPendingPayloads').mockResolvedValue([]);
  vi.spyOn(BackendService, 'ping').mockResolvedValue();
});
// Some tests stop the clock. The real one has to return, or the polling in later tests would wait
// for time that doesn't pass.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// The two new transactions shift all positions while a further page and a refresh run at the same
// time. The first 30 must still be H41, H40, H39 and so on, without a gap or a repetition.
test('loads the history page by page, complete and in order, while new transactions arrive', async () => {
  ledger.grow(40);
  feed.follow(me, 'MAINNET');
  await settled();
  expect(hashes()).toEqual(all().slice(0, 15));
  ledger.grow(2);
  feed.reachEnd();
  feed.refresh();
  await settled();
  expect(hashes().slice(0, 30)).toEqual(all().slice(0, 30));
  feed.reachEnd();
  await settled();
  feed.reachEnd();
  await settled();
  expect(hashes()).toEqual(all());
});

// The first 15 of the new transactions are H35 to H21. Placed above the old list, which begins
// with H19, they would hide that H20 is missing, so the old part is dropped.
test('starts the list again if there are more new transactions than fit on one page', async () => {
  ledger.grow(20);
  feed.follow(me, 'MAINNET');
  await settled();
  ledger.grow(16);
  feed.refresh();
  await settled();
  expect(hashes()).toEqual(all().slice(0, 15));
});

// The newest 150 have failed and aren't shown. Two requests have to be enough to get past them to
// the five others.
test('loads a longer page if the first one shows little', async () => {
  ledger.grow(5);
  ledger.grow(150, 'tecPATH_DRY');
  feed.follow(me, 'MAINNET');
  await settled();
  expect(hashes()).toHaveLength(5);
  expect(ledger.asked).toHaveLength(2);
});

const failure = { meta: { TransactionResult: 'tecPATH_DRY', AffectedNodes: [] } };
const gift = { TransactionType: 'Payment', Account: stranger, Destination: me, Amount: '1' };

// The last column says whether a search goes on wanting more. In the other rows, loading continues
// because the list has too little to show.
test.each([
  ['most transactions have failed', failure, false],
  ['most transactions come from a blocked sender', { tx: gift }, false],
  ['a search finds nothing', failure, true],
])('loads only a few pages by itself, and more when people ask for them: %s', async (_, hidden, isSearch) => {
  vi.spyOn(ResolverService, 'getAccountName').mockResolvedValue({ address: stranger, blocked: true });
  feed.needsMore = () => isSearch;
  // The newest 2000 are made invisible below, which leaves only the ten oldest to be shown.
  ledger.grow(2010);
  for (const entry of ledger.entries.slice(0, 2000)) {
    const { hash, ledger_index } = entry.tx;
    // Each entry needs its own copy. With a shared `tx`, the next line would give all of them the
    // hash of the last one.
    Object.assign(entry, structuredClone(hidden));
    // The gift replaces the whole `tx`, so the hash and the ledger number are put back. The node
    // needs them for its markers.
    Object.assign(entry.tx, { hash, ledger_index });
  }
  feed.follow(me, 'MAINNET');
  await settled();
  // After six requests the feed pauses, and it must not look as if it were still loading.
  expect([ledger.asked.length, feed.isPaused, feed.isLoading]).toEqual([6, true, false]);
  // A list that is too short for scrolling reports its end after each change.
  feed.reachEnd();
  await settled();
  expect(ledger.asked).toHaveLength(6);
  // Each call allows a further series of requests. The second one reaches the end, so nothing is
  // left to pause for.
  feed.goOn();
  await settled();
  feed.goOn();
  await settled();
  expect([hashes(), feed.isPaused]).toEqual([all().slice(-10), false]);
});

// The first request is held back until the list is hidden. Its answer shows nothing but failures,
// which would normally lead to another request, but neither this nor the refresh may ask while
// nobody looks.
test('loads nothing while people do not look at the list', async () => {
  ledger.grow(20);
  ledger.grow(400, 'tecPATH_DRY');
  let answer: () => void = () => undefined;
  const answers = new Promise<void>((resolve) => (answer = resolve));
  vi.mocked(NetworkService.ask).mockImplementation((async (request: Message) => {
    await answers;
    return ledger.ask(request);
  }) as never);
  feed.follow(me, 'MAINNET');
  feed.disappear();
  answer();
  await settled();
  await feed.refresh();
  expect(ledger.asked).toHaveLength(1);
  feed.appear();
  await settled();
  // The 400 failed transactions come first in `all()`, so the visible ones start at position 400.
  expect(hashes().slice(0, 15)).toEqual(all().slice(400, 415));
});

// An account that the ledger doesn't know is a valid answer and causes no complaint, whereas a
// rejected request causes one. In both cases `needsMore` asks for more, but must not lead to a
// second attempt.
test.each([
  ['an account that is not on the ledger', async () => ({ error: 'actNotFound' }), 0],
  ['an account while the node is busy', () => Promise.reject(new Error('busy')), 1],
])('asks only once for %s', async (_, reply, failures) => {
  ledger.reply = reply;
  feed.needsMore = () => true;
  const failed = vi.fn();
  feed.on('failure', failed);
  feed.follow(me, 'MAINNET');
  await settled();
  expect(ledger.asked).toHaveLength(1);
  expect(failed).toHaveBeenCalledTimes(failures);
  expect(feed.isLoading).toBe(false);
});

test('loads further pages as long as there is a marker, even if pages are short or empty', async () => {
  const pages = [
    { transactions: [entry(3)], marker: 'a' },
    { transactions: [], marker: 'b' },
    { transactions: [entry(1)] },
  ];
  ledger.reply = async () => pages.shift() ?? {};
  feed.follow(me, 'MAINNET');
  await settled();
  // The second request has no marker although the first answer offered 'a', and the third
  // continues with 'b'. An empty page with a marker is therefore not the end.
  expect([hashes(), ledger.asked]).toEqual([
    ['H3', 'H1'],
    [undefined, undefined, 'b'],
  ]);

  // A new node doesn't know the history yet.
  ledger.reply = async () => ({ transactions: [] });
  // An empty answer to a refresh must not wipe out what is already shown.
  await feed.refresh();
  expect(hashes()).toEqual(['H3', 'H1']);
});

/**
 * Switches to another node. It only accepts its own markers, and its pages begin with the oldest transaction. It may
 * only know later ledgers than others.
 */
function moveTo(node: string, first = 0): void {
  ledger.first = first;
  vi.mocked(NetworkService.ask).mockImplementation((async (request: Message) => {
    // A marker such as "node-3 H57" splits into the node and the hash. Without a marker, the
    // node's own name takes its place and `marker` stays `undefined`, so a first page is accepted.
    const [by, marker] = String(request.marker ?? node).split(' ');
    if (by !== node) throw new NodeRefusal('invalidParams');
    // This node sends at most 20 transactions, whatever the feed asks for.
    const reply = Object(await ledger.ask({ ...request, marker, limit: Math.min(Number(request.limit), 20) }));
    return {
      ...reply,
      transactions: reply.transactions.toReversed(),
      ...(reply.marker && { marker: `${node} ${reply.marker}` }),
    };
  }) as never);
}

// The node changes after each page, so the last marker is useless and the feed has to find its
// place in another way. Ledgers shared by several transactions make this harder, because a page
// can end within one.
test.each([
  ['each ledger has one transaction', 1],
  ['a page ends in the middle of a ledger', 4],
  ['a ledger has more transactions than a page', 50],
])('reads the history to its end while the app moves from node to node: %s', async (_, size) => {
  ledger.grow(120);
  // With a size of 4, H0 to H3 share ledger 0. With 50, one ledger holds more than the 20
  // transactions of a page.
  for (const { tx } of ledger.entries) tx.ledger_index = Math.floor(tx.ledger_index / size);
  feed.follow(me, 'MAINNET');
  for (let page = 0; page < 12; page++) {
    await settled();
    moveTo(`node-${page}`);
    feed.reachEnd();
  }
  await settled();
  // The sets compare the content without its order, and the length of 120 rules out duplicates.
  expect([new Set(hashes()), hashes().length, feed.lack, feed.hasMore]).toEqual([
    new Set(all()),
    120,
    undefined,
    false,
  ]);
});

test.each([
  ['shows', 'tesSUCCESS'],
  ['hides', 'tecPATH_DRY'],
])(
  'goes on when a node knows older transactions than the one before, if the list %s the newer ones',
  async (_, result) => {
    // H0 to H29 are visible in both cases, and H30 to H59 only in the first.
    ledger.grow(30);
    ledger.grow(30, result);
    const shown = () =>
      ledger.entries.filter(({ meta }) => meta.TransactionResult === 'tesSUCCESS').map(({ tx }) => tx.hash);
    // A refresh comes first, because it gives the feed the chance to notice that the node has
    // changed. Five page ends are then enough for the 60 transactions.
    const readToTheEnd = async () => {
      await feed.refresh();
      for (let page = 0; page < 5; page++) {
        feed.reachEnd();
        await settled();
      }
      return [hashes(), feed.lack, feed.hasMore];
    };
    moveTo('young', 20);
    feed.follow(me, 'MAINNET');
    await settled();
    // It forgets the ledgers with which the next page begins.
    ledger.first = 50;
    // The node now refuses requests that end before ledger 50. The feed must take this as the end
    // of the history: it keeps its list, and reports neither a lack nor further pages.
    const known = hashes();
    expect(await readToTheEnd()).toEqual([known, undefined, false]);
    moveTo('old');
    expect(await readToTheEnd()).toEqual([shown(), undefined, false]);
  },
);

// In the end there are 5 + 80 × 14 = 1125 transactions, and the list keeps the newest 1000. Each
// refresh brings 14, which fit on one page, so the list grows instead of starting again.
test('removes the oldest transactions when the list is full', async () => {
  ledger.grow(5);
  feed.follow(me, 'MAINNET');
  await settled();
  for (let day = 0; day < 80; day++) {
    ledger.grow(14);
    await feed.refresh();
  }
  expect(hashes()).toEqual(all().slice(0, 1000));
  // A full list must not load older transactions that it would have to remove again.
  feed.reachEnd();
  await settled();
  expect(hashes()).toHaveLength(1000);
});

// `tell` holds back the backend's answer, so the test decides when the sender turns out to be
// blocked.
test('shows payments before the backend has answered, and removes those of blocked senders later', async () => {
  let tell: (name: AccountName) => void = () => undefined;
  vi.spyOn(ResolverService, 'getAccountName').mockImplementation(() => new Promise((resolve) => (tell = resolve)));
  const payment = { TransactionType: 'Payment', Account: stranger, Destination: me, Amount: '1' };
  const spam = { ...entry(2), tx: { ...payment, hash: 'SPAM', ledger_index: 2 } };
  ledger.reply = async () => ({ transactions: [spam, entry(1)] });
  feed.follow(me, 'MAINNET');
  await settled();
  expect(hashes()).toEqual(['SPAM', 'H1']);
  tell({ address: stranger, blocked: true });
  await expect.poll(() => hashes()).toEqual(['H1']);

  feed.restart();
  await settled();
  expect(hashes()).toEqual(['SPAM', 'H1']);
  // With this setting off, the same answer must leave the payment in the list.
  CoreRepository.saveSettings({ hideAdvisoryTransactions: false });
  feed.restart();
  await settled();
  tell({ address: stranger, blocked: true });
  // The list should stay as it is, so there is no change to poll for. One turn of the event loop
  // lets the answer take effect.
  await new Promise(setImmediate);
  expect(hashes()).toEqual(['SPAM', 'H1']);
});

test('never shows payments of blocked senders if the backend is quick, but does not wait for a slow one', async () => {
  vi.useFakeTimers();
  const look = vi.spyOn(ResolverService, 'getAccountName');
  look.mockImplementation(async (address) => {
    await new Promise((resolve) => setTimeout(resolve, 200));
    return { address, blocked: true };
  });
  const payment = { TransactionType: 'Payment', Account: stranger, Destination: me, Amount: '1' };
  const spam = { ...entry(2), tx: { ...payment, hash: 'SPAM', ledger_index: 2 } };
  const seen = new Set<unknown>();
  // Collects the hashes at each change. A payment that appears for a moment and then vanishes
  // would escape a look at the final list.
  feed.on('change', () => hashes().forEach((hash) => void seen.add(hash)));
  ledger.reply = async () => ({ transactions: [spam, entry(1)] });
  feed.follow(me, 'MAINNET');
  await vi.advanceTimersByTimeAsync(1000);
  expect([...seen]).toEqual(['H1']);

  // This lookup never ends, so the payment has to appear within half a second without an answer.
  look.mockReturnValue(new Promise(() => undefined));
  const failures = Array.from({ length: 199 }, (_, number) => entry(number + 3, 'tecPATH_DRY'));
  ledger.reply = async () => ({ transactions: [...failures, spam] });
  feed.restart();
  await vi.advanceTimersByTimeAsync(500);
  expect(hashes()).toEqual(['SPAM']);
});

test('checks a sender again with the next refresh if the backend did not answer', async () => {
  // A name without `blocked` means that the backend hasn't judged the sender yet.
  const look = vi.spyOn(ResolverService, 'getAccountName').mockResolvedValue({ address: stranger });
  const payment = { TransactionType: 'Payment', Account: stranger, Destination: me, Amount: '1' };
  ledger.reply = async () => ({
    transactions: [entry(2), { ...entry(1), tx: { ...payment, hash: 'SPAM', ledger_index: 1 } }],
  });
  feed.follow(me, 'MAINNET');
  await settled();
  expect(hashes()).toEqual(['H2', 'SPAM']);
  look.mockResolvedValue({ address: stranger, blocked: true });
  // H2 connects this page with the loaded list, so the older entries stay. Only the new judgement
  // can remove SPAM.
  ledger.reply = async () => ({ transactions: [entry(3), entry(2)] });
  await feed.refresh();
  await expect.poll(hashes).toEqual(['H3', 'H2']);
});

test('keeps the names of other accounts until they may have changed', async () => {
  await AccountRepository.add({ address: me, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' });
  await NetworkService.initialize(CoreRepository.getSettings());
  const leave = followWallet(feed);
  // The refresh drops only the name without a judgement, so that it can be asked for again.
  feed.names.set('unanswered', { address: stranger }).set('answered', { address: stranger, blocked: false });
  await feed.refresh();
  expect([...feed.names.keys()]).toEqual(['answered']);
  // A new balance says nothing about names and keeps them, but a new label clears them all.
  await AccountRepository.updateDetails(me, { id: `${me}.0`, balance: 5 });
  expect(feed.names.size).toBe(1);
  await AccountRepository.update({ address: me, label: 'Savings' });
  expect(feed.names.size).toBe(0);
  leave();
});

test('ignores an answer for the previous account', async () => {
  let answer: (reply: object) => void = () => undefined;
  ledger.reply = () => new Promise((resolve) => (answer = resolve));
  feed.follow(me, 'MAINNET');
  // Waits for the first request, because `answer` belongs to it only from then on.
  await expect.poll(() => ledger.asked).toHaveLength(1);
  ledger.reply = async () => ({ transactions: [entry(7)] });
  // The address is the same, so the network alone must be enough to make the old answer invalid.
  feed.follow(me, 'TESTNET');
  answer({ transactions: [entry(1)] });
  await settled();
  expect(hashes()).toEqual(['H7']);
});

test('updates each part of the list', async () => {
  const offers = vi.spyOn(BackendService, 'getNFTOffered').mockResolvedValue([{} as BaseLedgerObject]);
  let answer: (reply: object) => void = () => undefined;
  ledger.reply = () => new Promise((resolve) => (answer = resolve));
  feed.follow(me, 'MAINNET');
  // The requests are there before the history, and the list still counts as loading until both
  // have arrived.
  await expect.poll(() => feed.requests).toBeDefined();
  expect(feed.isLoading).toBe(true);
  answer({ transactions: [entry(1)] });
  await settled();
  expect(feed.isLoading).toBe(false);

  feed.show('REQUESTS');
  await settled();
  expect(feed.offers).toHaveLength(1);
  offers.mockResolvedValue([]);
  await feed.refresh();
  expect(feed.offers).toEqual([]);
});

// Each pair counts the requests to the node and to the backend. The second call adds one only for
// the backend, and among the planned events it adds none.
test('loads only the requests when a new one arrives, and only where they are shown', async () => {
  const asked = vi.mocked(BackendService.getPendingPayloads);
  feed.follow(me, 'MAINNET');
  await settled();
  feed.refreshRequests();
  await settled();
  expect([ledger.asked.length, asked.mock.calls.length]).toEqual([1, 2]);
  vi.spyOn(LedgerService, 'getAccountObjects').mockResolvedValue({ account_objects: [] } as never);
  feed.show('PLANNED');
  await settled();
  feed.refreshRequests();
  expect(asked).toHaveBeenCalledTimes(2);
});

// Among all events the same failure stays silent, because the transactions are still complete
// without the requests.
test('reports missing requests only in their own list', async () => {
  vi.mocked(BackendService.getPendingPayloads).mockRejectedValue(new Error('busy'));
  vi.spyOn(BackendService, 'getNFTOffered').mockResolvedValue([]);
  const failed = vi.fn();
  feed.on('failure', failed);
  feed.follow(me, 'MAINNET');
  await settled();
  expect([failed.mock.calls, feed.lack]).toEqual([[], undefined]);
  feed.show('REQUESTS');
  await settled();
  expect([failed.mock.calls, feed.lack]).toEqual([[['requests']], 'requests']);
});

test('shows the requests when the backend is back, and complains only once', async () => {
  const asked = vi.mocked(BackendService.getPendingPayloads).mockRejectedValue(new Error('away'));
  vi.spyOn(BackendService, 'getNFTOffered').mockResolvedValue([]);
  const failed = vi.fn();
  feed.on('failure', failed);
  feed.show('REQUESTS');
  await vi.waitFor(() => expect(feed.lack).toBe('requests'));
  // This attempt fails as well. The lack remains, but there is no second 'failure' event.
  await feed.catchUp();
  expect(feed.lack).toBe('requests');
  asked.mockResolvedValue([{} as Payload]);
  await feed.catchUp();
  expect([feed.requests, feed.lack, failed.mock.calls.length]).toEqual([[{}], undefined, 1]);
  asked.mockResolvedValue([{}, {}] as Payload[]);
  // Catching up also loads the requests when nothing is lacking, as new ones may have come in the
  // meantime.
  await feed.catchUp();
  expect(feed.requests).toHaveLength(2);
});

test('after an interruption, loads a missing page without a second complaint', async () => {
  ledger.grow(20);
  feed.follow(me, 'MAINNET');
  await settled();
  const failed = vi.fn();
  feed.on('failure', failed);
  // Only the further page fails, so the lack is 'page' and not 'top'.
  const page = vi.spyOn(feed.history, 'loadNext').mockRejectedValue(new Error('busy'));
  feed.reachEnd();
  await settled();
  await feed.catchUp();
  expect([failed.mock.calls, feed.lack]).toEqual([[['page']], 'page']);
  page.mockRestore();
  await feed.catchUp();
  await settled();
  expect([hashes(), feed.lack]).toEqual([all(), undefined]);
});

test('loads what is missing as soon as there is a connection', async () => {
  await NetworkService.initialize(CoreRepository.getSettings());
  CoreRepository.setDefaultAccount(
    await AccountRepository.add({ address: me, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' }),
  );
  ledger.grow(3);
  ledger.reply = () => Promise.reject(new Error('no node'));
  const leave = followWallet(feed);
  await settled();
  expect([hashes(), feed.isLoading]).toEqual([[], false]);
  ledger.reply = undefined;
  // The first connection loads the missing history. The second finds nothing lacking, so the total
  // is two requests: the failed one and the successful one.
  for (let connection = 0; connection < 2; connection++) NetworkService.emit('connect', NetworkService.getNetwork());
  await settled();
  leave();
  expect(hashes()).toEqual(all());
  expect(ledger.asked).toHaveLength(2);
});

test('only people can try again to load the first page, but the end of a list also loads the next one', async () => {
  ledger.grow(20);
  const fail = () => Promise.reject(new Error('no node'));
  ledger.reply = fail;
  feed.follow(me, 'MAINNET');
  await settled();
  // A list without its first page is empty and reports its end by itself. If that counted as a
  // wish, a failing node would be asked again and again.
  feed.reachEnd();
  expect([feed.isLoading, feed.lack, ledger.asked.length]).toEqual([false, 'top', 1]);
  ledger.reply = undefined;
  await feed.refresh();
  expect([hashes().length, feed.lack]).toEqual([15, undefined]);

  ledger.reply = fail;
  await feed.refresh();
  ledger.reply = undefined;
  // There is a list this time, so its end is a real wish for the next page, even though the last
  // refresh has failed.
  feed.reachEnd();
  await settled();
  expect(hashes()).toEqual(all());
});

// Following two networks while hidden costs no request. Only the last one is loaded, once, and
// hiding the list for a moment doesn't load it again.
test('loads another account only when people look at the list', async () => {
  ledger.grow(3);
  feed.disappear();
  feed.follow(me, 'MAINNET');
  feed.follow(me, 'TESTNET');
  await feed.refresh();
  expect(ledger.asked).toHaveLength(0);
  feed.appear();
  await settled();
  expect(hashes()).toEqual(all());
  feed.disappear();
  feed.appear();
  expect(ledger.asked).toHaveLength(1);
});

test('people read after 20 seconds that the node is silent, and a late answer still fills the list', async () => {
  vi.useFakeTimers();
  ledger.grow(3);
  let tell = (_: object) => {};
  // Keeps the answer open. After 20 seconds the feed gives up waiting but not listening, so the
  // late answer fills the list and ends the lack.
  ledger.reply = () =>
    new Promise((resolve) => {
      tell = resolve;
    });
  feed.follow(me, 'MAINNET');
  await vi.advanceTimersByTimeAsync(20_000);
  expect([feed.isLoading, feed.lack]).toEqual([false, 'top']);
  tell({ transactions: ledger.entries });
  await vi.advanceTimersByTimeAsync(1000);
  expect([hashes(), feed.lack]).toEqual([all(), undefined]);
});

test('people read after 20 seconds that the backend is silent, and see its late answer', async () => {
  vi.useFakeTimers();
  vi.spyOn(BackendService, 'getNFTOffered').mockResolvedValue([]);
  let tell = (_: Payload[]) => {};
  vi.mocked(BackendService.getPendingPayloads).mockReturnValue(
    new Promise((resolve) => {
      tell = resolve;
    }),
  );
  const failed = vi.fn();
  feed.on('failure', failed);
  feed.show('REQUESTS');
  await vi.advanceTimersByTimeAsync(20_000);
  expect([failed.mock.calls, feed.lack]).toEqual([[['requests']], 'requests']);
  tell([{} as Payload]);
  // Advancing by 0 runs the waiting promise callbacks without moving the clock.
  await vi.advanceTimersByTimeAsync(0);
  expect([feed.requests, feed.lack]).toEqual([[{}], undefined]);
});

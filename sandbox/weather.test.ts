/**
 * Tests the wallet with public nodes that are busy, out of date or slow: what people see, how many requests the nodes
 * get, and whether payments arrive. The clock is simulated.
 */
import { afterEach, beforeAll, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService } from '#/app/state/app-service';
import { AppScreens } from '#/base/constants';
import { computeBinaryTransactionHash } from '#/ledger/account/combine';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { getNextNumber, submitServiceFee } from '#/ledger/network/next-number';
import { networkOf } from '#/ledger/network/testing';
import { EventFeed } from '#/screens/events/feed';
import { followWallet } from '#/screens/events/follow-wallet';
import { AccountService } from '#/services/account-service';
import { AuthenticationService } from '#/services/authentication-service';
import { BackendService } from '#/services/backend-service';
import { ResolverService } from '#/services/resolver-service';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { accounts } from './fixtures/accounts';
import { findAccount } from './ledger/accounts';
import { characterOf } from './ledger/characters';
import { LedgerNode } from './ledger/node';
import type { PlannedFailure } from './ledger/planned-failures';
import { signFor } from './ledger/signer';
import { socketsTo } from './ledger/testing';
import { View } from './ledger/view';

const { alice, bob } = accounts;
let node: LedgerNode;
let traffic: ReturnType<typeof socketsTo>['traffic'];
let showOverlay: MockInstance<typeof Navigator.showOverlay>;
let closing: ReturnType<typeof setInterval>;

beforeAll(async () => {
  await openTestStorage();
  await AccountService.initialize();
});

beforeEach(async () => {
  // The simulated clock has to be in place before the node, the interval and the network service
  // are set up, because timers created earlier would run in real time and `pass` would not move
  // them.
  vi.useFakeTimers();
  node = new LedgerNode();
  node.ledger();
  const sockets = socketsTo(node);
  traffic = sockets.traffic;
  vi.stubGlobal('WebSocket', sockets.NodeSocket);
  // One ledger closes every 4 simulated seconds, so `pass(60)` covers 15 of them. A test can clear
  // this interval to make the ledger stand still.
  closing = setInterval(() => node.closeLedger(), 4000);
  showOverlay = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  await openTestStorage();
  // The wallet can only watch this account. The payments in these tests come from alice and are
  // signed with her seed from the fixtures, so they need no key in the wallet.
  const account = { address: bob.address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' } as const;
  await AccountRepository.add(account);
  await NetworkService.initialize(CoreRepository.getSettings());
});
afterEach(() => {
  NetworkService.reinstate();
  NavigationService.removeAllListeners();
  // The interval belongs to the simulated clock, so it is cleared before the real timers return.
  clearInterval(closing);
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * Moves the simulated clock and lets promises settle between the timers. Anything that waits for a
 * timer of the app stands still until a test calls this.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const open = () => NavigationService.emit('setRoot', RootType.DefaultRoot);
const balance = () => AccountRepository.findOne({ address: bob.address })?.balance;
/**
 * What the ledger says that bob has, to compare with what the wallet has stored. The ledger counts
 * in millionths: a `Balance` of "25000000" becomes 25.
 */
const owned = () => Number(findAccount(new View(node.ledger().entries), bob.address)?.Balance) / 1e6;
const placeInUse = () =>
  NetworkService.isConnected() ? new URL(NetworkService.connection?.server.uri ?? '').pathname : '';

async function requestsIn(seconds: number): Promise<number> {
  const before = traffic.requests.length;
  await pass(seconds);
  return traffic.requests.length - before;
}

/**
 * Looks at all calls since the test began, so it stays true after the overlay has been shown once,
 * even if the connection has returned.
 */
const isShown = () => showOverlay.mock.calls.some(([id]) => id === AppScreens.Overlay.ConnectionIssue);

/** Pays and looks for the result, as the wallet does. */
async function sendPayment(): Promise<{ told: string; hash: string }> {
  const tx = { TransactionType: 'Payment', Destination: bob.address, Amount: '1000000' } as const;
  // The hash is also returned for a refused payment, so that the caller can check in the ledger
  // whether it was made after all.
  const { hash, outcome } = await LedgerService.submitTransaction(signFor(node.ledger(), alice.seed, tx));
  return { hash, told: outcome === 'refused' ? outcome : (await LedgerService.verifyTransaction(hash)).outcome };
}

/**
 * The payment is started but not awaited at first: its timers run only while `pass` moves the
 * clock, so awaiting it straight away would block the test. `told` is the wallet's opinion and
 * `isPaid` is the ledger's, and the two are compared separately.
 */
async function pay(): Promise<{ told: string; isPaid: boolean }> {
  const payment = sendPayment();
  // The wallet asks a busy node until the transaction has expired.
  await pass(90);
  const { hash, told } = await payment;
  return { told, isPaid: node.ledger().transactions.has(hash) };
}

interface Row {
  weather: string;
  begin(): void;
  /** The address of the node that is used after a minute. Without it, there is no connection, and people are told. */
  place?: string;
  /** The most requests in the first minute, and in one minute ten minutes later. */
  most: [number, number];
  /** What people are told about a payment, and whether it was made. */
  payment: { told: string; isPaid: boolean };
}

const paid = { told: 'succeeded', isPaid: true };
const refused = { told: 'refused', isPaid: false };
const everywhere = '/mainnet';
const first = '/mainnet/1';

test.each<Row>([
  { weather: 'nodes without a problem', begin: () => {}, place: first, most: [8, 0], payment: paid },
  {
    weather: 'a node that closes the connection after the greeting',
    begin: () => node.weather.set(first, { mostRequests: 2 }),
    place: '/mainnet/2',
    most: [20, 0],
    payment: paid,
  },
  {
    weather: 'nodes that all close the connection after the greeting',
    // Each new connection can still send a few requests before it is closed, so the count is high
    // although no node is usable. The lower second limit demands that the attempts become rarer
    // with time.
    begin: () => node.weather.set(everywhere, { mostRequests: 2 }),
    most: [150, 40],
    // No node has received the payment.
    payment: refused,
  },
  {
    weather: 'nodes that all refuse connections',
    // Both limits are 0 because a refused connection carries no requests.
    begin: () => node.refused.add(everywhere),
    most: [0, 0],
    payment: refused,
  },
  {
    weather: 'a node that has lost its network',
    begin: () => node.weather.set(first, { serverState: 'connected' }),
    place: '/mainnet/2',
    most: [10, 0],
    payment: paid,
  },
  {
    weather: 'a node that is 200 ledgers behind',
    begin: () => node.weather.set(first, { ledgersBehind: 200 }),
    place: '/mainnet/2',
    most: [10, 0],
    payment: paid,
  },
  {
    weather: 'a node that gets no new ledgers any more',
    // The delay gives the node two simulated seconds of normal work, so the wallet first accepts
    // it and must then notice that the ledgers have stopped.
    begin: () => setTimeout(() => node.weather.set(first, { isStuck: true }), 2000),
    place: '/mainnet/2',
    most: [60, 0],
    payment: paid,
  },
  {
    weather: 'a node that leaves out every other ledger',
    begin: () => node.weather.set(everywhere, { ledgersForOneTold: 2 }),
    place: first,
    most: [25, 20],
    payment: paid,
  },
  {
    weather: 'a node that is always ten ledgers late',
    begin: () => node.weather.set(everywhere, { ledgersLate: 10 }),
    place: first,
    most: [35, 0],
    payment: paid,
  },
  {
    weather: 'a node that tells the wallet to slow down',
    begin: () => node.weather.set(first, { error: 'slowDown' }),
    place: '/mainnet/2',
    most: [30, 0],
    payment: paid,
  },
  {
    weather: 'nodes that all tell the wallet to slow down',
    // Unlike the rows in which all nodes are unreachable, the wallet stays connected here and
    // shows no connection issue, but the payment is still refused.
    begin: () => node.weather.set(everywhere, { error: 'slowDown' }),
    place: everywhere,
    most: [90, 20],
    payment: refused,
  },
  {
    weather: 'a slow connection',
    begin: () => node.weather.set(everywhere, { bytesPerSecond: 2000 }),
    place: everywhere,
    most: [40, 0],
    payment: paid,
  },
  {
    weather: 'a server that loses the answer to a payment',
    // The planned failure waits for a `submit`, which this test sends only in `pay`. The payment
    // is carried out although the answer is an error, so the wallet has to look for the result
    // instead of believing the answer.
    begin: () => node.failNext({ command: 'submit', error: 'failedToForward', isDone: true }),
    place: first,
    most: [8, 0],
    payment: paid,
  },
  {
    weather: 'a node on which payments have to wait',
    // The wallet must not take this result as final: the payment is made all the same and has to
    // be reported as succeeded.
    begin: () => node.failNext({ command: 'submit', engineResult: 'telINSUF_FEE_P', isDone: true }),
    place: first,
    most: [8, 0],
    payment: paid,
  },
  {
    weather: 'servers that take part in the network',
    begin: () => node.characters.set(everywhere, characterOf('full')),
    place: first,
    most: [9, 0],
    payment: paid,
  },
  {
    weather: 'servers that keep validated ledgers only',
    begin: () => node.characters.set(everywhere, characterOf('api')),
    place: first,
    most: [8, 0],
    payment: paid,
  },
])('handles $weather', async ({ begin, place = '', most: [atFirst, later], payment }) => {
  // This comes before the app opens, so that the very first connection can already meet the
  // trouble.
  begin();
  open();
  expect(await requestsIn(62)).toBeLessThanOrEqual(atFirst);
  // A place matches as a part of the path: "/mainnet" also accepts "/mainnet/2", while
  // "/mainnet/2" demands that the wallet has moved to that node.
  expect(placeInUse()).toContain(place);
  expect(isShown()).toBe(place === '');
  expect(traffic.requests.every(({ api_version }) => api_version === 1)).toBe(true);
  expect(await pay()).toEqual(payment);
  // Compared only after a successful payment, because in the other rows the wallet may not have
  // received a balance yet.
  if (payment.isPaid) expect(balance()).toBe(owned());
  await pass(600);
  // This minute starts 62 + 90 + 600 = 752 seconds after the app opened, when the wallet should
  // have settled. A limit of 0 means that it asks for nothing while ledgers go on closing.
  expect(await requestsIn(60)).toBeLessThanOrEqual(later);

  // The nodes work again, and the wallet must recover by itself. This may take a while, because the pauses between its
  // attempts have grown.
  node.weather.clear();
  node.refused.clear();
  await pass(600);
  expect([NetworkService.isConnected(), balance()]).toEqual([true, owned()]);
  // Holds for each row, whatever its earlier limits were: 15 ledgers close in this minute, and the
  // wallet must follow them without a single request.
  expect(await requestsIn(60)).toBe(0);
});

test.each<PlannedFailure['error']>(['noPermission', { error: 'somethingNew' }])(
  'updates balances and keeps the issued amount if a node refuses all other requests with %j',
  async (error) => {
    const { address } = accounts.bank;
    await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' });
    open();
    await pass(10);
    const stored = () => AccountRepository.findOne({ address });
    const issued = () => stored()?.lines?.filter(({ obligation }) => obligation).length;
    const before = issued();
    // An account without issued lines would make the comparison at the end meaningless, so the
    // test first makes sure that there are some.
    expect(before).toBeGreaterThan(0);
    // `account_info` is not in this list and is still answered. The 1000 repetitions are far more
    // than the wallet should need in the two seconds that follow.
    for (const command of ['account_objects', 'amm_info', 'gateway_balances', 'ledger_entry', 'server_definitions']) {
      node.failNext({ command, error, times: 1000 });
    }
    const { balance = 0 } = stored() ?? {};
    node.fund(address, 5);
    await pass(2);
    expect([stored()?.balance, issued()]).toEqual([balance + 5, before]);
  },
);

test('checks a recipient with a long history on a slow connection', async () => {
  // The backend answers at once and without a warning, so the waiting time comes from the ledger's
  // side.
  vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'UNKNOWN', force_dtag: false });
  for (let count = 0; count < 250; count += 1) node.fund(bob.address, 1);
  node.weather.set(everywhere, { bytesPerSecond: 15_000 });
  open();
  await pass(20);
  const { connections } = traffic;
  const told = vi.fn();
  void ResolverService.getAccountAdvisoryInfo(bob.address).then(told);
  await pass(35);
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ exist: true, requireDestinationTag: false }));
  // The same number of connections means that the wallet did not mistake the slow answers for a
  // dead node and reconnect.
  expect(traffic.connections).toBe(connections);
});

test('people who leave the app during a payment see its result when they return', async () => {
  open();
  await pass(10);
  // The app is away from second 1 to second 60 of the payment. `pay` lets 90 seconds pass, so 30
  // remain for the wallet to find the result after the return.
  setTimeout(() => AppService.emit('appStateChange', 'Inactive', 'Background'), 1000);
  setTimeout(() => AppService.emit('appStateChange', 'Active', 'Inactive'), 60_000);
  expect(await pay()).toEqual(paid);
});

test('an account has no data on another network before the ledger has told its balance there', async () => {
  open();
  // The refresh of the tokens is still under way when the app leaves the network.
  node.failNext({ command: 'account_objects', swallow: true });
  await pass(5);
  // Without an answer to this command the wallet can't learn the balance on the new network, which
  // keeps the state before the first balance open long enough to check it.
  node.failNext({ command: 'account_info', swallow: true, times: 1000 });
  await NetworkService.switchNetwork(networkOf('TESTNET'));
  await pass(30);
  const details = () => AccountRepository.findOne({ address: bob.address })?.getDetails();
  // The refresh that began on the old network must not leave its tokens behind as data of the new
  // one.
  expect(details()).toBeUndefined();
  // Drops what is left of the 1000 planned failures, so the wallet's next attempt gets an answer.
  node.failures.forget();
  await pass(60);
  expect(details()?.balance).toBeGreaterThan(0);
  expect(details()?.lines.length).toBeGreaterThan(0);
});

test.each<[string, number, () => void]>([
  ['its answer got lost', 10, () => node.failNext({ command: 'submit', swallow: true })],
  [
    'no node could be reached for a quarter of a minute',
    30,
    () => {
      node.refused.add(everywhere);
      // Ends the connections that are already open, while the refusal above keeps new ones from
      // taking their place. After 15 of the 30 seconds the nodes can be reached again, which
      // leaves 15 to reconnect and find the payment.
      for (const session of node.sessions) session.disconnect();
      setTimeout(() => node.refused.clear(), 15_000);
    },
  ],
])('people read that a payment has succeeded although %s, after at most %i seconds', async (_, most, interrupt) => {
  open();
  await pass(10);
  interrupt();
  const told = vi.fn();
  void sendPayment().then(told);
  await pass(most);
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ told: 'succeeded' }));
});

test.each<[string, number, PlannedFailure]>([
  ['whose answer got lost', 5, { swallow: true }],
  ['that got lost', 20, { lose: true }],
])('a service fee %s delays the next payment by at most %i seconds', async (_, most, failure) => {
  open();
  await pass(10);
  const ledger = node.ledger();
  const tx = { TransactionType: 'Payment', Destination: bob.address, Amount: '1000' } as const;
  const blob = signFor(ledger, alice.seed, tx);
  node.failNext({ command: 'submit', ...failure });
  submitServiceFee(alice.address, blob, computeBinaryTransactionHash(blob));
  // Gives the fee a moment to go out, so that the next number is requested while the fate of the
  // fee is still unknown.
  await pass(1);
  const next = vi.fn();
  void getNextNumber(alice.address).then(next);
  await pass(most);
  // The expected number is read from the ledger after the wait, so it counts a fee that went
  // through and leaves out one that got lost. A wrong guess by the wallet would therefore differ
  // by one.
  expect(next).toHaveBeenCalledExactlyOnceWith(ledger.nextSequence(alice.address));
});

/** Opens the app with a list of events. */
function openEvents() {
  vi.spyOn(BackendService, 'ping').mockResolvedValue();
  vi.spyOn(BackendService, 'getPendingPayloads').mockResolvedValue([]);
  vi.spyOn(BackendService, 'getAddressInfo').mockRejectedValue(new Error('away'));
  // The account is selected before the app opens and before the feed begins to follow the wallet.
  CoreRepository.saveSettings({ account: AccountRepository.findOne({ address: bob.address }) });
  open();
  const feed = new EventFeed();
  // Whoever opens the events calls `leave` at the end of the test, so that the feed stops
  // following the wallet.
  return { feed, leave: followWallet(feed) };
}

test.each([
  [
    'no node could be reached',
    async () => {
      await pass(60);
      node.refused.add(everywhere);
      for (const session of node.sessions) session.disconnect();
    },
  ],
  [
    'the node refused to report them',
    async () => {
      // The node has answered the greeting. Next, the app subscribes to the account's transactions.
      await pass(0.07);
      node.failNext({ command: 'subscribe', error: 'tooBusy', times: 6 });
    },
  ],
  [
    'the node stood still',
    async () => {
      await pass(60);
      node.weather.set(everywhere, { isStuck: true });
    },
  ],
  [
    'the node told them before it had their ledger',
    async () => {
      await pass(60);
      // At one ledger every 4 seconds, three ledgers are about 12 seconds, longer than the 5
      // seconds in which the payment must stay unseen.
      node.weather.set(everywhere, { ledgersLate: 3 });
    },
  ],
])('shows transactions that came while %s', async (_, interrupt) => {
  const { feed, leave } = openEvents();
  await interrupt();
  await pass(1);

  const tx = { TransactionType: 'Payment', Destination: bob.address, Amount: '5000000' } as const;
  // The payment goes straight into the ledger and not through the wallet, which can therefore
  // learn of it only from a node.
  const { hash } = node.ledger().submit(signFor(node.ledger(), alice.seed, tx));
  const seen = () => [balance() === owned(), feed.history.items[0]?.hash === hash];
  await pass(5);
  // The two `false` values prove that the interruption really hid the payment. Without this check,
  // the test would also pass if the wallet had seen it at once and had nothing to catch up on.
  expect([feed.history.items.length, ...seen()]).toEqual([expect.any(Number), false, false]);
  node.refused.clear();
  node.weather.clear();
  await pass(60);
  expect(seen()).toEqual([true, true]);
  leave();
});

test('a payment that was made although nobody could verify it is seen before people pay again', async () => {
  const { feed, leave } = openEvents();
  await pass(20);
  // No ledger closes from here on, so the payment can't be confirmed and the wallet has to give up
  // with "unconfirmed".
  clearInterval(closing);
  const payment = sendPayment();
  await pass(35);
  const { hash, told } = await payment;
  expect([told, balance()]).toEqual(['unconfirmed', owned()]);
  // The node goes on with the newest ledger, and leaves out the ones before.
  node.weather.set(everywhere, { isStuck: true });
  // These eight ledgers close unnoticed by the wallet, because the node is stuck. The ninth, after
  // the weather has cleared, is the first that it hears of, so it must find the payment in the gap
  // by itself.
  for (let ledger = 0; ledger < 8; ledger += 1) node.closeLedger();
  node.weather.clear();
  node.closeLedger();
  await pass(10);
  expect(balance()).toBe(owned());
  // Exactly one entry: a transaction found while filling the gap must not appear a second time in
  // the list.
  expect(feed.history.items.filter((item) => item.hash === hash)).toHaveLength(1);
  leave();
});

test.each([
  ['not in use', () => undefined],
  ['locked', () => AuthenticationService.setLockStatus('LOCKED')],
  ['in the background', () => AppService.emit('appStateChange', 'Inactive', 'Background')],
])('sends no requests while the app is %s', async (_, begin) => {
  open();
  await pass(60);
  begin();
  const { connections } = traffic;
  // About 900 ledgers close in this hour. The list is evaluated from left to right, so the
  // connections are read after the hour has passed, and an equal number shows that the app did not
  // reconnect either.
  expect([await requestsIn(3600), traffic.connections]).toEqual([0, connections]);
});

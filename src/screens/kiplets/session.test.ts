/*
 * Drives a `KipletSession` through launches, page events and changes of the account or network,
 * without a web view. The backend is replaced by one that records each launch and holds its reply
 * until the test releases it, so replies can come late, in another order or not at all. Timers are
 * faked, and tests move the clock by the session's own delays: 250 ms for events, 10 seconds for a
 * slow page and 20 for a launch. Launches count from 0, and that index links a request, its token
 * and its reply.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ErrorMessages } from '#/base/constants';
import { NetworkService } from '#/ledger/network/network-service';
import { BackendService } from '#/services/backend-service';
import type { Account } from '#/storage/models/account';
import { NetworkRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { KipletSession } from './session';

/** In milliseconds. Long enough for a busy machine. */
const patience = 30_000;

type LaunchReply = Awaited<ReturnType<typeof BackendService.getKipletLaunchToken>>;
type Body = Record<string, unknown>;

/**
 * `tokenOf(2)` is `00000002-0000-4000-8000-000000000000`. The 4 and the 8 make it a valid UUID of
 * version 4, which `requestLaunch` insists on in these tests.
 */
const tokenOf = (number: number) => `${String(number).padStart(8, '0')}-0000-4000-8000-000000000000`;

/** A backend that answers each launch only when the test says so. */
class Backend {
  /**
   * `undefined` makes `findNetworks` throw, so no launch is requested.
   */
  networks: string[] | undefined = ['MAINNET', 'TESTNET'];
  /**
   * With `READY`, the session waits after loading until the page reports itself. Without it, the
   * end of loading is enough.
   */
  commands = ['READY', 'SHARE'];
  special: string[] = [];
  readonly launches: { identifier: string; body: Body; answer(changes?: object): void; fail(): void }[] = [];

  /**
   * An arrow function, because it is handed to the mock on its own and still needs `this`.
   */
  readonly launch = (identifier: string, body: object) =>
    new Promise<LaunchReply>((resolve, reject) => {
      // Taken before the push below, so launch 0 gets token 0.
      const reply = { ott: tokenOf(this.launches.length), kipletTitle: `The ${identifier}` } as LaunchReply;
      // Read when the request arrives, not when it is answered. A test must change `commands` or
      // `special` before it launches.
      const permissions = { commands: this.commands, special: this.special };
      this.launches.push({
        identifier,
        body: body as Body,
        // `changes` come last and replace whole members, so other `permissions` must bring both of
        // their lists.
        answer: (changes) => resolve({ ...reply, permissions, ...changes }),
        fail: () => reject(new Error('The backend is down.')),
      });
    });
}

let backend: Backend;
let session: KipletSession;
const account = (address: string) => ({ address, type: 'Regular', isValid: () => true }) as unknown as Account;

/**
 * The network is set before the event goes out, because the session ignores the event's argument
 * and asks `NetworkService` for the current one.
 */
function onNetwork(key: string): void {
  const network = NetworkRepository.findOne({ key });
  if (!network) throw new Error(`There is no network ${key}.`);
  NetworkService.network = network;
  NetworkService.emit('networkChange', network);
}

/** Resolves when the backend has received this number of launches. */
const asked = (count: number) =>
  vi.waitFor(() => expect(backend.launches.length).toBeGreaterThanOrEqual(count), patience);

async function answer(number: number, changes?: object): Promise<void> {
  // `number` is an index, so launch 2 exists once three have been asked for.
  await asked(number + 1);
  backend.launches[number]?.answer(changes);
  // Moves no time, but lets the promise callbacks run, so the session has processed the reply when
  // this returns.
  await vi.advanceTimersByTimeAsync(0);
}

/** Opens the Kiplet until its page begins to load. */
async function openPage(): Promise<void> {
  void session.launchApp();
  // `launchApp` awaits the networks first, so its request isn't recorded yet and the present
  // length is its index.
  await answer(backend.launches.length);
  session.startDocument();
}

beforeEach(async () => {
  vi.useFakeTimers();
  await openTestStorage();
  backend = new Backend();
  vi.spyOn(BackendService, 'getKipletInfo').mockImplementation(async () => ({ networks: backend.networks }) as never);
  vi.spyOn(BackendService, 'getKipletLaunchToken').mockImplementation(backend.launch);
  const network = NetworkRepository.findOne({ key: 'MAINNET' });
  if (network) NetworkService.network = network;
  // These parameters try to replace the account and the node in every test. Only `amount` may get
  // through.
  session = new KipletSession({ identifier: 'demo.bill' }, account('rAlice'), {
    params: { account: 'rMallory', nodetype: 'TESTNET', nodewss: 'wss://evil.example', amount: '5' },
  });
});
afterEach(() => {
  // `NetworkService` outlives the test. A session left open would keep listening and launch again
  // when a later test changes the network.
  session.close();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('uses only the answer to the newest launch', async () => {
  void session.launchApp();
  await asked(1);
  session.changeAccount(account('rBob'));
  await asked(2);
  session.navigateTo({ kiplet: 'demo.bank', title: 'Bank' });
  // The newest launch is answered first. The older ones then succeed and fail, and neither may
  // touch the title, the commands or the phase.
  await answer(2);
  await answer(0, { kipletTitle: 'Somebody else', permissions: { commands: ['GETLOGS'], special: [] } });
  backend.launches[1]?.fail();
  await vi.advanceTimersByTimeAsync(0);

  expect(backend.launches.map(({ identifier, body }) => [identifier, body.account])).toEqual([
    ['demo.bill', 'rAlice'],
    ['demo.bill', 'rBob'],
    ['demo.bank', 'rBob'],
  ]);
  expect(session.kiplet).toMatchObject({ title: 'The demo.bank', commands: ['READY', 'SHARE'] });
  expect(session.page?.source.uri).toContain(`/detect/kiplet:demo.bank?kipletToken=${tokenOf(2)}&kipletStyle=LIGHT`);
  expect(session.phase).toBe('loading');
});

test('a link gives parameters to the Kiplet, but replaces neither the account nor the network and its node', async () => {
  const { key, defaultNode } = NetworkService.getNetwork();
  void session.launchApp();
  await asked(1);
  // Holds because `requestOf` spreads `params` before its own network and account members.
  const own = { account: 'rAlice', nodetype: key, nodewss: defaultNode?.endpoint };
  expect(backend.launches[0]?.body).toMatchObject({ ...own, amount: '5' });
});

test('repeats the data for a Kiplet until a launch succeeds, and then sends the first token', async () => {
  session.navigateTo({ kiplet: 'vorn.kiplet-donation', destination: 'demo.bill', amount: 5, __ott: 'x', command: 'y' });
  await asked(1);
  backend.launches[0]?.fail();
  // A failure leaves the page but keeps the data, so the next launch can send it again.
  await vi.waitFor(() => expect(session.phase).toBe('failed'), patience);
  expect(session.failure).toBe('The backend is down.');
  void session.launchApp();
  await answer(1);
  void session.launchApp();
  await answer(2);
  void session.launchApp();
  await answer(3);
  const data = { kiplet: 'vorn.kiplet-donation', destination: 'demo.bill', amount: 5 };
  const visit = { __ott: tokenOf(1) };
  // Launch 0 fails and launch 1 repeats the data. Its success clears them and keeps token 1 as the
  // first, so launches 2 and 3 both send token 1, although launch 2 got a token of its own.
  expect(backend.launches.map(({ body }) => body.kipletNavigateData)).toEqual([data, data, visit, visit]);
});

test.each([
  ['a slash in the identifier', { identifier: 'a/b' }, undefined, 'identifier is not valid'],
  ['no list of networks', {}, undefined, 'supported networks'],
  ['an invalid token', {}, { ott: '00000000-0000-1000-8000-000000000000' }, 'ott is not valid'],
])('fails to launch with %s', async (_, kiplet, reply, message) => {
  // Rows without a reply must fail before the request. For the slash this list doesn't matter,
  // because the identifier is checked first.
  if (!reply) backend.networks = undefined;
  session.kiplet = { ...session.kiplet, ...kiplet };
  void session.launchApp();
  if (reply) await answer(0, reply);
  await vi.waitFor(() => expect(session.failure).toContain(message), patience);
  expect(session.page).toBeUndefined();
});

test('says after 20 seconds that nobody has answered the launch, and still opens the page when it comes', async () => {
  void session.launchApp();
  await asked(1);
  await vi.advanceTimersByTimeAsync(20_000);
  expect([session.phase, session.failure]).toEqual(['failed', ErrorMessages.timeout]);
  // The timeout only shows a failure and doesn't count as a new launch, so this reply is still the
  // newest.
  await answer(0);
  expect(session.phase).toBe('loading');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(session.phase).toBe('loading');
});

test('stays ready if the page said so early, and is slow if it never does', async () => {
  await openPage();
  session.setAppReady();
  // The phase is already `ready`, so the end of loading must not set it back to `waiting`.
  session.endLoad();
  expect(session.phase).toBe('ready');

  // The page loads again because of a link inside the Kiplet.
  session.startDocument();
  session.endLoad();
  expect([session.phase, session.isSlow]).toEqual(['waiting', false]);
  vi.advanceTimersByTime(10_000);
  expect([session.phase, session.isSlow]).toEqual(['waiting', true]);
  session.failLoad('');
  session.endLoad();
  expect([session.phase, session.failure]).toEqual(['failed', 'An error occurred while loading Kiplet.']);

  backend.commands = [];
  await openPage();
  session.endLoad();
  expect(session.phase).toBe('ready');
});

test('a change of the network launches the Kiplet again, sends an event, or shows a notice', async () => {
  const events: string[] = [];
  session.on('message', (text) => events.push(text));
  backend.special = ['NETWORK_SWITCH_EVENT_NO_RELOAD'];
  await openPage();
  // The page is still loading, so despite the special permission it is launched again. Once it is
  // ready, the next change only sends an event.
  onNetwork('TESTNET');
  await answer(1);
  session.startDocument();
  session.setAppReady();
  onNetwork('MAINNET');
  await vi.advanceTimersByTimeAsync(250);
  expect(events).toEqual(['{"method":"networkSwitch","network":"MAINNET"}']);
  expect(session.phase).toBe('ready');

  // The page stays open behind the notice, and continues later.
  onNetwork('XAHAU');
  expect([session.isSupported, session.phase]).toEqual([false, 'ready']);
  onNetwork('TESTNET');
  await vi.advanceTimersByTimeAsync(250);
  expect(session.isSupported).toBe(true);
  expect(events.slice(1)).toEqual(['{"method":"networkSwitch","network":"TESTNET"}']);

  // The page would start for the network that the app has left.
  void session.launchApp();
  onNetwork('XAHAU');
  // The launch above finds itself outdated after awaiting the networks and never reaches the
  // backend. That is why the next request has index 2.
  await vi.advanceTimersByTimeAsync(0);
  expect([session.isSupported, session.page]).toEqual([false, undefined]);
  onNetwork('TESTNET');
  await answer(2);
  expect([session.isSupported, session.phase]).toEqual([true, 'loading']);

  session.kiplet.special = [];
  onNetwork('XAHAU');
  expect([session.isSupported, session.page]).toEqual([false, undefined]);
  onNetwork('MAINNET');
  await asked(4);
  expect(backend.launches.map(({ body }) => body.nodetype)).toEqual(['MAINNET', 'TESTNET', 'TESTNET', 'MAINNET']);
  expect(events).toHaveLength(2);
});

test('only the page that has sent a command gets the answer', async () => {
  const events: string[] = [];
  session.on('message', (text) => events.push(text));
  await openPage();
  const asker = session.getAsker();
  asker.answer({ method: 'scanQr' });
  await vi.advanceTimersByTimeAsync(250);
  // Sent while the first page is there, but the next document starts before the 250 ms are over.
  // The check is made on delivery, so the event is dropped.
  asker.answer({ method: 'scanQr', qrContents: 'for the first page' });
  session.startDocument();
  await vi.advanceTimersByTimeAsync(250);
  asker.answer({ method: 'scanQr', qrContents: 'too late' });
  await vi.advanceTimersByTimeAsync(250);
  expect(events).toEqual(['{"method":"scanQr"}']);
  expect(asker.isHere()).toBe(false);
});

test('the next page of the same Kiplet gets the result of a request, but no other Kiplet does', async () => {
  const events: string[] = [];
  session.on('message', (text) => events.push(text));
  await openPage();
  session.setAppReady();
  const { report } = session.getAsker();
  onNetwork('TESTNET');
  // Reported while the new launch is still running. The event waits in the queue, and its timer
  // finds no ready page, so it goes out only after `setAppReady`.
  report({ reason: 'SIGNED' });
  await answer(1);
  session.startDocument();
  await vi.advanceTimersByTimeAsync(250);
  expect(events).toEqual([]);
  session.setAppReady();
  await vi.advanceTimersByTimeAsync(250);
  expect(events).toEqual(['{"reason":"SIGNED"}']);

  onNetwork('MAINNET');
  report({ reason: 'DECLINED' });
  // Clears the report that is still queued. The one after it is refused, because the identifier
  // has changed.
  session.navigateTo({ kiplet: 'demo.bank' });
  report({ reason: 'DECLINED' });
  await answer(backend.launches.length);
  session.startDocument();
  session.setAppReady();
  await vi.advanceTimersByTimeAsync(250);
  expect(events).toHaveLength(1);
});

/**
 * Tests the wallet with a backend that is slow, silent or broken: how long people wait until they can pay, and how many
 * requests the backend gets within five minutes. The clock is simulated.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { NetworkService } from '#/ledger/network/network-service';
import { EventFeed } from '#/screens/events/feed';
import { followWallet } from '#/screens/events/follow-wallet';
import { AccountService } from '#/services/account-service';
import { ApiService } from '#/services/api-service';
import { BackendService } from '#/services/backend-service';
import { findFacts } from '#/services/payments/concerns';
import { ResolverService } from '#/services/resolver-service';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { accounts } from './fixtures/accounts';
import { LedgerNode } from './ledger/node';
import { socketsTo } from './ledger/testing';

interface Trouble {
  /** The seconds until an answer begins. */
  delay?: number;
  /** The seconds for which all requests get lost, from the moment when people press "Next". */
  silence?: number;
  /** This call always fails. */
  broken?: string;
  /** The bytes that the line carries in a second. */
  speed?: number;
}

const replies: Record<string, object> = {
  'account-advisory': { danger: 'UNKNOWN', force_dtag: false },
  'account-info': { kycApproved: false, blocked: false },
  'curated-ious': { details: [] },
  kiplet: { categories: {} },
  'pending-payloads': { payloads: [] },
  ping: { badge: 0 },
  rates: { XRP: 0.5 },
};
/** The length of the list of Kiplets, in bytes. All other answers are short. */
const LONG = 224_000;
/** Browsers keep six connections to one server. The stream of push messages has one of them. */
const CONNECTIONS = 5;

let trouble: Trouble = {};
let pressedAt = 0;
let requests = 0;
let busy = 0;
const queue: (() => void)[] = [];

const wait = (seconds: number) => new Promise<void>((resolve) => setTimeout(resolve, seconds * 1000));
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/** Replaces the browser's own function. Requests wait for a connection, and keep it until their answer is complete. */
async function fetchSlowly(address: string, { signal }: { signal: AbortSignal }): Promise<Response> {
  signal.throwIfAborted();
  const end = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason));
  });
  end.catch(() => {});
  if (busy >= CONNECTIONS) await new Promise<void>((resolve) => queue.push(resolve));
  busy += 1;
  const release = () => {
    busy -= 1;
    queue.shift()?.();
  };
  // What was given up while it waited is never sent, and gives its connection to the next one.
  if (!signal.aborted) requests += 1;
  const { delay = 0.1, silence = 0, broken, speed = 1e9 } = trouble;
  const isLost = Date.now() >= pressedAt && Date.now() < pressedAt + silence * 1000;
  const call = Object.keys(replies).find((name) => address.includes(name)) ?? '';
  return Promise.race([end, wait(isLost ? 1e6 : delay)]).then(
    () => {
      const response = new Response(JSON.stringify(replies[call] ?? {}), { status: call === broken ? 502 : 200 });
      const { text } = response;
      const load = wait((call === 'kiplet' ? LONG : 300) / speed).then(() => text.call(response));
      response.text = () => Promise.race([end, load]).finally(release);
      return response;
    },
    (reason) => {
      release();
      throw reason;
    },
  );
}

beforeAll(async () => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  vi.spyOn(Navigator, 'setBadge').mockReturnValue();
  vi.stubGlobal('fetch', fetchSlowly);
  const node = new LedgerNode();
  node.ledger();
  setInterval(() => node.closeLedger(), 4000);
  vi.stubGlobal('WebSocket', socketsTo(node).NodeSocket);
  await openTestStorage();
  const access = { accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' } as const;
  const account = await AccountRepository.add({ address: accounts.alice.address, ...access });
  CoreRepository.saveSettings({ account });
  ApiService.setToken('A');
  await Promise.all([AccountService, BackendService, ResolverService].map((service) => service.initialize()));
  await NetworkService.initialize(CoreRepository.getSettings());
  NavigationService.emit('setRoot', RootType.DefaultRoot);
  await pass(60);
});
afterAll(() => {
  NetworkService.reinstate();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test.each<[string, Trouble, longest: number, most: number]>([
  ['answers at once', {}, 0.3, 15],
  ['needs 3 seconds', { delay: 3 }, 3.2, 15],
  ['needs 8 seconds', { delay: 8 }, 11.2, 16],
  ['needs 12 seconds', { delay: 12 }, 23.2, 18],
  ['needs 16 seconds', { delay: 16 }, 19.2, 16],
  ['is silent for 30 seconds', { silence: 30 }, 40.3, 21],
  ['is behind a slow line', { speed: 15_000 }, 0.3, 15],
  // What people lack is asked for ever more rarely.
  ['knows no names', { broken: 'account-info' }, 0.3, 24],
])('if the backend %s, people can soon pay, and it gets few requests', async (_, present, longest, most) => {
  trouble = present;
  pressedAt = Number.POSITIVE_INFINITY;
  requests = 0;
  await ResolverService.clearCache();
  void BackendService.ping();
  void BackendService.getCurrencyRate('USD', true).catch(() => {});
  await pass(2);
  const feed = new EventFeed();
  const leave = followWallet(feed);
  await pass(3);
  const list = vi.fn();
  void BackendService.getKipletStoreListings('all').then(list);
  await pass(8);

  pressedAt = Date.now();
  let waited = 0;
  // After 20 seconds, people read that there is no answer, and press again.
  const press = async (): Promise<void> => {
    await findFacts({ address: accounts.shop.address }).catch(press);
    waited ||= (Date.now() - pressedAt) / 1000;
  };
  void press();
  await pass(300);
  expect(waited).toBeGreaterThan(0);
  expect(waited).toBeLessThan(longest);
  expect(requests).toBeLessThanOrEqual(most);
  expect(list).toHaveBeenCalledTimes(1);

  leave();
  trouble = {};
  await pass(100);
  // The app learns again how quick the backend usually is.
  for (let answer = 0; answer < 5; answer += 1) {
    void BackendService.ping();
    await pass(1);
  }
});

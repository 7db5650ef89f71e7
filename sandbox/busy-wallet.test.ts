/*
 * Runs the app's services with a crowded wallet against a simulated ledger node, in fake time.
 * Sockets lead to that node and count the traffic, while calls to the backend are mocked. The test
 * checks that balances arrive soon and that the number of requests stays bounded.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { NetworkService } from '#/ledger/network/network-service';
import { networkOf } from '#/ledger/network/testing';
import { AccountService } from '#/services/account-service';
import { BackendService } from '#/services/backend-service';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { addAccounts, countKnownAccounts, fillLedger, findIssue, lookAround, startLedgers } from './busy-wallet';
import { LedgerNode } from './ledger/node';
import { socketsTo } from './ledger/testing';

let traffic: ReturnType<typeof socketsTo>['traffic'];
let node: LedgerNode;

beforeEach(async () => {
  // Must come first, so that timers started by the setup also follow the fake clock.
  vi.useFakeTimers();
  node = new LedgerNode();
  fillLedger(node);
  const sockets = socketsTo(node);
  traffic = sockets.traffic;
  vi.stubGlobal('WebSocket', sockets.NodeSocket);
  vi.spyOn(BackendService, 'ping').mockResolvedValue();
  vi.spyOn(BackendService, 'getPendingPayloads').mockResolvedValue([]);
  vi.spyOn(BackendService, 'getAddressInfo').mockRejectedValue(new Error('away'));
  await openTestStorage();
  // The accounts must be stored before the services start.
  await addAccounts();
  await NetworkService.initialize(CoreRepository.getSettings());
  await AccountService.initialize();
});
afterEach(() => {
  NetworkService.reinstate();
  NavigationService.removeAllListeners();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * The asynchronous variant also lets promises settle between timers.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

test('a very full wallet is soon up to date, and no node blocks it', async () => {
  const stop = startLedgers(node);
  NavigationService.emit('setRoot', RootType.DefaultRoot);
  await pass(1);
  // The 5,000 lines of 1 USD alone give -5000, so the strict limit also needs the other holders'
  // tokens. A missing line gives `NaN`, which fails too.
  expect(Number(findIssue())).toBeLessThan(-5000);

  // People open an account that hasn't been updated yet.
  await pass(3);
  const unknown = AccountRepository.getAccounts()
    .filter(({ balance }) => balance === 0)
    .at(-1);
  CoreRepository.saveSettings({ account: unknown });
  await pass(1);
  expect(unknown?.balance).toBeGreaterThan(0);
  await pass(115);
  // The issuer, the trader and 58 others, after 120 seconds in all.
  expect(countKnownAccounts()).toBe(60);
  const before = traffic.requests.length;
  await lookAround(pass);
  expect(traffic.shutOuts).toBe(0);
  // `lookAround` passes 10 × 60 seconds, so this allows fewer than two requests a second on
  // average.
  expect(traffic.requests.length - before).toBeLessThan(1200);
  stop();

  // The account was updated a moment ago, but on another network. Here it must be updated at once.
  await NetworkService.switchNetwork(networkOf('TESTNET'));
  await pass(1);
  // The issuer is still selected, because the last minute was 9, and 9 % 3 is 0.
  expect(Number(findIssue())).toBeLessThan(0);
});

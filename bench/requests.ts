/**
 * Counts the requests per minute that a wallet with many accounts sends to public nodes, and how often a node refuses
 * it for that. The clock is simulated: twelve minutes pass in a few seconds.
 */
import { mock } from 'node:test';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountService } from '#/services/account-service';
import { BackendService } from '#/services/backend-service';
import { CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { addAccounts, fillLedger, lookAround, startLedgers } from '../sandbox/busy-wallet';
import { LedgerNode } from '../sandbox/ledger/node';
import { socketsTo } from '../sandbox/ledger/testing';
import type { Result } from './measure';

/** The number of milliseconds by which the simulated clock moves at a time. */
const step = 20;

export async function measureRequests(): Promise<Result[]> {
  mock.timers.enable({ apis: ['setTimeout', 'setInterval', 'Date'], now: Date.now() });
  mock.method(BackendService, 'ping', async () => undefined);
  mock.method(BackendService, 'getPendingPayloads', async () => []);
  mock.method(BackendService, 'getAddressInfo', async () => ({ kycApproved: false, blocked: false }));
  const node = new LedgerNode();
  fillLedger(node);
  const { NodeSocket, traffic } = socketsTo(node);
  const { WebSocket } = globalThis;
  Object.assign(globalThis, { WebSocket: NodeSocket });
  await openTestStorage();
  await addAccounts();
  await NetworkService.initialize(CoreRepository.getSettings());
  await AccountService.initialize();

  const stop = startLedgers(node);
  NavigationService.emit('setRoot', RootType.DefaultRoot);
  await pass(120);
  const atStart = traffic.requests.length;
  await lookAround(pass);
  stop();
  NetworkService.reinstate();
  Object.assign(globalThis, { WebSocket });
  mock.reset();
  return [
    { name: 'Requests a minute of a wallet with 60 accounts, after its start', ratio: atStart / 2, aim: 130 },
    { name: 'The same in use', ratio: (traffic.requests.length - atStart) / 10, aim: 120 },
    { name: 'Times that a node shut it out', ratio: traffic.shutOuts, aim: 1 },
  ];
}

async function pass(seconds: number): Promise<void> {
  for (let time = 0; time < seconds * 1000; time += step) {
    mock.timers.tick(step);
    await new Promise(setImmediate);
  }
}

/*
 * Checks that an open question disappears and counts as a refusal when its session ends, whether
 * the screen closes or the app changes its network.
 */
import { expect, test } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { topmost } from '#/platform/navigation/state';
import { Session } from './session';

/**
 * `Session` is abstract, so the test needs a class that it can construct.
 */
class Visit extends Session {}

test.each<[string, (visit: Visit) => unknown]>([
  ['the screen closes', (visit) => visit.close()],
  ['the app changes its network', () => NetworkService.switchNetwork(networkOf('DEVNET'))],
])('closes a question when %s', async (_, leave) => {
  await connectApp();
  const visit = new Visit();
  const answer = visit.confirm({ title: 'Pay?', message: '', proceed: 'Yes' });
  expect(topmost()).toBeDefined();
  await leave(visit);
  expect(topmost()).toBeUndefined();
  expect(await answer).toBe(false);
});

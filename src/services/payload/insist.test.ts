/*
 * Drives `insist` with fake timers and an `attempt` that has no result until a test gives it one.
 * The tests emit the events that `insist` listens to, and then move the clock to see how soon it
 * tries again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Meta } from '#/ledger/model/metadata';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountService } from '#/services/account-service';
import { BackendPresence } from '#/services/backend-presence';
import type { Network } from '#/storage/models/network';
import { insist } from './insist';

const attempt = vi.fn<() => Promise<string | undefined>>();
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const connect = () => NetworkService.emit('connect', {} as Network);
const hear = (hash: string) => AccountService.emit('transaction', { hash }, [], new Meta({}));

beforeEach(() => {
  vi.useFakeTimers();
  attempt.mockReset().mockResolvedValue(undefined);
});
afterEach(() => vi.useRealTimers());

test.each([
  ['a new connection to a node', connect],
  ['the return of the backend', () => BackendPresence.emit('back')],
  ['the transaction in a ledger', () => hear('AB')],
  ['a gap in what the node tells', () => AccountService.emit('gap')],
])('after ten minutes in vain, %s brings a result within seconds, even if it comes a little early', async (_, tell) => {
  const result = vi.fn();
  // This can't be awaited, because the clock only moves in `pass`. The hash is needed for the last
  // two rows: without it, `insist` doesn't listen to `AccountService`.
  void insist(attempt, 'AB').then(result);
  await pass(600);
  // Forgets the attempts of the first ten minutes, so that only one after the news counts.
  attempt.mockClear();
  tell();
  await pass(3);
  expect(attempt).toHaveBeenCalled();
  attempt.mockResolvedValue('paid');
  await pass(5);
  expect(result).toHaveBeenCalledWith('paid');
});

test('without news, the next attempt comes after little more than a minute', async () => {
  const result = vi.fn();
  void insist(attempt).then(result);
  await pass(600);
  attempt.mockResolvedValue('paid');
  await pass(75);
  expect(result).toHaveBeenCalledWith('paid');
});

test('ten of them stay below 60 attempts in 20 seconds, although the connection comes and goes', async () => {
  // All ten start before the first rest, so each adds 9 × 300 ms to its own rest of up to 3000 ms.
  // They never finish and stay counted in `running`, so a test after this one would have longer
  // rests.
  for (let count = 0; count < 10; count += 1) void insist(attempt);
  for (let second = 0; second < 20; second += 0.5) {
    connect();
    BackendPresence.emit('back');
    await pass(0.5);
  }
  expect(attempt.mock.calls.length).toBeLessThan(60);
});

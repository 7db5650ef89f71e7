/*
 * Checks the order, the rests and the repetitions of the refresh queue with a fake clock. Each
 * refresh notes its address in `refreshed`, and the tests compare that list after each step. In
 * the first two tests a refresh hangs until `finish` ends it, so a test can act while one is under
 * way. The queue looks up the default account in the storage to choose the next address, so a
 * storage is opened before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { openTestStorage } from '#/storage/testing';
import { RefreshQueue } from './refresh-queue';

const refreshed: string[] = [];
/**
 * Each refresh replaces this function, so it ends only the latest one. That is enough, because a
 * queue refreshes one address at a time.
 */
let end: () => void;

beforeEach(async () => {
  await openTestStorage();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  refreshed.length = 0;
});

/** Each refresh lasts until `end` is called. Then the address rests for a minute. */
const createQueue = () =>
  new RefreshQueue('test', async (address) => {
    refreshed.push(address);
    await new Promise<void>((resolve) => (end = resolve));
    return 60_000;
  });

/**
 * Moving the clock by 0 lets the queue go on to its next address without using up any of a rest.
 */
const finish = () => {
  end();
  return vi.advanceTimersByTimeAsync(0);
};

test("a caller that waits for one address doesn't wait for the others", async () => {
  const queue = createQueue();
  const isDone = vi.fn();
  queue.add(['one', 'two', 'three', 'four']);
  // The refresh of `one` has already begun, so `three` can only overtake `two` and `four`.
  void queue.whenDone(['three']).then(isDone);
  await finish();
  expect([refreshed, isDone.mock.calls.length]).toEqual([['one', 'three'], 0]);
  await finish();
  expect([refreshed, isDone.mock.calls.length]).toEqual([['one', 'three', 'two'], 1]);
});

test('an expensive refresh is followed by a rest, unless there is a change that people wait for', async () => {
  const queue = createQueue();
  queue.add(['issuer']);
  await finish();
  queue.add(['issuer']);
  // A resting address counts as done, so this resolves at once although the address is due again.
  await queue.whenDone(['issuer']);
  expect(refreshed).toHaveLength(1);
  queue.endRest(['issuer']);
  queue.add(['issuer']);
  expect(refreshed).toHaveLength(2);
  // The change arrives while the refresh still reads the old state.
  queue.endRest(['issuer']);
  await finish();
  queue.add(['issuer']);
  expect(refreshed).toHaveLength(3);
  await finish();
  queue.add(['issuer']);
  // The rest lasts 60,000 milliseconds: after 59,000 nothing has happened, and the last 1000 end
  // it. The queue then starts by itself, because the address is still due.
  await vi.advanceTimersByTimeAsync(59_000);
  expect(refreshed).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(1000);
  expect(refreshed).toHaveLength(4);
});

test('an address whose refresh has failed is tried again, although others are refreshed meanwhile', async () => {
  // The queue repeats failed addresses only while the network is connected.
  vi.spyOn(NetworkService, 'isConnected').mockReturnValue(true);
  const queue = new RefreshQueue('test', async (address) => {
    refreshed.push(address);
    if (address === 'broken') throw new Error('The node is busy.');
    return undefined;
  });
  queue.add(['broken']);
  // The loop covers 20 × 500 milliseconds, so ten seconds. Each `busy` starts another run of the
  // queue, which must leave the waiting repetition alone, or `broken` would be put off again and
  // again.
  for (let transactions = 0; transactions < 20; transactions += 1) {
    await vi.advanceTimersByTimeAsync(500);
    queue.add(['busy']);
  }
  const attempts = refreshed.filter((address) => address === 'broken').length;
  expect(attempts).toBeGreaterThanOrEqual(3);
  // The pauses grow.
  expect(attempts).toBeLessThanOrEqual(5);
});

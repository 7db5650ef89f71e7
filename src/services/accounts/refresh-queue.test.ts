import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openTestStorage } from '#/storage/testing';
import { RefreshQueue } from './refresh-queue';

const refreshed: string[] = [];
let end: () => void;

beforeEach(async () => {
  await openTestStorage();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  refreshed.length = 0;
});

/** Each refresh takes until `end`, and a minute's rest follows. */
const createQueue = () =>
  new RefreshQueue('test', async (address) => {
    refreshed.push(address);
    await new Promise<void>((resolve) => (end = resolve));
    return 60_000;
  });

const finish = () => {
  end();
  return vi.advanceTimersByTimeAsync(0);
};

test('whoever waits for one address does not wait for the others', async () => {
  const queue = createQueue();
  const isDone = vi.fn();
  queue.add(['one', 'two', 'three', 'four']);
  void queue.whenDone(['three']).then(isDone);
  await finish();
  expect([refreshed, isDone.mock.calls.length]).toEqual([['one', 'three'], 0]);
  await finish();
  expect([refreshed, isDone.mock.calls.length]).toEqual([['one', 'three', 'two'], 1]);
});

test('what took much rests afterwards, unless there is news that somebody looks for', async () => {
  const queue = createQueue();
  queue.add(['issuer']);
  await finish();
  queue.add(['issuer']);
  await queue.whenDone(['issuer']);
  expect(refreshed).toHaveLength(1);
  queue.endRest(['issuer']);
  queue.add(['issuer']);
  expect(refreshed).toHaveLength(2);
  // The news comes while the former state is still being told.
  queue.endRest(['issuer']);
  await finish();
  queue.add(['issuer']);
  expect(refreshed).toHaveLength(3);
  await finish();
  queue.add(['issuer']);
  await vi.advanceTimersByTimeAsync(59_000);
  expect(refreshed).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(1000);
  expect(refreshed).toHaveLength(4);
});

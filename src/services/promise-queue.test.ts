/*
 * Checks the least-recently-used cache and the promise queue through small runs, in which the test
 * itself decides when and how each task ends.
 */
import { expect, test } from 'vitest';
import { LRUCache } from './lru-cache';
import { PromiseQueue } from './promise-queue';

test('a full cache removes the entry that was read longest ago', () => {
  const cache = new LRUCache<string, number>(2);
  cache.set('a', 1);
  cache.set('b', 2);
  cache.set('b', 3);
  // This read makes b the entry that was read longest ago, so c pushes out b.
  expect(cache.get('a')).toBe(1);
  cache.set('c', 4);
  expect(['a', 'b', 'c'].map((key) => cache.get(key))).toEqual([1, undefined, 4]);
});

test('a queue runs a few tasks at a time, and adds a waiting task only once', async () => {
  const queue = new PromiseQueue(2);
  const started: string[] = [];
  const ends = new Map<string, (failure?: Error) => void>();
  const task = (name: string) => () => {
    started.push(name);
    return new Promise<void>((resolve, reject) => {
      ends.set(name, (failure) => (failure ? reject(failure) : resolve()));
    });
  };
  // The second c is dropped while c waits. The second a is kept, because a has left the queue by
  // starting.
  for (const key of ['a', 'b', 'c', 'c', 'a']) queue.enqueue(key, task(key));
  expect(started).toEqual(['a', 'b']);
  ends.get('a')?.(new Error('fails'));
  await expect.poll(() => started).toEqual(['a', 'b', 'c']);
  ends.get('b')?.();
  await expect.poll(() => started).toEqual(['a', 'b', 'c', 'a']);
});

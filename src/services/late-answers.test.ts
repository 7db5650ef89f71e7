/*
 * Checks with fake timers how long a repeated question waits, depending on when the first answer
 * came and when people ask again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { takeLate } from './late-answers';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const answerAfter = (seconds: number) => () => new Promise((resolve) => setTimeout(resolve, seconds * 1000));

test.each([
  { first: 'is on its way', seconds: 25, pause: 21, wait: 4 },
  { first: 'came too late for them', seconds: 25, pause: 40, wait: 0 },
  { first: 'came too late for them, and long ago', seconds: 25, pause: 90, wait: 25 },
  { first: 'came in time', seconds: 15, pause: 21, wait: 25 },
])('if the first answer $first, people who ask again wait $wait seconds', async ({ first, seconds, pause, wait }) => {
  // `first` is also the question, so no row finds the answer of another. An answer after 25
  // seconds is kept until second 85: at 40 it is there, at 90 it is gone.
  void takeLate(first, answerAfter(seconds));
  await vi.advanceTimersByTimeAsync(pause * 1000);
  const since = Date.now();
  const waited = takeLate(first, answerAfter(25)).then(() => (Date.now() - since) / 1000);
  await vi.advanceTimersByTimeAsync(25_000);
  expect(await waited).toBe(wait);
});

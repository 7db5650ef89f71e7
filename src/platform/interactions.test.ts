/*
 * Moves a fake clock by hand to check when waiting tasks run.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { afterInteractions, begin } from './interactions';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('runs tasks when all interactions have ended', () => {
  const run: string[] = [];
  const [slide, drag] = [begin(), begin()];
  afterInteractions(() => run.push('first'));
  afterInteractions(() => run.push('cancelled')).cancel();
  slide();
  // Ending twice counts once; otherwise `running` would be 0 here although `drag` goes on.
  slide();
  vi.advanceTimersByTime(100);
  expect(run).toEqual([]);

  drag();
  // Ending the last interaction only sets a timer.
  expect(run).toEqual([]);
  vi.advanceTimersByTime(0);
  expect(run).toEqual(['first']);
});

test('a task that starts an interaction delays the next ones, but not for ever', () => {
  const run: string[] = [];
  // Nothing calls the returned end, so the limit of 2000 ms ends it, between 1900 and 2100.
  afterInteractions(begin);
  afterInteractions(() => run.push('next'));
  vi.advanceTimersByTime(1900);
  expect(run).toEqual([]);
  vi.advanceTimersByTime(200);
  expect(run).toEqual(['next']);
});

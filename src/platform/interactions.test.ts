import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { afterInteractions, begin } from './interactions';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('tasks wait until every interaction has ended', () => {
  const run: string[] = [];
  const [slide, drag] = [begin(), begin()];
  afterInteractions(() => run.push('first'));
  afterInteractions(() => run.push('cancelled')).cancel();
  slide();
  slide();
  vi.advanceTimersByTime(100);
  expect(run).toEqual([]);

  drag();
  expect(run).toEqual([]);
  vi.advanceTimersByTime(0);
  expect(run).toEqual(['first']);
});

test('a task that moves something makes the next ones wait, but not for ever', () => {
  const run: string[] = [];
  afterInteractions(begin);
  afterInteractions(() => run.push('next'));
  vi.advanceTimersByTime(1900);
  expect(run).toEqual([]);
  vi.advanceTimersByTime(200);
  expect(run).toEqual(['next']);
});

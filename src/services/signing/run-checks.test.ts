/*
 * Runs four checks of different length on a fake clock and records which questions get through,
 * and in what order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { runChecks } from './run-checks';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('checks may end in any order, but their questions come in the order of the list, up to the first error', async () => {
  const heard: string[] = [];
  const checkAfter = (seconds: number, name: string) => async (ask: (question: string) => Promise<void>) => {
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    if (name === 'refused') throw new Error(name);
    await ask(name);
  };
  const checks = [checkAfter(3, 'first'), checkAfter(2, 'second'), checkAfter(1, 'refused'), checkAfter(0, 'fourth')];
  const end = runChecks<string>(checks, async (question) => void heard.push(question)).catch(({ message }) => message);
  // The first check is also the slowest, so the other results wait until 3 seconds have passed.
  // 'fourth' is ready at once but comes after the refusal, so its question is dropped.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await end).toBe('refused');
  expect(heard).toEqual(['first', 'second']);
});

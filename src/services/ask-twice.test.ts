/*
 * Runs `askTwice` on a fake clock against scripted answers, each given after its own delay. The
 * table covers a success, a failure followed by a good or a failed second attempt, and a failure
 * that `isFinal` declares final. The number of scripted answers is also the expected number of
 * calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { askTwice } from './ask-twice';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Answers after these seconds. An error rejects. */
const after = (seconds: number, answer: unknown) => () =>
  new Promise((resolve, reject) => {
    setTimeout(() => (answer instanceof Error ? reject(answer) : resolve(answer)), seconds * 1000);
  });
const [busy, withdrawn] = [new Error('busy'), new Error('withdrawn')];

test.each([
  ['an answer', [after(7, 'first')], 'first'],
  ['a failure', [after(1, busy), after(1, 'second')], 'second'],
  ['two failures', [after(1, busy), after(1, new Error('still busy'))], 'still busy'],
  ['a refusal', [after(1, withdrawn)], 'withdrawn'],
])('after %s, the result is right', async (_, answers, result) => {
  // A mock records the call before it runs the function, so the first call reads index 0.
  const ask = vi.fn(() => answers[ask.mock.calls.length - 1]?.());
  const outcome = askTwice(ask as () => Promise<unknown>, (failure) => failure === withdrawn);
  const told = vi.fn();
  outcome.then(told, ({ message }) => told(message));
  await vi.advanceTimersByTimeAsync(15_000);
  expect(told.mock.calls).toEqual([[result]]);
  expect(ask).toHaveBeenCalledTimes(answers.length);
});

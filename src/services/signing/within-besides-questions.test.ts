/*
 * Measures the time limit with fake timers, so an hour of thinking takes no real time. Each
 * outcome becomes a text: empty if the answer came, otherwise the message of the failure.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Localize } from '#/base/localize';
import { Interruptions } from '#/services/interruptions';
import { withinBesidesQuestions } from './within-besides-questions';

beforeEach(async () => {
  await Localize.setLocale('en');
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

const after = (seconds: number) => new Promise((resolve) => setTimeout(resolve, seconds * 1000));

test.each<[string, work: () => Promise<unknown>, isInTime: boolean]>([
  ['comes after 10 seconds', () => after(10), true],
  ['comes after a minute', () => after(60), false],
  [
    'comes 10 seconds after people have thought for an hour',
    async () => {
      await after(10);
      const question = Interruptions.addQuestion(() => true);
      await after(3600);
      // The open question has set the silence back to 0, so the last 10 seconds stay below the
      // limit of 20.
      question.remove();
      await after(10);
    },
    true,
  ],
])('an answer that %s', async (_, work, isInTime) => {
  const outcome = withinBesidesQuestions(20, work()).then(
    () => '',
    ({ message }) => message,
  );
  // 3700 seconds cover the longest case, which needs 10 + 3600 + 10 = 3620.
  await vi.advanceTimersByTimeAsync(3_700_000);
  expect(await outcome).toBe(isInTime ? '' : Localize.t('payload.notSignedWithoutAnswer'));
});

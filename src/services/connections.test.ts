/*
 * Tests `Connections` against a simulated browser with five places and a backend whose speed each
 * test chooses. `ask` sends questions through `send`, which waits for a place, and `pass` moves
 * the fake clock. The mocks count what was answered, so a lost or doubled answer shows up.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from './api-error';
import { Connections } from './connections';

/** The number of requests that the browser sends at the same time. */
const PLACES = 5;

/** The seconds that the backend needs for an answer. */
let delay: number;
let busy: number;
let queue: (() => void)[];
let connections: Connections;

// The clock must be faked before anything is sent, because `Connections` reads `Date.now()` as
// well as timers. A new instance forgets which questions were answered before.
beforeEach(() => {
  vi.useFakeTimers();
  busy = 0;
  queue = [];
  connections = new Connections();
});
afterEach(() => void vi.useRealTimers());

/** Waits for a free place, as in a browser. A request that reaches a silent backend never gets an answer. */
async function send(end: AbortSignal): Promise<void> {
  // `delay` is read only after this wait. A request that was queued while the backend was silent
  // is therefore answered if it gets its place after the recovery.
  if (busy >= PLACES) await new Promise<void>((resolve) => queue.push(resolve));
  busy += 1;
  const answer = new Promise<void>((resolve, reject) => {
    end.addEventListener('abort', () => reject(end.reason));
    if (Number.isFinite(delay)) setTimeout(resolve, delay * 1000);
  });
  // An aborted request frees its place too, and the one that has waited longest moves up.
  await answer.finally(() => {
    busy -= 1;
    queue.shift()?.();
  });
}

function ask(count: number, isQuestion = true) {
  const answered = vi.fn();
  for (let request = 0; request < count; request += 1)
    void connections.use(send, new AbortController().signal, isQuestion).then(answered);
  return answered;
}
/**
 * The async variant also lets promise callbacks run between timers, which the chains of repeated
 * requests need.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

// Three lost questions leave two places free, so new answers soon show that the old ones are lost.
// Ten take all five places and fill the queue, so nothing moves until the oldest gives its place
// away.
test.each([3, 10])(
  'when a backend that has lost %i questions works again, all are answered within seconds',
  async (count) => {
    delay = Number.POSITIVE_INFINITY;
    const lost = ask(count);
    await pass(10);
    delay = 0.1;
    const answered = ask(3);
    await pass(10);
    expect([answered, lost].map(({ mock }) => mock.calls.length)).toEqual([3, count]);
  },
);

test('a question that only takes long gets its answer, although others are answered meanwhile', async () => {
  delay = 12;
  const heavy = ask(1);
  await pass(4);
  delay = 0.1;
  const light = ask(1);
  // The light question has already read its delay of 0.1. This one applies to the repetition of
  // the heavy question, which starts at 5 seconds and would take until 17, so the answer at 12
  // comes from the first attempt.
  delay = 12;
  await pass(8);
  expect([heavy, light].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  // The first answer must also end the repetition, or that would keep its place.
  expect(busy).toBe(0);
});

// Three reports and two questions fill exactly five places. Nobody waits, so no question gives its
// connection away in the 12 seconds.
test('a slow backend can answer, and gets each report only once', async () => {
  delay = 12;
  const sent = vi.fn(send);
  const reported = vi.fn();
  for (let report = 0; report < 3; report += 1)
    void connections.use(sent, new AbortController().signal, false).then(reported);
  const answered = ask(2);
  await pass(12);
  expect([answered, reported, sent].map(({ mock }) => mock.calls.length)).toEqual([2, 3, 3]);
  const crowd = ask(10);
  await pass(60);
  expect(crowd).toHaveBeenCalledTimes(10);
});

/** Answers after these seconds. An error rejects. */
const after = (seconds: number, answer: unknown) => () =>
  new Promise((resolve, reject) => {
    setTimeout(() => (answer instanceof Error ? reject(answer) : resolve(answer)), seconds * 1000);
  });
/**
 * Far longer than the 14 seconds that the test below lasts.
 */
const lost = after(1000, '');
/**
 * The first error leaves hope for another attempt. The second refuses the question itself, so it
 * ends the wait at once.
 */
const [broken, expired] = [new ApiError('broken', 500, undefined, 500), new ApiError('expired', 510, undefined, 400)];

test.each([
  ['a lost answer', [lost, after(1, 'second')], 'second'],
  ['a slow answer', [after(12, 'first'), lost], 'first'],
  ['a slow answer, and then a failure', [after(12, 'first'), after(0, broken)], 'first'],
  ['a slow refusal', [after(9, expired), lost], 'expired'],
  ['a lost answer, and then a refusal', [lost, after(1, expired)], 'expired'],
  ['a slow failure', [after(9, broken), after(5, 'second')], 'second'],
  ['two failures', [after(9, broken), after(5, new Error('still busy'))], 'still busy'],
])('after %s, the result of a repeated question is right', async (_, answers, result) => {
  // `calls` already contains the present call, hence the 1 that is subtracted. A third attempt
  // would get no answer in time.
  const attempt = vi.fn(() => answers[attempt.mock.calls.length - 1]?.() ?? lost());
  const told = vi.fn();
  connections.use(attempt, new AbortController().signal, true).then(told, ({ message }) => told(message));
  await pass(4);
  delay = 0.1;
  // Its answer at 4.1 seconds is newer than the question above. That one is repeated when its
  // patience ends at 5 seconds, so the second entry of `answers` starts then.
  ask(1);
  await pass(10);
  expect(told.mock.calls).toEqual([[result]]);
  expect(attempt).toHaveBeenCalledTimes(2);
});

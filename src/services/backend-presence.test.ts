/*
 * Plays a backend on a fake clock and checks what `Presence` makes of lost, slow and failed
 * answers. `delay` sets how long `send` takes, `ask` puts questions and counts their answers, and
 * `pass` moves the time on. The first tests look at when a question is sent again and which
 * attempt decides its result, the last group at the event 'back'. `delay` keeps its value between
 * tests, so a test that uses `send` must set it first.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { AppService } from '#/app/state/app-service';
import { AuthenticationService } from './authentication-service';
import { Presence } from './backend-presence';

/** The number of requests that the browser sends at the same time. */
const PLACES = 5;

/** The seconds that the backend needs for an answer. */
let delay: number;
let busy: number;
let queue: (() => void)[];
let presence: Presence;

beforeEach(() => {
  vi.useFakeTimers();
  busy = 0;
  queue = [];
  presence = new Presence();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const wait = (seconds: number) => new Promise((resolve) => setTimeout(resolve, seconds * 1000));
const forGood = () => new AbortController().signal;

/** Waits for a free place, as in a browser. A request that reaches a silent backend never gets an answer. */
const send = vi.fn(async (end: AbortSignal) => {
  if (busy >= PLACES) await new Promise<void>((resolve) => queue.push(resolve));
  busy += 1;
  // `delay` is read once the request has its place. A later change leaves requests on their way
  // alone, but applies to those still in the queue.
  const answer = new Promise<void>((resolve, reject) => {
    // The signal may have been aborted while the request was in the queue, and then the event
    // would not come any more.
    if (end.aborted) reject(end.reason);
    end.addEventListener('abort', () => reject(end.reason));
    if (Number.isFinite(delay)) setTimeout(resolve, delay * 1000);
  });
  await answer.finally(() => {
    busy -= 1;
    queue.shift()?.();
  });
  return new Response('{}');
});

function ask(count: number) {
  const answered = vi.fn();
  for (let question = 0; question < count; question += 1) presence.ask('', send, forGood()).then(answered);
  return answered;
}

// Three lost questions leave two of the five places free, while ten can take them all, so that new
// ones get through only if places are given up.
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
  // A repeat of the heavy question would also need 12 seconds and end too late. At second 12, only
  // its first attempt can have answered.
  delay = 12;
  await pass(8);
  expect([heavy, light].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('a slow backend can answer, and gets each report only once', async () => {
  delay = 12;
  const reported = vi.fn();
  const report = vi.fn((end: AbortSignal) => send(end));
  for (let count = 0; count < 3; count += 1) presence.send(report, forGood()).then(reported);
  const answered = ask(2);
  await pass(12);
  // Three reports and two questions fill the five places. The reports must not be repeated, even
  // though 12 seconds pass without an answer. The crowd then needs at least two rounds of 12
  // seconds.
  expect([answered, reported, report].map(({ mock }) => mock.calls.length)).toEqual([2, 3, 3]);
  const crowd = ask(10);
  await pass(60);
  expect(crowd).toHaveBeenCalledTimes(10);
});

test('a backend that is always slow soon gets each question only once', async () => {
  delay = 12;
  for (let question = 0; question < 3; question += 1) {
    // Only the last round is judged. In the first, nothing is known yet about the speed of the
    // backend.
    send.mockClear();
    ask(1);
    await pass(15);
  }
  expect(send).toHaveBeenCalledTimes(1);
});

test('after the hours of a sleeping device, a lost question is repeated as soon as before', async () => {
  delay = 1;
  ask(1);
  // Moves the date without running the timers. The answer still takes 1 second, and must not be
  // taken for one that needed eight hours.
  vi.setSystemTime(Date.now() + 8 * 60 * 60_000);
  await pass(1);
  delay = Number.POSITIVE_INFINITY;
  send.mockClear();
  ask(1);
  await pass(9);
  expect(send).toHaveBeenCalledTimes(2);
});

test('a silent backend is asked one question in 8 seconds, however many wait', async () => {
  delay = Number.POSITIVE_INFINITY;
  send.mockClear();
  ask(4);
  await pass(81);
  // Four first attempts, and then one repeat every 8 seconds for all of them together: 10 in 80
  // seconds.
  expect(send).toHaveBeenCalledTimes(4 + 10);
});

test('what is still arriving is not asked for again', async () => {
  const list = vi.fn(async () => {
    const response = new Response();
    // The response is there at once, but its body takes 30 seconds. The other questions are
    // answered every second meanwhile, which must not make this one look lost.
    response.text = () => wait(30).then(() => '{"a":1}');
    return response;
  });
  const told = vi.fn();
  presence.ask('', list, forGood()).then(told);
  delay = 0.1;
  for (let second = 0; second < 30; second += 1) {
    ask(1);
    await pass(1);
  }
  expect(told.mock.calls).toEqual([[{ a: 1 }]]);
  expect(list).toHaveBeenCalledTimes(1);
});

/** Answers after these seconds. */
const after = (seconds: number, status: number, reply: object) => () =>
  wait(seconds).then(() => new Response(JSON.stringify(reply), { status }));
const lost = () => new Promise<never>(() => {});
const fault = (code: number) => ({ error: { code } });

// A refusal with status 400 is a result, like an answer. A failure with status 500 is one only if
// the other attempt fails, too: the slow answer at second 12 beats a second attempt that fails at
// once, and of two failures, the 503 of the second attempt is told.
test.each([
  ['a lost answer', [lost, after(1, 200, { a: 2 })], { a: 2 }],
  ['a slow answer', [after(12, 200, { a: 1 }), lost], { a: 1 }],
  ['a slow answer, and then a failure', [after(12, 200, { a: 1 }), after(0, 500, fault(500))], { a: 1 }],
  ['a slow refusal', [after(9, 400, fault(510)), lost], { code: 510 }],
  ['a lost answer, and then a refusal', [lost, after(1, 400, fault(510))], { code: 510 }],
  ['a slow failure', [after(9, 500, fault(500)), after(5, 200, { a: 2 })], { a: 2 }],
  ['two failures', [after(9, 500, fault(500)), after(5, 500, fault(503))], { code: 503 }],
])('after %s, the result of a repeated question is right', async (_, answers, result) => {
  const attempt = vi.fn(() => answers[attempt.mock.calls.length - 1]?.() ?? lost());
  const told = vi.fn();
  presence.ask('', attempt, forGood()).then(told, told);
  await pass(4);
  delay = 0.1;
  ask(1);
  await pass(10);
  expect(told.mock.calls).toEqual([[expect.objectContaining(result)]]);
  expect(attempt).toHaveBeenCalledTimes(2);
});

describe('what people had to go on without', () => {
  const well = async () => new Response('{}');
  const back = vi.fn();
  // Runs after the outer `beforeEach`, so it listens to the new `presence`. The reset also removes
  // an implementation that a test has given to `back`.
  beforeEach(() => {
    back.mockReset();
    presence.on('back', back);
  });

  test.each<[string, (end: AbortSignal) => Promise<Response>]>([
    ["can't be reached", () => Promise.reject(new Error('refused'))],
    ['is silent', send],
    ['has only its gateway left', async () => new Response('Bad gateway', { status: 502 })],
  ])('is asked for ever more rarely if the backend %s, and "back" is told once', async (_, failing) => {
    delay = Number.POSITIVE_INFINITY;
    const question = vi.fn(failing);
    const end = new AbortController();
    for (const kind of ['a', 'b', 'c']) presence.ask(kind, question, end.signal).catch(() => {});
    await pass(100);
    // The askers give up here, but what they lacked is still asked for. The pauses have to grow: 3
    // to 14 requests in 600 seconds for all three kinds together are one in about 43 to 200
    // seconds.
    end.abort();
    await pass(300);
    question.mockClear();
    await pass(600);
    expect(question.mock.calls.length).toBeGreaterThan(2);
    expect(question.mock.calls.length).toBeLessThan(15);
    expect(back).not.toHaveBeenCalled();
    question.mockImplementation(well);
    await pass(140);
    expect(back).toHaveBeenCalledTimes(1);
    question.mockClear();
    await pass(600);
    expect(question).not.toHaveBeenCalled();
  });

  test('is there soon after a short absence, also if one question is never answered', async () => {
    const broken = async () => new Response('', { status: 502 });
    const question = vi.fn(broken);
    for (const [kind, send] of Object.entries({ a: broken, b: question }))
      presence.ask(kind, send, forGood()).catch(() => {});
    await pass(3);
    question.mockImplementation(well);
    await pass(10);
    expect(back).toHaveBeenCalledTimes(1);
  });

  test.each<[string, absence: number, isBack: boolean]>([
    ['after a short absence', 4, false],
    ['when people return after a long one', 100, true],
  ])('is there within seconds %s, although an attempt was lost', async (_, absence, isBack) => {
    delay = Number.POSITIVE_INFINITY;
    const question = vi.fn<() => Promise<Response>>(lost).mockResolvedValueOnce(new Response('', { status: 502 }));
    presence.ask('', question, forGood()).catch(() => {});
    await pass(absence);
    expect(question.mock.calls.length).toBeGreaterThan(1);
    question.mockImplementation(well);
    if (isBack) void presence.askAnew();
    await pass(isBack ? 1 : 15);
    expect(back).toHaveBeenCalledTimes(1);
  });

  test.each<[string, (question: () => Promise<Response>) => void]>([
    ['people return', () => void presence.askAnew()],
    ['something else is missing, too', (question) => void presence.ask('b', question, forGood()).catch(() => {})],
  ])('is there within seconds after a long absence if %s, although the first attempt fails', async (_, act) => {
    let status = 502;
    const question = async () => new Response('{}', { status });
    presence.ask('a', question, forGood()).catch(() => {});
    await pass(600);
    act(question);
    // The first new attempt still meets status 502. To tell 'back' within 5 more seconds, the
    // pauses must be short again after the 600 seconds in which they grew.
    await pass(1);
    status = 200;
    await pass(5);
    expect(back).toHaveBeenCalledTimes(1);
  });

  test('is there within seconds if it is something else that fails just after the return of the backend', async () => {
    let status = 502;
    const question = async () => new Response('{}', { status });
    presence.ask('a', question, forGood()).catch(() => {});
    await pass(600);
    status = 200;
    await pass(80);
    // `ask` calls the question at once, so 'b' meets 502 although the status changes back right
    // after it.
    status = 502;
    presence.ask('b', question, forGood()).catch(() => {});
    status = 200;
    await pass(5);
    expect(back).toHaveBeenCalledTimes(2);
  });

  test('is there with the first late answer of a slow backend, and only once', async () => {
    // The first attempt fails at once and the others take 12 seconds. For 'back' by second 16, the
    // next one must therefore begin within 4 seconds.
    const question = vi.fn(after(12, 200, {})).mockResolvedValueOnce(new Response('', { status: 502 }));
    presence.ask('', question, forGood()).catch(() => {});
    await pass(16);
    expect(back).toHaveBeenCalledTimes(1);
    await pass(60);
    expect(back).toHaveBeenCalledTimes(1);
  });

  test('is no reason for ever new questions if the backend answers only every second one', async () => {
    let count = 0;
    const question = async () => new Response('{}', { status: ++count % 2 ? 502 : 200 });
    const show = () => void presence.ask('', question, forGood()).catch(() => {});
    // Each 'back' puts a new question, which fails and succeeds when it is repeated. Fewer than 40
    // requests in 600 seconds are fewer than 20 such rounds, so the pauses can't begin with a few
    // seconds again after each return.
    back.mockImplementation(show);
    show();
    await pass(600);
    expect(count).toBeLessThan(40);
  });

  test.each<[string, () => unknown]>([
    ['hidden', () => vi.spyOn(AppService, 'currentAppState', 'get').mockReturnValue('Inactive')],
    ['locked', () => vi.spyOn(AuthenticationService, 'getLockStatus').mockReturnValue('LOCKED')],
  ])('is asked for as soon as people return, and not while the app is %s', async (_, leave) => {
    const question = vi.fn(async () => new Response('', { status: 502 }));
    presence.ask('', question, forGood()).catch(() => {});
    leave();
    await pass(600);
    expect(question).toHaveBeenCalledTimes(1);
    // Ends the absence by removing the spy that `leave` has set. No time passes afterwards, so
    // `askAnew` must ask and tell 'back' before it resolves.
    vi.restoreAllMocks();
    question.mockImplementation(well);
    await presence.askAnew();
    expect(back).toHaveBeenCalledTimes(1);
  });

  test('is nothing if the backend has refused the question', async () => {
    const refuse = vi.fn(async () => new Response('{"error":{"code":510}}', { status: 400 }));
    // A refusal is an answer, so nothing is missing and nothing is asked for again.
    presence.ask('', refuse, forGood()).catch(() => {});
    await pass(600);
    expect(refuse).toHaveBeenCalledTimes(1);
  });
});

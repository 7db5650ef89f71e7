/*
 * Runs the shared card sessions against a mocked reader and fake timers, and checks after each
 * step whose session the reader holds. The mocks record the `attestationMode` of the last start,
 * so here it serves as the session's name. `beforeEach` doesn't empty the module's own set of
 * wanted sessions, so each test has to close all that it opens.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { askCard, TangemSdk } from '#/base/card';
import { openCardSession } from './card-session';

/** The options of the session that the reader has at the moment. */
let present: string | undefined;

beforeEach(() => {
  vi.useFakeTimers();
  present = undefined;
  vi.spyOn(TangemSdk, 'startSession').mockImplementation(async ({ attestationMode } = {}) => {
    present = attestationMode;
  });
  vi.spyOn(TangemSdk, 'stopSession').mockImplementation(async () => {
    present = undefined;
  });
});

const open = (name: string) => openCardSession({ attestationMode: name });

test('after a signature on top of it, a screen gets its session back, and closes it when it closes', async () => {
  const closeScreen = open('screen');
  const closeSignature = open('signature');
  let finish = () => {};
  const card = askCard(() => new Promise<void>((resolve) => (finish = resolve)));
  // The delay has no effect here, because the screen still wants its session: the switch waits for
  // the card, even after 20 seconds.
  closeSignature(10_000);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(present).toBe('signature');
  finish();
  await card;
  await vi.advanceTimersByTimeAsync(0);
  expect(present).toBe('screen');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(present).toBe('screen');
  closeScreen();
  await vi.advanceTimersByTimeAsync(0);
  expect(present).toBeUndefined();
});

test("the last session stays open for a while, but doesn't close a newer one", async () => {
  open('first')(5000);
  await vi.advanceTimersByTimeAsync(4000);
  expect(present).toBe('first');
  const close = open('second');
  // The timer of the first session fires 1000 ms into this step and must find that it's no longer
  // the present one.
  await vi.advanceTimersByTimeAsync(5000);
  expect(present).toBe('second');
  close(5000);
  await vi.advanceTimersByTimeAsync(5000);
  expect(present).toBeUndefined();
});

test('a screen that closes first leaves the session to the signature on top of it', async () => {
  const closeScreen = open('screen');
  const closeSignature = open('signature');
  closeScreen();
  await vi.advanceTimersByTimeAsync(1000);
  expect(present).toBe('signature');
  closeSignature(5000);
  await vi.advanceTimersByTimeAsync(5000);
  expect(present).toBeUndefined();
});

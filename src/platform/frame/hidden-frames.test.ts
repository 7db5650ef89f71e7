/*
 * Follows one frame callback through a fake page that is hidden at different moments: first the
 * timers run, then the owed frame is drawn by hand.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { keepFramesComing } from './hidden-frames';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['comes once in a visible page', 'never', 1],
  ['comes once in a hidden page', 'before', 1],
  ['comes once if the page is hidden meanwhile', 'after', 1],
  ['does not come if it was cancelled', 'cancelled', 0],
])('a frame %s', (_, hidden, calls) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const drawn: (() => void)[] = [];
  const page = Object.assign(new EventTarget(), { hidden: false });
  const hide = () => {
    page.hidden = true;
    page.dispatchEvent(new Event('visibilitychange'));
  };
  vi.stubGlobal('document', page);
  // `push` returns the new length, so the first frame gets the id 1.
  vi.stubGlobal('window', { requestAnimationFrame: (draw: () => void) => drawn.push(draw) });
  // Comes after the stubs, because it binds `requestAnimationFrame` and adds its listener at once.
  keepFramesComing();

  const callback = vi.fn();
  if (hidden === 'before') hide();
  const id = window.requestAnimationFrame(callback);
  if (hidden === 'after') hide();
  if (hidden === 'cancelled') window.cancelAnimationFrame(id);
  vi.runAllTimers();
  expect(callback).toHaveBeenCalledTimes(page.hidden ? 1 : 0);
  // The browser draws the frames that it owes as soon as the page is visible again.
  for (const draw of drawn) draw();
  // A callback that a timer has run is no longer waiting, so drawing adds no second call.
  expect(callback).toHaveBeenCalledTimes(calls);
});

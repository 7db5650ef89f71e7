/*
 * Runs the guard against a fake document and a fake clock. The set `above` stands for the body, so
 * its size tells whether taps are still caught.
 */
import { expect, test, vi } from 'vitest';
import { guardTaps } from './tap-guard';

test('catches taps until there has been none for half a second', () => {
  vi.useFakeTimers();
  const above = new Set<EventTarget>();
  const createElement = () => {
    const element = new EventTarget();
    return Object.assign(element, { style: {}, remove: () => above.delete(element) });
  };
  vi.stubGlobal('document', { createElement, body: { append: (element: EventTarget) => above.add(element) } });

  guardTaps();
  // Five taps 400 ms apart last 2000 ms, four times the pause, so the guard only survives if each
  // tap restarts the timer.
  for (let taps = 0; taps < 5; taps++) {
    vi.advanceTimersByTime(400);
    for (const glass of above) glass.dispatchEvent(new Event('click'));
    expect(above.size).toBe(1);
  }
  vi.advanceTimersByTime(500);
  expect(above.size).toBe(0);

  guardTaps()();
  expect(above.size).toBe(0);
});

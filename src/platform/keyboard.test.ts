/*
 * A fake `navigator.virtualKeyboard` drives the events here, and the test sets its height by hand.
 * The stubs must exist before the first `addListener`, which looks for that object and begins to
 * watch it.
 */
import { expect, test, vi } from 'vitest';
import { Keyboard } from './keyboard';

test('tells once when the keyboard covers the page, and once when it closes', () => {
  const keyboard = Object.assign(new EventTarget(), { overlaysContent: false, boundingRect: { height: 0 } });
  vi.stubGlobal('navigator', { virtualKeyboard: keyboard });
  vi.stubGlobal('innerHeight', 844);
  vi.stubGlobal('window', globalThis);

  const seen: unknown[] = [];
  Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) => seen.push(endCoordinates));
  const hidden = Keyboard.addListener('keyboardWillHide', () => seen.push('hidden'));
  // The second 0 adds nothing, because the height was already 0. `screenY` is what stays
  // uncovered: 844 - 300 = 544.
  for (const height of [300, 0, 0, 320]) {
    keyboard.boundingRect.height = height;
    keyboard.dispatchEvent(new Event('geometrychange'));
  }
  hidden.remove();
  keyboard.boundingRect.height = 0;
  keyboard.dispatchEvent(new Event('geometrychange'));

  expect(keyboard.overlaysContent).toBe(true);
  expect(seen).toEqual([{ height: 300, screenY: 544 }, 'hidden', { height: 320, screenY: 524 }]);
});

/**
 * Stops keys that were meant for the element that had the focus a moment ago.
 */
import { isField, isTyped } from '#/platform/key-presses';

/** The milliseconds without a key after which people begin a new text. */
const lull = 800;

/** The last letter: the element that had the focus, the time, and whether the letter had no effect. */
let last: { place: Element | null; time: number; isLost: boolean } | undefined;

/**
 * Returns `true` if the key belongs to a text that was begun in another element. Without its beginning, a tag or a
 * passcode would be wrong. The space between two words would answer an alert that has just appeared.
 */
function isRest(event: KeyboardEvent): boolean {
  const focused = document.activeElement;
  if (!last || focused === last.place || event.timeStamp - last.time >= lull) return false;
  return last.isLost || focused?.closest('[data-alert]') != null;
}

function stopRest(event: KeyboardEvent): void {
  const isReturn = event.key === 'Enter';
  if (last && (isReturn || isTyped(event)) && isRest(event)) {
    event.preventDefault();
    event.stopImmediatePropagation();
    last.time = event.timeStamp;
  }
  // If people hold the return key too long, it would also answer the question that it has opened.
  if (isReturn && event.repeat && !isField(document.activeElement)) event.preventDefault();
  if (isReturn || event.key === 'Tab') forget();
}

const forget = () => {
  last = undefined;
};

function keepLast(event: KeyboardEvent): void {
  // The space bar also presses buttons, so it doesn't count as text.
  if (!isTyped(event) || event.key === ' ') return;
  const place = document.activeElement;
  last = { place, time: event.timeStamp, isLost: !event.defaultPrevented && !isField(place) };
}

/** Starts to stop such keys. Call it only once, and before any other code listens to keys. */
export function stopStrayKeys(): void {
  document.addEventListener('keydown', stopRest, { capture: true });
  document.addEventListener('pointerdown', forget, { capture: true });
  // Listens after all others, because a keypad may use the digits wherever the focus is.
  window.addEventListener('keydown', keepLast);
}

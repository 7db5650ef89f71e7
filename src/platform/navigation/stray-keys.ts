/**
 * Keys that were meant for what had the focus a moment ago.
 */
import { isField, isTyped } from '#/platform/key-presses';

/** Milliseconds without a key, after which whoever types has begun anew. */
const lull = 800;

/** Where the last letter came, when, and whether it reached nobody. */
let last: { place: Element | null; time: number; isLost: boolean } | undefined;

/**
 * Whether the key belongs to a text that was begun elsewhere. Without its beginning, a tag would be another one, and a passcode
 * a wrong one. Between two words, the space bar would answer an alert that has just come up.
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
  // Held too long, it would answer the question that it led to.
  if (isReturn && event.repeat && !isField(document.activeElement)) event.preventDefault();
  if (isReturn || event.key === 'Tab') forget();
}

const forget = () => {
  last = undefined;
};

function keepLast(event: KeyboardEvent): void {
  // The space bar presses what isn't a field.
  if (!isTyped(event) || event.key === ' ') return;
  const place = document.activeElement;
  last = { place, time: event.timeStamp, isLost: !event.defaultPrevented && !isField(place) };
}

/** Called once, before anybody else listens to keys. */
export function stopStrayKeys(): void {
  document.addEventListener('keydown', stopRest, { capture: true });
  document.addEventListener('pointerdown', forget, { capture: true });
  // After all others: a keypad takes its digits wherever the focus is.
  window.addEventListener('keydown', keepLast);
}

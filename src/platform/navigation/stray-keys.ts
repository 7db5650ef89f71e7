/**
 * Keys that were meant for what had the focus a moment ago.
 */
import { isField, isTyped } from '#/platform/key-presses';

/** Milliseconds without a key, after which whoever types has begun anew. */
const lull = 800;

/** Where the last letter came that reached nobody, and when. */
let lost: { place: Element | null; time: number } | undefined;

/** Without its beginning, a tag would be another one, and a passcode a wrong one. */
function stopRest(event: KeyboardEvent): void {
  const isReturn = event.key === 'Enter';
  const isRest = lost && event.timeStamp - lost.time < lull && document.activeElement !== lost.place;
  if (lost && isRest && (isReturn || isTyped(event))) {
    event.preventDefault();
    event.stopImmediatePropagation();
    lost.time = event.timeStamp;
  }
  // Held too long, it would answer the question that it led to.
  if (isReturn && event.repeat && !isField(document.activeElement)) event.preventDefault();
  if (isReturn || event.key === 'Tab') forget();
}

const forget = () => {
  lost = undefined;
};

function keepLost(event: KeyboardEvent): void {
  if (!isTyped(event)) return;
  const place = document.activeElement;
  // The space bar presses what isn't a field.
  const isTaken = event.defaultPrevented || isField(place) || event.key === ' ';
  lost = isTaken ? undefined : { place, time: event.timeStamp };
}

/** Called once, before anybody else listens to keys. */
export function stopStrayKeys(): void {
  document.addEventListener('keydown', stopRest, { capture: true });
  document.addEventListener('pointerdown', forget, { capture: true });
  // After all others: a keypad takes its digits wherever the focus is.
  window.addEventListener('keydown', keepLost);
}

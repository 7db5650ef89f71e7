/**
 * Stops keys that were meant for something else than what has the focus now, for example for a field that a question has
 * just covered. Keeps the digits of a passcode that people begin to type before its keypad appears.
 */
import { isField, isTyped } from '#/platform/key-presses';
import { isNewHeir } from './elements';
import { holdBack, lull, rememberPress } from './unread';

/** The last letter: the element that had the focus, the time, and whether the letter had no effect. */
let last: { place: Element | null; time: number; isLost: boolean } | undefined;

/** What people have typed for the keypad that their slide opens. `undefined` if no such keypad is about to appear. */
let early: { digits: string } | undefined;

/**
 * Returns `true` if the key belongs to a text that was begun in another element. Without its beginning, a tag or a
 * passcode would be wrong. The space between two words would answer an alert that has just appeared.
 */
function isRest(event: KeyboardEvent, focused: Element | null): boolean {
  if (!last || focused === last.place || event.timeStamp - last.time >= lull) return false;
  const isKept = early !== undefined && !isField(focused);
  return (last.isLost && !isKept) || focused?.closest('[data-alert]') != null;
}

function stopStray(event: KeyboardEvent): void {
  const { key, timeStamp } = event;
  const focused = document.activeElement;
  const isReturn = key === 'Enter';
  const isText = isTyped(event);
  // People who type into the field of a question have seen it.
  const isInUse = isField(focused) && (isText || last?.place === focused);
  if (isReturn || isText) rememberPress(timeStamp);
  // Many people press twice. The first press may have removed the button, and the second would press the next one.
  const isSecond = (isReturn || key === ' ') && !isField(focused) && isNewHeir(focused);
  const isStray = (isReturn || isText) && (isSecond || (!isInUse && holdBack()) || isRest(event, focused));
  if (isStray) {
    event.preventDefault();
    event.stopImmediatePropagation();
    // People who press the space bar again and again want to press the button.
    if (last && key !== ' ') last.time = timeStamp;
  }
  // If people hold the return key too long, it would also press what it has opened.
  if (isReturn && event.repeat && !isField(focused)) event.preventDefault();
  if (isReturn || key === 'Tab') last = undefined;
  // People who answer a question type the whole passcode after it.
  const isAnswer = (isReturn || key === ' ') && focused?.closest('[role="dialog"]');
  if (isStray || isAnswer) dropDigits();
}

function keepLast(event: KeyboardEvent): void {
  const { key } = event;
  // The space bar also presses buttons, so it doesn't count as text.
  if (!isTyped(event) || key === ' ') return;
  const place = document.activeElement;
  const isLost = !event.defaultPrevented && !isField(place);
  last = { place, time: event.timeStamp, isLost };
  if (!early || !isLost || event.repeat) return;
  if (key === 'Backspace') early.digits = early.digits.slice(0, -1);
  else if (/\p{Nd}/u.test(key)) early.digits += key;
}

function dropDigits(): void {
  if (early) early.digits = '';
}

/**
 * Starts to keep the digits that people type before the keypad appears. Call the returned function when it can't appear
 * any more.
 */
export function keepEarlyDigits(): () => void {
  const mine = { digits: '' };
  early = mine;
  return () => {
    if (early === mine) early = undefined;
  };
}

/** Returns what people have typed so far. The keypad that calls this also gets the rest. */
export function takeEarlyDigits(): string {
  const { digits } = early ?? { digits: '' };
  if (early) last = undefined;
  early = undefined;
  return digits;
}

/** Starts to stop such keys. Call it only once, and before any other code listens to keys. */
export function stopStrayKeys(): void {
  document.addEventListener('keydown', stopStray, { capture: true });
  document.addEventListener(
    'pointerdown',
    () => {
      last = undefined;
      dropDigits();
    },
    { capture: true },
  );
  // Listens after all others, because a keypad may use the digits wherever the focus is.
  window.addEventListener('keydown', keepLast);
}

/**
 * Clicks that were meant for what lay under the finger a moment ago: many people click everything twice, and the first click
 * may have brought another screen, another step or another row to that place.
 */

/** The longest time between the two halves of a double click, in milliseconds. */
const pause = 500;

/** How far the second half may miss the first, in points. Neighbours that people press in a row are farther apart. */
const reach = 20;

/** What can be pressed, or else the screen or dialog around it. */
const places = 'a, button, input, label, textarea, [tabindex]';

/** The second half would turn it back. */
const turnedOver = '[role="switch"], [type="checkbox"]';

interface Press {
  place: Element | null;
  x: number;
  y: number;
  /** When it ended. A finger that has moved away, to slide or scroll something, has clicked nothing: `never`. */
  end: number;
}

const never = Number.NEGATIVE_INFINITY;

const isNear = ({ clientX, clientY }: PointerEvent, { x, y }: Press) => Math.hypot(clientX - x, clientY - y) < reach;

/** Whether the second half of a double click presses what the first has pressed, and may do so once more. */
const isRepeated = ({ place }: Press, first: Press) => place?.contains(first.place) && !place.matches(turnedOver);

const isGone = ({ place }: Press) => place !== null && (!place.isConnected || place.closest('[inert]') !== null);

/** A press counts only on what was there when it began, and the second half of a double click when its first half did. */
export function stopStrayClicks(): void {
  let last: Press = { place: null, x: 0, y: 0, end: 0 };
  let first = last;
  let isStray = false;

  const begin = (event: PointerEvent) => {
    const { target, clientX: x, clientY: y, timeStamp } = event;
    first = last;
    last = { place: target instanceof Element ? target.closest(places) : null, x, y, end: never };
    isStray = timeStamp - first.end < pause && isNear(event, first) && !isRepeated(last, first);
    // Some controls act as soon as a finger comes down.
    if (isStray) event.stopPropagation();
  };
  const end = (event: PointerEvent) => {
    last.end = event.type === 'pointerup' && isNear(event, last) ? event.timeStamp : never;
  };
  const click = (event: MouseEvent) => {
    // Keys and scripts click without a pointer.
    if (event.detail === 0) return;
    // The browser counts also where the first half was in a page within this one, and as slowly as its user has set it.
    const isCounted = event.detail > 1 && first.end !== never && !isRepeated(last, first);
    if (!isStray && !isCounted && !isGone(last)) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  const capture = { capture: true };
  document.addEventListener('pointerdown', begin, capture);
  document.addEventListener('pointerup', end, capture);
  document.addEventListener('pointercancel', end, capture);
  // It would give a field the focus, or select a word.
  document.addEventListener('mousedown', (event) => isStray && event.preventDefault(), capture);
  document.addEventListener('click', click, capture);
}

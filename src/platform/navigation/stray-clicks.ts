/**
 * Clicks that were meant for what lay under the finger a moment ago: many people click everything twice, and the first click
 * may have brought another screen, another step or another row to that place.
 */

/** The usual time between the two halves of a double click, in milliseconds, and the longest that people can set. */
const pause = 500;
const longestPause = 1000;

/** Nobody is quicker to see what has come. Whoever has waited for it may have lost patience in the same moment. */
const glance = 200;

/** How far the second half may miss the first, in points. */
const reach = 20;

/** What can be pressed, or else the screen or dialog around it. */
const places = 'a, button, input, label, textarea, [tabindex]';

/** The second half would turn it back. */
const turnedOver = '[role="switch"], [type="checkbox"]';

interface Press {
  place: Element | null;
  x: number;
  y: number;
}

const placeOf = (target: EventTarget | null) => (target instanceof Element ? target.closest(places) : null);

const pressOf = ({ target, clientX: x, clientY: y }: PointerEvent): Press => ({ place: placeOf(target), x, y });

const areNear = (one: Press, other: Press) => Math.hypot(one.x - other.x, one.y - other.y) < reach;

/** Whether something else lies there by now. Neighbours that people press in a row stay where they are. */
const hasMadeWay = ({ place, x, y }: Press) => placeOf(document.elementFromPoint(x, y)) !== place;

const isGone = ({ place }: Press) => place !== null && (!place.isConnected || place.closest('[inert]') !== null);

/** A press counts only on what was there when it began, and the second half of a double click when its first half did. */
export function stopStrayClicks(): void {
  let last: Press = { place: null, x: 0, y: 0 };
  const never = Number.NEGATIVE_INFINITY;
  let start = never;
  /** A finger that has moved away, to slide or scroll something, has clicked nothing: `never`. */
  let end = 0;
  /** When what it had pressed went. */
  let left = never;
  let isStray = false;
  let isSecond = false;

  const begin = (event: PointerEvent) => {
    const { timeStamp } = event;
    const first = last;
    last = pressOf(event);
    const isTurnedBack = last.place === first.place && last.place?.matches(turnedOver);
    // Some click three times: what comes after a stray one is no better.
    const isLate = areNear(last, first) && (isStray || isTurnedBack || hasMadeWay(first));
    // If there was a first half all the same, it was in a page within this one.
    const isAlone = timeStamp - start > longestPause;
    isSecond = end !== never && (isLate || isAlone);
    isStray = isSecond && isLate && timeStamp < Math.max(end + pause, left + glance);
    [start, end] = [timeStamp, never];
    if (!isStray) left = never;
    // Some controls act as soon as a finger comes down.
    else event.stopPropagation();
  };
  const finish = (event: PointerEvent) => {
    end = event.type === 'pointerup' && areNear(pressOf(event), last) ? event.timeStamp : never;
  };
  const pressMouse = (event: MouseEvent) => {
    // The browser counts as slowly as its user has set it.
    isStray ||= isSecond && event.detail > 1;
    // It would give a field the focus, or select a word.
    if (isStray) event.preventDefault();
  };
  const click = (event: MouseEvent) => {
    // Keys and scripts click without a pointer.
    if (event.detail === 0 || !(isStray || isGone(last))) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  const notice = () => {
    if (left === never && isGone(last)) left = performance.now();
  };
  new MutationObserver(notice).observe(document, { subtree: true, childList: true, attributeFilter: ['inert'] });
  const capture = { capture: true };
  document.addEventListener('pointerdown', begin, capture);
  document.addEventListener('pointerup', finish, capture);
  document.addEventListener('pointercancel', finish, capture);
  document.addEventListener('mousedown', pressMouse, capture);
  document.addEventListener('click', click, capture);
}

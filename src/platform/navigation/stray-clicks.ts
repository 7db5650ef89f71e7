/**
 * Stops clicks that were meant for something else than what is under the finger now. Many people click everything
 * twice, and the first click may have brought another screen, step or row to that place. Others are still typing digits
 * when a question appears above the keypad.
 */
import { holdBack, rememberPress } from './unread';

/**
 * The milliseconds between the two halves of a usual double click, and the longest time that people can choose in their
 * system.
 */
const pause = 500;
const longestPause = 900;

/**
 * The milliseconds that people need at least to notice something new. Someone who has waited for it may lose patience
 * and click just when it appears.
 */
const glance = 200;

/** The largest distance between the two halves of a double click, in points. */
const reach = 20;

/** Matches everything that people can press, and the screens and dialogs around it. */
const places = 'a, button, input, label, textarea, [tabindex]';

/** Matches controls that the second half of a double click would turn back. */
const toggles = '[role="switch"], [type="checkbox"]';

interface Press {
  place: Element | null;
  x: number;
  y: number;
}

const placeOf = (target: EventTarget | null) => (target instanceof Element ? target.closest(places) : null);

const pressOf = ({ target, clientX: x, clientY: y }: PointerEvent): Press => ({ place: placeOf(target), x, y });

const areNear = (one: Press, other: Press) => Math.hypot(one.x - other.x, one.y - other.y) < reach;

/**
 * Returns `true` if something else is in that place by now. Controls that people press one after another stay in their
 * places.
 */
const isReplaced = ({ place, x, y }: Press) => placeOf(document.elementFromPoint(x, y)) !== place;

const isGone = ({ place }: Press) => place !== null && (!place.isConnected || place.closest('[inert]') !== null);

/**
 * Starts to stop such clicks. A press only counts if its target was already there when the press began. Of a double or
 * triple click, only the first counts if it has changed what is in that place.
 */
export function stopStrayClicks(): void {
  let last: Press = { place: null, x: 0, y: 0 };
  const never = Number.NEGATIVE_INFINITY;
  let start = never;
  /**
   * The time when the last press ended. It is `never` if the finger has moved away to slide or scroll, because that is
   * no click.
   */
  let end = 0;
  /** The start of the last press that counted. People who go on pressing for longer than a triple click mean it. */
  let counted = never;
  /** The time when the pressed element went away. */
  let left = never;
  let isStray = false;
  let isSecond = false;

  const begin = (event: PointerEvent) => {
    const { timeStamp } = event;
    const first = last;
    last = pressOf(event);
    const isTurnedBack = last.place === first.place && last.place?.matches(toggles);
    // Some people click three times. A click that follows a stray click is stray, too.
    const isLate = end !== never && areNear(last, first) && (isStray || isTurnedBack || isReplaced(first));
    // This press comes too late for a double click. If the browser still counts it as the second half, the first half
    // was in a web page that hasn't reported it.
    const isAlone = end !== never && timeStamp - start > longestPause;
    rememberPress(timeStamp);
    const isTooEarly = holdBack();
    if (isAlone && !isTooEarly) counted = timeStamp;
    isSecond = (isLate || isAlone) && timeStamp < counted + longestPause;
    const isQuick = (isSecond && timeStamp < end + pause) || timeStamp < left + glance;
    isStray = isTooEarly || (isLate && isQuick);
    [start, end] = [timeStamp, never];
    if (!isStray) left = never;
    // Some controls act as soon as a finger comes down.
    else event.stopPropagation();
  };
  const finish = (event: PointerEvent) => {
    end = event.type === 'pointerup' && areNear(pressOf(event), last) ? event.timeStamp : never;
    if (!isStray) counted = start;
  };
  const pressMouse = (event: MouseEvent) => {
    // The browser knows the speed of double clicks that people have chosen.
    isStray ||= isSecond && event.detail > 1;
    // Otherwise the press would give a field the focus, or select a word.
    if (isStray) event.preventDefault();
  };
  const click = (event: MouseEvent) => {
    // Keys and scripts cause clicks without a pointer.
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
  // How long a new question waits depends on how people press when it comes.
  document.addEventListener('animationstart', ({ animationName }) => animationName === 'unread' && holdBack());
}

/**
 * Scrolls the window to everything that opens or gets the focus. This is needed when the phone is larger than the
 * window, because the page is enlarged or the window is low.
 */
import { frames, headings } from '#/platform/headings';
import { afterInteractions } from '#/platform/interactions';
import { isField } from '#/platform/key-presses';

/** In milliseconds and points. An element that moves less than `little` during `pause` has nearly arrived. */
const pause = 100;
const little = 5;
/** The points between an element and the edge of the window. */
const air = 12;
/** The points that are shown above a field and to its left, because its label stands there. */
const question = 60;

const seen = new WeakSet<Element>();
let focused: Element | undefined;
let isPressing = false;

/** Resolves when the element no longer slides or grows. A sheet waits below the screen before it rises. */
async function stillness(element: Element): Promise<void> {
  const isBelow = ({ top }: DOMRect) => top >= (document.getElementById('root')?.getBoundingClientRect().bottom ?? 0);
  let before: DOMRect;
  let now = element.getBoundingClientRect();
  do {
    before = now;
    await new Promise((resolve) => setTimeout(resolve, pause));
    await new Promise<void>((resolve) => afterInteractions(resolve));
    now = element.getBoundingClientRect();
  } while (element.isConnected && (isBelow(now) || Math.hypot(now.left - before.left, now.top - before.top) > little));
}

/**
 * Scrolls the window as little as possible, so that everything from `first` to `last` can be seen. If that is too much
 * for the window, shows its start.
 */
function show(first: Element, last = first, before = air): void {
  const screen = window.frameElement;
  const scroller = screen?.closest('main') ?? document.body;
  const frame = screen?.getBoundingClientRect() ?? { left: 0, top: 0, width: innerWidth };
  const scale = frame.width / innerWidth;
  const { left, top, right } = first.getBoundingClientRect();
  const { bottom } = last.getBoundingClientRect();
  const distance = (start: number, end: number, room: number) => Math.min(Math.max(end + air - room, 0), start);
  const { scrollLeft, scrollTop, clientWidth, clientHeight } = scroller;
  // After `scrollBy`, WebKit draws an enlarged page in the wrong place.
  scroller.scrollTo(
    scrollLeft + distance(frame.left + scale * left - before, frame.left + scale * right, clientWidth),
    scrollTop + distance(frame.top + scale * top - before, frame.top + scale * bottom, clientHeight),
  );
}

/** Returns the height of what is scrolled out of the window at the top of the screen, in points. */
export function heightAbove(): number {
  const screen = (window.frameElement ?? document.getElementById('root')) as HTMLElement | null;
  // A notice may have replaced the app.
  if (!screen) return 0;
  const { top, width } = screen.getBoundingClientRect();
  // The phone around the frame may be enlarged.
  return Math.max((-top * screen.offsetWidth) / width, 0);
}

async function follow(target: Element): Promise<void> {
  const place = target.closest(frames) ?? target;
  await stillness(place);
  // Another element has got the focus meanwhile.
  if (focused !== target) return;
  if (!seen.has(place)) {
    seen.add(place);
    show(place);
    // If the place is larger than the window, its title must be in sight. Some dialogs begin with their buttons.
    const title = place.querySelector(place.matches('main') ? headings : `${headings}, button, [role="button"]`);
    if (title) show(title, place);
  }
  if (target !== place) show(target, target, isField(target) ? question : air);
}

/** Starts to follow the focus. Call it only once. */
export function followSight(): void {
  const press = ({ type }: Event) => {
    isPressing = type === 'pointerdown';
  };
  for (const type of ['pointerdown', 'pointerup', 'pointercancel']) addEventListener(type, press, { capture: true });
  document.addEventListener('focusin', ({ target }) => {
    // When people come back from another window, the page stays as it was.
    if (!(target instanceof Element) || target === focused) return;
    focused = target;
    // People already see what they press.
    if (!isPressing) void follow(target);
  });
}

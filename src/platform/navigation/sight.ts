/**
 * On an enlarged page, or in a low window, the phone is larger than the window around it. The window then goes along to what
 * opens, and to what the app gives the focus to.
 */
import { afterInteractions } from '#/platform/interactions';
import { isField } from '#/platform/key-presses';

const places = 'main, [role="dialog"]';
const headings = 'h1, h2, h3, [role="heading"]';

/** Milliseconds, and points: what moves less in that time is nearly there. */
const pause = 100;
const little = 5;
/** Between what is shown and the window's edge, in points. */
const air = 12;
/** Above a field, or before it, there stands what it asks for. */
const question = 60;

const seen = new WeakSet<Element>();
let focused: Element | undefined;
let isPressing = false;

/** Until it has slid, risen or grown to where it stays. A sheet waits below the screen before it rises. */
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

/** Moves the window no further than it must. What has no room in it is shown from its beginning. */
function show(first: Element, last = first, before = air): void {
  const screen = window.frameElement;
  const scroller = screen?.closest('main') ?? document.body;
  const frame = screen?.getBoundingClientRect() ?? { left: 0, top: 0, width: innerWidth };
  const scale = frame.width / innerWidth;
  const { left, top, right } = first.getBoundingClientRect();
  const { bottom } = last.getBoundingClientRect();
  const distance = (start: number, end: number, room: number) => Math.min(Math.max(end + air - room, 0), start);
  const { scrollLeft, scrollTop, clientWidth, clientHeight } = scroller;
  // After `scrollBy`, WebKit draws an enlarged page elsewhere than it believes it to be.
  scroller.scrollTo(
    scrollLeft + distance(frame.left + scale * left - before, frame.left + scale * right, clientWidth),
    scrollTop + distance(frame.top + scale * top - before, frame.top + scale * bottom, clientHeight),
  );
}

async function follow(target: Element): Promise<void> {
  const place = target.closest(places) ?? target;
  await stillness(place);
  // Something else has got the focus meanwhile.
  if (focused !== target) return;
  if (!seen.has(place)) {
    seen.add(place);
    show(place);
    // Without room for all of it, its title comes first. Some dialogs begin with their buttons.
    const title = place.querySelector(place.matches('main') ? headings : `${headings}, button, [role="button"]`);
    if (title) show(title, place);
  }
  if (target !== place) show(target, target, isField(target) ? question : air);
}

/** Called once. */
export function followSight(): void {
  const press = ({ type }: Event) => {
    isPressing = type === 'pointerdown';
  };
  for (const type of ['pointerdown', 'pointerup', 'pointercancel']) addEventListener(type, press, { capture: true });
  document.addEventListener('focusin', ({ target }) => {
    // Whoever comes back from another window finds it as it was.
    if (!(target instanceof Element) || target === focused) return;
    focused = target;
    // What is pressed is in sight.
    if (!isPressing) void follow(target);
  });
}

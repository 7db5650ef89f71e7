/**
 * When the focus may arrive, for those who hear the page.
 *
 * A screen reader that has lost what had the focus looks for a place of its own. A field or button that gets the focus in the
 * same moment is taken for that place: neither it nor the dialog around it is named, and the reader keeps its keys. So what
 * had the focus goes later wherever it can, see `useCover`. If it is gone, its successor waits until the reader is done.
 * The first key that is typed meanwhile brings the focus along.
 */
import { covered, isField } from '#/platform/key-presses';

/** Milliseconds. */
const pause = 400;
/** It reads a page that has just loaded from top to bottom before it follows the focus. */
const pauseAfterLoad = 1500;

const alerts = '[role="dialog"][aria-describedby]';

let before: Element | undefined;
let searchEnds = 0;
let waiting: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

const isThere = (element: Element) => element.isConnected && !element.closest(covered);
/** What is covered stays known until it gets inert. */
const isKnown = (element: Element) => element.isConnected && !element.closest('[inert]');

/** A page within this one follows its own arrivals. */
const isPage = (element: Element) => element.matches('iframe');

/** The reader forgets a field that it has found before it knows of the dialog around it. */
function entersDialog(target: HTMLElement): boolean {
  const dialog = target.matches('input') && target.closest('[role="dialog"]');
  return dialog ? !(before && dialog.contains(before)) : false;
}

/** Whether something has been given the focus and doesn't have it yet. */
export const isAwaited = () => waiting !== undefined && isThere(waiting);

function stop(): HTMLElement | undefined {
  const element = waiting;
  clearTimeout(timer);
  element?.removeAttribute('aria-hidden');
  waiting = undefined;
  searchEnds = 0;
  return element;
}

function arrive(): void {
  const element = stop();
  if (!element || !isThere(element) || !document.hasFocus()) return;
  before = element;
  element.focus({ preventScroll: true });
}

/** A key that is still down was meant for what was there before: held too long, it would answer the alert that it led to. */
function takeKey(event: KeyboardEvent): void {
  if (!event.repeat) arrive();
  else if (event.key === 'Enter' && !isField(document.activeElement)) event.preventDefault();
}

/** A reader takes no notice of what has the focus in a page that has just loaded: it comes once more. */
function arriveAgain(): void {
  const element = stop() ?? document.activeElement;
  if (!(element instanceof HTMLElement) || element === document.body || isPage(element)) return;
  element.blur();
  before = element;
  searchEnds = performance.now() + pauseAfterLoad;
  element.focus({ preventScroll: true });
}

/** Called once. */
export function followArrivals(): void {
  // Phones have readers of another kind, and a keyboard that would come too late.
  if (matchMedia('(pointer: coarse)').matches) return;
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    if (!(target instanceof HTMLElement) || isPage(target)) return;
    const now = performance.now();
    if (!before || !isKnown(before) || entersDialog(target)) searchEnds = now + pause;
    before = target;
    clearTimeout(timer);
    waiting?.removeAttribute('aria-hidden');
    waiting = undefined;
    if (now >= searchEnds) return;
    // An alert is read meanwhile.
    const place = target.closest<HTMLElement>(alerts) ?? relatedTarget;
    if (place instanceof HTMLElement && place.tabIndex < 0 && isThere(place)) place.focus({ preventScroll: true });
    else {
      target.blur();
      // What the reader finds by itself, it doesn't name any more.
      if (target.tabIndex >= 0) target.setAttribute('aria-hidden', 'true');
    }
    waiting = target;
    timer = setTimeout(arrive, searchEnds - now);
  });
  // From another page or the browser's own keys, a reader follows without a word, and takes what is typed into a field.
  window.addEventListener('focus', () => {
    before = undefined;
  });
  // The page around the phone, if there is one, is the last to load.
  const page = window.frameElement?.ownerDocument ?? document;
  if (page.readyState !== 'complete') page.defaultView?.addEventListener('load', arriveAgain, { once: true });
  document.addEventListener('keydown', takeKey, { capture: true });
  document.addEventListener('pointerdown', stop, { capture: true });
}

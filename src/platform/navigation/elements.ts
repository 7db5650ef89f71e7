/**
 * The page elements of what the shell shows, and where the focus is in each.
 */
import type { View } from 'react-native';
import { hasKeyboard, takeKeyboard } from '#/platform/frame/controls';
import { isField } from '#/platform/key-presses';
import { onLock } from '#/platform/on-lock';
import { isLocked, type Layer, type Stack, topmost } from './state';

const elements = new WeakMap<Layer | Stack, HTMLElement>();
const lastFocused = new WeakMap<Layer | Stack, Element>();

export const elementOf = (shown: Layer | Stack) => elements.get(shown);

/** For the element's `ref`. */
export const keepElement = (shown: Layer | Stack) => (element: HTMLElement | null) => {
  if (element) elements.set(shown, element);
};

/** Called once. */
export function followFocus(): void {
  document.addEventListener('focusin', ({ target }) => {
    const top = topmost();
    if (top && target instanceof Element && elements.get(top)?.contains(target)) lastFocused.set(top, target);
  });
  // A field that was left for nothing else is done with. One that gets covered is still in use.
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    const top = topmost();
    const isLeft = !relatedTarget && document.hasFocus();
    if (top && isLeft && lastFocused.get(top) === target) lastFocused.delete(top);
  });
  // The lock may have come while its user was elsewhere, when nothing could get the focus.
  window.addEventListener('focus', restoreFocus);
  onLock(takeKeyboard);
  // Also when its user comes back to a key beside the phone. Who goes there from the phone isn't there yet.
  window.frameElement?.ownerDocument.defaultView?.addEventListener('focus', () => isLocked() && takeKeyboard());
}

/** Covered or gone elements lose the focus, and with it the keys would reach nobody. */
const isLost = (focused: Element | null) =>
  !focused ||
  focused === document.body ||
  focused.closest('[inert]') !== null ||
  !focused.checkVisibility({ visibilityProperty: true });

/** Moves a lost focus to what is on top now: to where it was there, if it was. */
export function restoreFocus(): void {
  // To give it, the browser lays out the page. Where nothing has it, that can wait for the frame that does so anyway.
  if (document.activeElement === document.body) requestAnimationFrame(focusTop);
  else focusTop();
}

function focusTop(): void {
  const top = topmost();
  if (!top || !hasKeyboard() || !isLost(document.activeElement)) return;
  const last = lastFocused.get(top);
  const screen = elements.get(top);
  if (last instanceof HTMLElement && last.isConnected) last.focus({ preventScroll: true });
  // It may be there still, and of no more use.
  if (screen && isLost(document.activeElement)) begin(screen);
}

const first = '[data-first]';
/**
 * Marks the field that asks to be the first: what is typed at once would otherwise be spoken, even a secret. On a phone it
 * would bring up the keyboard, unasked.
 */
export const asFirst = (): object => (matchMedia('(pointer: coarse)').matches ? {} : { dataSet: { first: '' } });
const headings = 'h1, h2, h3, [role="heading"]';

/**
 * Gives the focus to what begins in this place: a field that asks to be the first, or else what its heading names. What is
 * yet to be drawn gets it then.
 */
function begin(screen: HTMLElement): void {
  const start = screen.querySelector<HTMLElement>(first);
  // The layer around a dialog has no name.
  const named = screen.querySelector<HTMLElement>('[role="dialog"]') ?? (screen.querySelector(headings) && screen);
  if (start) start.focus({ preventScroll: true });
  else readFrom(named ?? screen);
  if (start || named) return;
  const observer = new MutationObserver(() => {
    if (document.activeElement === screen && !screen.querySelector(`${first}, ${headings}, [role="dialog"]`)) return;
    observer.disconnect();
    if (document.activeElement === screen) begin(screen);
  });
  observer.observe(screen, { childList: true, subtree: true });
}

/** For a field that asks to be the first, and comes when its screen is there already. */
export function beginWith(field: HTMLElement): void {
  const top = topmost();
  const focused = document.activeElement;
  const isInUse = focused instanceof HTMLElement && focused.tabIndex >= 0 && !isLost(focused);
  if (top && elements.get(top)?.contains(field) && hasKeyboard() && !isInUse) field.focus({ preventScroll: true });
}

/** Moves the focus to where reading goes on. Nothing can be done there, so nothing is drawn around it. */
export function readFrom(element: HTMLElement): void {
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.focus({ preventScroll: true });
}

/**
 * Ends typing. The focus goes to the screen around the field: from the page's body it would be given back to the field at
 * the next occasion. Answers whether there was a field.
 */
export function leaveField(): boolean {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement) || !isField(field)) return false;
  const top = topmost();
  const screen = top && elements.get(top);
  if (screen?.contains(field)) screen.focus({ preventScroll: true });
  else field.blur();
  return true;
}

/** For a new step in the view: it begins like a screen does, unless a field there has the focus already. */
export function beginStep(view: View | null): void {
  const element = view as unknown as HTMLElement | null;
  const focused = document.activeElement;
  if (!element || !hasKeyboard() || (isField(focused) && element.contains(focused))) return;
  const places = [element, element.closest('main')];
  const find = (wanted: string) => places.flatMap((place) => place?.querySelector<HTMLElement>(wanted) ?? [])[0];
  const start = element.querySelector<HTMLElement>(first);
  if (start) start.focus({ preventScroll: true });
  else readFrom(find(headings) ?? element);
}

export const focusable = 'button, input, a[href], [tabindex="0"]';

/** The Tab key goes round within a dialog. */
export function keepFocusInside(dialog: Layer, event: KeyboardEvent): void {
  const inside = [...(elements.get(dialog)?.querySelectorAll<HTMLElement>(focusable) ?? [])];
  const [first, last] = [inside[0], inside.at(-1)];
  const [end, start] = event.shiftKey ? [first, last] : [last, first];
  if (inside.some((element) => element === document.activeElement && element !== end)) return;
  event.preventDefault();
  start?.focus();
}

/**
 * The page elements of what the shell shows, and where the focus is in each.
 */
import type { View } from 'react-native';
import { hasKeyboard } from '#/platform/frame/controls';
import { isField } from '#/platform/key-presses';
import { type Layer, type Stack, topmost } from './state';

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
  // By its name: the layer around a dialog has none.
  else if (screen) readFrom(screen.querySelector<HTMLElement>('[role$="dialog"]') ?? screen);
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

/** Gives the focus to the first heading in the view, or else of its screen, unless a field there has it already. */
export function focusHeading(view: View | null): void {
  const element = view as unknown as HTMLElement | null;
  const focused = document.activeElement;
  if (!element || !hasKeyboard() || (isField(focused) && element.contains(focused))) return;
  const places = [element, element.closest('main')];
  const [heading] = places.flatMap((place) => place?.querySelector<HTMLElement>('h1, h2, h3, [role="heading"]') ?? []);
  readFrom(heading ?? element);
}

const focusable = 'button, input, a[href], [tabindex="0"]';

/** The Tab key goes round within a dialog. */
export function keepFocusInside(dialog: Layer, event: KeyboardEvent): void {
  const inside = [...(elements.get(dialog)?.querySelectorAll<HTMLElement>(focusable) ?? [])];
  const [first, last] = [inside[0], inside.at(-1)];
  const [end, start] = event.shiftKey ? [first, last] : [last, first];
  if (inside.some((element) => element === document.activeElement && element !== end)) return;
  event.preventDefault();
  start?.focus();
}

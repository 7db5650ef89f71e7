/**
 * Remembers the page elements of everything that the shell shows, and which element had the focus in each.
 */
import type { View } from 'react-native';
import { hasKeyboard, takeKeyboard } from '#/platform/frame/controls';
import { headings } from '#/platform/headings';
import { isField } from '#/platform/key-presses';
import { onLock } from '#/platform/on-lock';
import { isLocked, type Layer, type Stack, topmost } from './state';
import { focusable, successorOf } from './successor';
import { lull } from './unread';

/** The keys that press a control, or close something. */
const pressKeys = ['Enter', ' ', 'Escape'];

const elements = new WeakMap<Layer | Stack, HTMLElement>();
const lastFocused = new WeakMap<Layer | Stack, Element>();

export const elementOf = (shown: Layer | Stack) => elements.get(shown);

/** Returns a function for the element's `ref`. */
export const keepElement = (shown: Layer | Stack) => (element: HTMLElement | null) => {
  if (element) elements.set(shown, element);
};

/** Starts to remember where the focus is. Call it only once. */
export function followFocus(): void {
  document.addEventListener('focusin', ({ target }) => {
    const top = topmost();
    if (top && target instanceof Element && elements.get(top)?.contains(target)) lastFocused.set(top, target);
  });
  // When people leave a field, for example for the tab bar, they have finished there. When something covers the field,
  // they haven't, and the field stays remembered.
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    const top = topmost();
    if (!top || !document.hasFocus() || lastFocused.get(top) !== target) return;
    if (!elements.get(top)?.contains(relatedTarget as Element | null)) lastFocused.delete(top);
  });
  followRemovals();
  // The lock may have appeared while people were in another window, when no element could get the focus.
  window.addEventListener('focus', restoreFocus);
  onLock(takeKeyboard);
  // When people come back to the window, a control beside the phone may have the focus. The lock takes it from there.
  // When people click on such a control, it doesn't have the focus yet at this moment, and gets it as usual.
  window.frameElement?.ownerDocument.defaultView?.addEventListener('focus', () => isLocked() && takeKeyboard());
}

/** The control that got the focus because the one before it was gone, and the time of that. */
let heir: { control: Element; time: number } | undefined;

/** Returns `true` if people may not have noticed yet that the focus has passed to this control. */
export const isNewHeir = (control: Element | null): boolean =>
  heir !== undefined && heir.control === control && performance.now() - heir.time < lull;

/** `true` if people have last pressed with the mouse or a finger, and neither with a key nor with a screen reader. */
let isByHand = true;
export const wasByHand = (): boolean => isByHand;

/**
 * Passes the focus on when a control disappears by its own press. Otherwise the next key would have no effect, and a
 * screen reader would start again at the top. After a press by hand, the focus stays away, because the next keys are
 * meant for the page. It also stays away when a list is drawn again or scrolled: a screen reader would lose its place,
 * and an arrow key would move another row.
 */
function followRemovals(): void {
  /** What had the focus when people pressed it, unless by hand. `null` as soon as they do something else. */
  let pressed: Element | null = null;
  const follow = (event: Event) => {
    const isKey = event instanceof KeyboardEvent;
    if (isKey) isByHand = false;
    // Screen readers press like a mouse, but without pressure.
    else if (event instanceof PointerEvent && event.type === 'pointerdown') isByHand = event.pressure > 0;
    const isPress = isKey ? pressKeys.includes(event.key) : event.type === 'click';
    pressed = isPress && !isByHand ? document.activeElement : null;
  };
  for (const type of ['pointerdown', 'wheel', 'keydown', 'click']) {
    document.addEventListener(type, follow, { capture: true, passive: true });
  }
  const observer = new MutationObserver((records) => {
    if (!pressed || pressed.isConnected || document.activeElement !== document.body) return;
    const top = topmost();
    const screen = top && elements.get(top);
    const next = screen && successorOf(pressed, records, screen);
    pressed = null;
    if (!next) return;
    if (next.tabIndex < 0) makeReadable(next);
    heir = { control: next, time: performance.now() };
    lastFocused.set(top, next);
    restoreFocus();
  });
  observer.observe(document, { subtree: true, childList: true });
}

/** Returns `true` if the element with the focus is gone, covered or hidden. Keys would then have no effect. */
const isLost = (focused: Element | null) =>
  !focused ||
  focused === document.body ||
  focused.closest('[inert]') !== null ||
  !focused.checkVisibility({ visibilityProperty: true });

/** Moves a lost focus to the topmost layer, if possible to the element that had it there before. */
export function restoreFocus(): void {
  // To move the focus, the browser must lay out the page. If no element has it now, this can wait for the next frame,
  // which needs the layout anyway.
  if (document.activeElement === document.body) requestAnimationFrame(focusTop);
  else focusTop();
}

function focusTop(): void {
  const top = topmost();
  if (!top || !hasKeyboard() || !isLost(document.activeElement)) return;
  const last = lastFocused.get(top);
  const screen = elements.get(top);
  if (last instanceof HTMLElement && last.isConnected) last.focus({ preventScroll: true });
  // The element may still be there, but hidden or covered.
  if (screen && isLost(document.activeElement)) begin(screen);
}

const first = '[data-first]';
/**
 * Marks the field that gets the focus first on its screen. Without it, a screen reader would say what people type at
 * once, even a secret. Has no effect on phones, where the keyboard would open without being asked for.
 */
export const asFirst = (): object => (matchMedia('(pointer: coarse)').matches ? {} : { dataSet: { first: '' } });

/**
 * Gives the focus to the start of a new screen: to the field that is marked as the first, or else to the screen or
 * dialog itself, which a screen reader then names. If they aren't drawn yet, does it as soon as they are.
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

/** Gives the focus to a control that appears later than its screen, unless people already use another one. */
export function beginWith(field: HTMLElement): void {
  const top = topmost();
  const focused = document.activeElement;
  const isInUse = focused instanceof HTMLElement && focused.tabIndex >= 0 && !isLost(focused);
  if (top && elements.get(top)?.contains(field) && hasKeyboard() && !isInUse) field.focus({ preventScroll: true });
}

/**
 * Moves the focus to the place from which a screen reader should read on. The element gets no outline, because people
 * can't do anything with it.
 */
export function readFrom(element: HTMLElement): void {
  makeReadable(element);
  element.focus({ preventScroll: true });
}

function makeReadable(element: HTMLElement): void {
  element.tabIndex = -1;
  element.style.outline = 'none';
}

/**
 * Ends typing. Returns `true` if a text field had the focus. The focus goes to the screen around the field. If no
 * element had it, `restoreFocus` would soon give it back to the field.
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

/**
 * Moves the focus to the start of a new step in the view, like on a new screen. Does nothing if a field in the view
 * already has the focus.
 */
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

/** Keeps the Tab key inside a dialog: after the last control, it goes to the first. */
export function keepFocusInside(dialog: Layer, event: KeyboardEvent): void {
  const inside = [...(elements.get(dialog)?.querySelectorAll<HTMLElement>(focusable) ?? [])];
  const [first, last] = [inside[0], inside.at(-1)];
  const [end, start] = event.shiftKey ? [first, last] : [last, first];
  if (inside.some((element) => element === document.activeElement && element !== end)) return;
  event.preventDefault();
  start?.focus();
}

/**
 * Makes keys scroll and choose. The app's own page never scrolls, only lists and texts on it do, and the browser only
 * scrolls the one that has the focus.
 */
import { isField } from '#/platform/key-presses';
import { elementOf, readFrom } from './elements';
import { topmost } from './state';
import { focusable } from './successor';

const keys = new Set(['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']);

export const canScroll = (element: Element): boolean =>
  element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY);

const choices = '[role="tab"], [role="radio"]';
const directions: Record<string, number | undefined> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** Moves the focus to the next tab or choice when people press an arrow key. Screen readers rely on that. */
export function focusNextChoice(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey, altKey, defaultPrevented } = event;
  const direction = directions[key];
  const focused = document.activeElement;
  if (!direction || ctrlKey || metaKey || altKey || defaultPrevented || !focused?.matches(choices)) return;
  // Tabs stand side by side, so these keys scroll the list below them.
  if (focused.matches('[role="tab"]') && (key === 'ArrowUp' || key === 'ArrowDown')) return;
  const group = focused.closest('[role="tablist"], [role="radiogroup"], [role="dialog"], main');
  const all = [...(group?.querySelectorAll<HTMLElement>(choices) ?? [])];
  event.preventDefault();
  all[all.findIndex((choice) => choice.matches(':focus')) + direction]?.focus();
}

/** Gives the focus to the largest element in front that scrolls, unless the focus is in such an element already. */
export function focusScroller({ key, ctrlKey, metaKey, altKey, defaultPrevented }: KeyboardEvent): void {
  const focused = document.activeElement;
  if (!keys.has(key) || ctrlKey || metaKey || altKey || defaultPrevented || isField(focused)) return;
  // The space bar presses a control that has the focus. Headings and dialogs only have it for screen readers.
  if (key === ' ' && focused instanceof HTMLElement && focused.tabIndex >= 0) return;
  for (let element = focused; element; element = element.parentElement) if (canScroll(element)) return;

  const top = topmost();
  const [largest] = [...((top && elementOf(top))?.querySelectorAll<HTMLElement>('*') ?? [])]
    .filter((element) => canScroll(element) && element.checkVisibility({ visibilityProperty: true }))
    .sort((one, other) => other.clientHeight - one.clientHeight);
  if (largest) readFrom(largest);
}

/** Elements that don't scroll. Reading a style takes time, and there are many elements. */
const still = new WeakSet<Element>();

/**
 * Makes the Tab key skip elements that scroll and contain controls. Some browsers stop there, and a screen reader has
 * nothing to say. The Tab key still reaches the controls, and `focusScroller` works without that stop.
 */
export function passScrollers(): void {
  const top = topmost();
  for (const element of (top && elementOf(top))?.querySelectorAll<HTMLElement>('div:not([tabindex])') ?? []) {
    if (still.has(element)) continue;
    if (!/auto|scroll/.test(getComputedStyle(element).overflow)) still.add(element);
    else if (element.querySelector(focusable)) element.tabIndex = -1;
  }
}

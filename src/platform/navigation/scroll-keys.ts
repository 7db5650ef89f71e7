/**
 * The keys that scroll a page. The app's own page never scrolls, lists and texts on it do: the browser moves the one that has
 * the focus.
 */
import { isField } from '#/platform/key-presses';
import { elementOf, focusable, readFrom } from './elements';
import { topmost } from './state';

const keys = new Set(['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']);

export const canScroll = (element: Element): boolean =>
  element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY);

const choices = '[role="tab"], [role="radio"]';
const directions: Record<string, number | undefined> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** In a row of tabs or a list of choices, the arrow keys lead to the next one: screen readers rely on that. */
export function focusNextChoice(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey, altKey, defaultPrevented } = event;
  const direction = directions[key];
  const focused = document.activeElement;
  if (!direction || ctrlKey || metaKey || altKey || defaultPrevented || !focused?.matches(choices)) return;
  // Tabs stand side by side: these move the list below them.
  if (focused.matches('[role="tab"]') && (key === 'ArrowUp' || key === 'ArrowDown')) return;
  const group = focused.closest('[role="tablist"], [role="radiogroup"], [role="dialog"], main');
  const all = [...(group?.querySelectorAll<HTMLElement>(choices) ?? [])];
  event.preventDefault();
  all[all.findIndex((choice) => choice.matches(':focus')) + direction]?.focus();
}

/** Gives the focus to what fills most of the screen in front, unless it is in something that scrolls already. */
export function focusScroller({ key, ctrlKey, metaKey, altKey, defaultPrevented }: KeyboardEvent): void {
  const focused = document.activeElement;
  if (!keys.has(key) || ctrlKey || metaKey || altKey || defaultPrevented || isField(focused)) return;
  // It presses what the Tab key leads to. Headings and dialogs have the focus only to be read.
  if (key === ' ' && focused instanceof HTMLElement && focused.tabIndex >= 0) return;
  for (let element = focused; element; element = element.parentElement) if (canScroll(element)) return;

  const top = topmost();
  const [largest] = [...((top && elementOf(top))?.querySelectorAll<HTMLElement>('*') ?? [])]
    .filter((element) => canScroll(element) && element.checkVisibility({ visibilityProperty: true }))
    .sort((one, other) => other.clientHeight - one.clientHeight);
  if (largest) readFrom(largest);
}

/** Asking for a style takes time, and there are many. */
const still = new WeakSet<Element>();

/**
 * Some browsers have the Tab key stop at whatever scrolls, where a screen reader has nothing to say. What is inside is reached
 * by the same key, and `focusScroller` does without the stop.
 */
export function passScrollers(): void {
  const top = topmost();
  for (const element of (top && elementOf(top))?.querySelectorAll<HTMLElement>('div:not([tabindex])') ?? []) {
    if (still.has(element)) continue;
    if (!/auto|scroll/.test(getComputedStyle(element).overflow)) still.add(element);
    else if (element.querySelector(focusable)) element.tabIndex = -1;
  }
}

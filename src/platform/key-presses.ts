/**
 * Keys go to what is in front. A control that draws a keypad of its own has no field that would take them, and so asks
 * for them here.
 */
import type { View } from 'react-native';

/** Whether the view can be used: no other layer lies over it. */
export function isInFront(view: View | null): boolean {
  const element = view as unknown as Element | null;
  return element !== null && element.closest('[inert]') === null;
}

/** Tells of each key while the view is in front and no field has the focus. The listener answers whether it took it. */
export function onKeyPress(view: () => View | null, listener: (key: string) => boolean): { remove(): void } {
  const handle = (event: KeyboardEvent) => {
    const isCommand = event.ctrlKey || event.metaKey || event.altKey;
    // A key held down too long is still one key.
    if (isCommand || event.repeat || event.defaultPrevented) return;
    if (!isInFront(view()) || isField(document.activeElement)) return;
    // It presses the button that has the focus.
    if (event.key === 'Enter' && document.activeElement?.matches('button, [role="button"]')) return;
    if (listener(event.key)) event.preventDefault();
  };
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

/**
 * Tells of the return key in a field of the screen that the view is in, unless the field has a use of its own for it. That of
 * a phone only puts the keyboard away: whoever typed has yet to see what was behind it.
 */
export function onFieldSubmit(view: () => View | null, listener: () => void): { remove(): void } {
  const handle = (event: KeyboardEvent) => {
    const { key, target, repeat, isComposing, defaultPrevented } = event;
    if (key !== 'Enter' || repeat || isComposing || defaultPrevented) return;
    if (matchMedia('(pointer: coarse)').matches) return;
    const element = view() as unknown as Element | null;
    const screen = element?.closest('main, [role="dialog"]');
    if (!(target instanceof HTMLInputElement && isField(target) && screen?.contains(target))) return;
    // Or the same press would answer the question that it leads to.
    event.preventDefault();
    listener();
  };
  // Above the page's own listeners, which may take the key.
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

/** Whether text is typed into it. One without a keyboard only hears of the keys. */
export const isField = (element: Element | null): boolean =>
  element?.matches('input:not([type="checkbox"], [readonly], [inputmode="none"]), textarea') ?? false;

/** Whether the key writes something, or takes it away. */
export const isTyped = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  !(ctrlKey || metaKey || altKey) && (key.length === 1 || key === 'Backspace');

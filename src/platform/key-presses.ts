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
    if (listener(event.key)) event.preventDefault();
  };
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

/** Tells of the return key in a field of the view, unless the field has a use of its own for it. */
export function onFieldSubmit(view: () => View | null, listener: () => void): { remove(): void } {
  const handle = ({ key, target, repeat, isComposing, defaultPrevented }: KeyboardEvent) => {
    if (key !== 'Enter' || repeat || isComposing || defaultPrevented) return;
    const element = view() as unknown as Element | null;
    if (target instanceof HTMLInputElement && isField(target) && element?.contains(target)) listener();
  };
  // Above the page's own listeners, which may take the key.
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

/** Whether text is typed into it. */
export const isField = (element: Element | null): boolean =>
  element?.matches('input:not([type="checkbox"]), textarea') ?? false;

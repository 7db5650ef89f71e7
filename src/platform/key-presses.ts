/**
 * Passes key presses to the screen or dialog in front. A keypad that the app draws has no text field, so it needs them.
 */
import type { View } from 'react-native';
import { frames } from './headings';

/** Returns `true` if nothing covers the view. */
export function isViewInFront(view: View | null): boolean {
  const element = view as unknown as Element | null;
  return element !== null && element.closest('[inert]') === null;
}

/**
 * Calls the listener for each key while the view is in front and no field has the focus. The listener returns `true` if
 * it has used the key.
 */
export function onKeyPress(view: () => View | null, listener: (key: string) => boolean): { remove(): void } {
  const handle = (event: KeyboardEvent) => {
    const isCommand = event.ctrlKey || event.metaKey || event.altKey;
    // A key that is held down counts once.
    if (isCommand || event.repeat || event.defaultPrevented) return;
    if (!isViewInFront(view()) || isField(document.activeElement)) return;
    // This key presses the button that has the focus.
    if (event.key === 'Enter' && document.activeElement?.matches('button, [role="button"]')) return;
    if (listener(event.key)) event.preventDefault();
  };
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

/**
 * Calls the listener for the return key in a field on the same screen, unless the field itself uses that key. On
 * phones, the return key only closes the keyboard, because people must first see what was behind it.
 */
export function onFieldSubmit(view: () => View | null, listener: () => void): { remove(): void } {
  const handle = (event: KeyboardEvent) => {
    const { key, target, repeat, isComposing, defaultPrevented } = event;
    if (key !== 'Enter' || repeat || isComposing || defaultPrevented) return;
    if (matchMedia('(pointer: coarse)').matches) return;
    const element = view() as unknown as Element | null;
    const screen = element?.closest(frames);
    if (!(target instanceof HTMLInputElement && isField(target) && screen?.contains(target))) return;
    // Otherwise the same key press would also answer the next question.
    event.preventDefault();
    listener();
  };
  // Listens on the document, so that listeners inside the page come first and can use the key.
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

/** Returns `true` if text can be typed into the element. A field without a keyboard only listens to keys. */
export const isField = (element: Element | null): boolean =>
  element?.matches('input:not([type="checkbox"], [readonly], [inputmode="none"]), textarea') ?? false;

/** Returns `true` if the key writes or deletes text. */
export const isTyped = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  !(ctrlKey || metaKey || altKey) && (key.length === 1 || key === 'Backspace');

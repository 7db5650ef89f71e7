/**
 * Keys of a real keyboard, for controls that draw a keypad of their own and so have no field that would take them.
 */
import type { View } from 'react-native';

/**
 * Tells of each key while the view can be used: not below another layer, and not while a field has the focus. The
 * listener answers whether it took the key.
 */
export function onKeyPress(view: () => View | null, listener: (key: string) => boolean): { remove(): void } {
  const handle = (event: KeyboardEvent) => {
    const element = view() as unknown as Element | null;
    const isElsewhere = !element || element.closest('[inert]') || isField(document.activeElement);
    const isCommand = event.ctrlKey || event.metaKey || event.altKey;
    // A key held down too long is still one key.
    if (isElsewhere || isCommand || event.repeat || event.defaultPrevented) return;
    if (listener(event.key)) event.preventDefault();
  };
  document.addEventListener('keydown', handle);
  return { remove: () => document.removeEventListener('keydown', handle) };
}

const isField = (element: Element | null): boolean => element?.matches('input, textarea, iframe') ?? false;

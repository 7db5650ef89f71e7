/**
 * Keeps a browser from scrolling while a finger drags a row. The browser decides that when the touch begins, so this
 * has to listen before people hold a row. Every touch must then wait for this listener, so only use it while a list is
 * being sorted. Returns the function that ends it.
 */
import type { View } from 'react-native';

export function holdScrolling(view: View | null, isHeld: () => boolean): () => void {
  const element = view as unknown as EventTarget | null;
  if (!element?.addEventListener) return () => {};
  const handle = (event: Event) => {
    if (isHeld() && event.cancelable) event.preventDefault();
  };
  element.addEventListener('touchmove', handle, { passive: false });
  return () => element.removeEventListener('touchmove', handle);
}

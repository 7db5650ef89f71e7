/**
 * Keeps a browser from scrolling with the finger that drags a row. It decides at the touch, so this has to listen before a
 * row is held, and makes every touch wait for it: only lists that are being sorted may do that.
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

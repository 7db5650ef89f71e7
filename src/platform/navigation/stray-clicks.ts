/**
 * Clicks that were meant for what lay under the finger a moment ago.
 */
import { type MouseEvent, useRef } from 'react';

/**
 * Some controls act as soon as a finger comes down. When that opens a dialog, the browser would hand the rest of the tap to
 * whichever button of the dialog lies under the finger.
 */
export function stopStrayClicks(): void {
  let start: EventTarget | null = null;
  const capture = { capture: true };
  document.addEventListener('pointerdown', ({ target }) => (start = target), capture);
  document.addEventListener(
    'click',
    (event) => {
      const isCovered = start instanceof Element && (!start.isConnected || start.closest('[inert]') !== null);
      // Keys and scripts click without a pointer.
      if (event.detail === 0 || !isCovered) return;
      event.stopImmediatePropagation();
      event.preventDefault();
    },
    capture,
  );
}

/** For an overlay. The second half of the double tap that has opened it would close it again, or press one of its buttons. */
export function useSkipDoubleTap() {
  const wasPressed = useRef(false);
  return (event: MouseEvent) => {
    if (event.detail > 1 && !wasPressed.current) event.stopPropagation();
    else wasPressed.current = true;
  };
}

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

/**
 * Detects that the device has slept while the page was in front. Some browsers don't report this, so it is recognised
 * by a jump of the clock.
 */
const tick = 1000;
/** Milliseconds. A busy machine may delay a page, but not for this long. */
const shortestSleep = 15_000;

export function onWake(listener: () => void): void {
  // Unit tests have no page.
  if (typeof document === 'undefined') return;
  let last = Date.now();
  // A page that was in the background is reported in another way.
  document.addEventListener('visibilitychange', () => {
    last = Date.now();
  });
  setInterval(() => {
    const hasSlept = !document.hidden && Date.now() - last > shortestSleep;
    last = Date.now();
    if (hasSlept) listener();
  }, tick);
}

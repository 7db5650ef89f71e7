/**
 * The end of a sleep that began with the page in front. Some browsers report no change of its visibility then, so it shows
 * by the clock alone: it has leapt.
 */
const tick = 1000;
/** Milliseconds. A busy machine keeps a page waiting for less. */
const shortestSleep = 15_000;

export function onWake(listener: () => void): void {
  // In tests without a page nothing sleeps.
  if (typeof document === 'undefined') return;
  let last = Date.now();
  // Whoever has been in the background is told of his return in another way.
  document.addEventListener('visibilitychange', () => {
    last = Date.now();
  });
  setInterval(() => {
    const hasSlept = !document.hidden && Date.now() - last > shortestSleep;
    last = Date.now();
    if (hasSlept) listener();
  }, tick);
}

/**
 * Lets the app go on while its page is hidden. The browser draws no frames then, but payments and keys wait for them:
 * until people can see that a key is signing, or until a dialog has faded out.
 */

/** Milliseconds, as between two frames of a visible page. In a hidden page, the browser makes it a second. */
const FRAME_MS = 16;

/** Replaces `requestAnimationFrame`. In a hidden page, timers take the place of frames. Call it only once. */
export function keepFramesComing(): void {
  const draw = window.requestAnimationFrame.bind(window);
  const waiting = new Map<number, FrameRequestCallback>();

  /** Has no effect if the callback was called or cancelled before. */
  const run = (id: number) => {
    const callback = waiting.get(id);
    waiting.delete(id);
    callback?.(performance.now());
  };
  const runSoon = (id: number) => void setTimeout(run, FRAME_MS, id);

  window.requestAnimationFrame = (callback) => {
    const id = draw(() => run(id));
    waiting.set(id, callback);
    if (document.hidden) runSoon(id);
    return id;
  };
  window.cancelAnimationFrame = (id) => void waiting.delete(Number(id));
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) for (const id of waiting.keys()) runSoon(id);
  });
}

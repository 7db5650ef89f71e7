/**
 * Delays work until all movements on the screen have ended. Loading or drawing a lot during a movement would make it
 * stutter.
 */

/** Milliseconds. No movement takes longer, so an interaction that was never ended can't block the app for ever. */
const longest = 2000;

let running = 0;
let isScheduled = false;
const waiting = new Set<() => void>();

/** Starts an interaction. Returns the function that ends it, which may be called more than once. */
export function begin(): () => void {
  running += 1;
  let hasEnded = false;
  const end = () => {
    if (hasEnded) return;
    hasEnded = true;
    clearTimeout(limit);
    running -= 1;
    schedule();
  };
  const limit = setTimeout(end, longest);
  return end;
}

/** Runs the task as soon as there is no interaction. */
export function afterInteractions(task: () => void): { cancel(): void } {
  // A new function each time, so that the same task can wait twice.
  const entry = () => task();
  waiting.add(entry);
  schedule();
  return { cancel: () => void waiting.delete(entry) };
}

/** Resolves when nothing moves on the screen. */
export const stillness = () => new Promise<void>((resolve) => afterInteractions(resolve));

/** The milliseconds after which nobody waits any longer for a quiet moment. */
const patience = 5000;

/** Resolves when nothing moves on the screen and the browser has nothing else to do. */
export async function quietMoment(): Promise<void> {
  await stillness();
  // Safari doesn't tell when it has nothing to do.
  if (!('requestIdleCallback' in globalThis)) return;
  await new Promise((resolve) => requestIdleCallback(resolve, { timeout: patience }));
}

function schedule(): void {
  if (isScheduled || running > 0 || waiting.size === 0) return;
  isScheduled = true;
  setTimeout(runNext);
}

/** Runs one task at a time, because it may throw, or start an interaction for which the others have to wait. */
function runNext(): void {
  isScheduled = false;
  const [task] = waiting;
  if (running > 0 || !task) return;
  waiting.delete(task);
  schedule();
  task();
}

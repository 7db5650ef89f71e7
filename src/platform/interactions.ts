/**
 * Work that waits until nothing moves: a screen that slides in, a panel that springs, a drag. Loading or drawing a lot
 * meanwhile would make the movement stutter.
 */

/** Milliseconds. Nothing moves for longer, so whoever forgot to end an interaction doesn't hold up the app for good. */
const longest = 2000;

let running = 0;
let isScheduled = false;
const waiting = new Set<() => void>();

/** Starts an interaction and returns its end, which may be called more than once. */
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

/** Runs the task in the next moment without an interaction. */
export function afterInteractions(task: () => void): { cancel(): void } {
  // A function of its own, so that the same task may wait twice.
  const entry = () => task();
  waiting.add(entry);
  schedule();
  return { cancel: () => void waiting.delete(entry) };
}

function schedule(): void {
  if (isScheduled || running > 0 || waiting.size === 0) return;
  isScheduled = true;
  setTimeout(runNext);
}

/** One task at a time: it may begin an interaction that the others have to wait for, or fail. */
function runNext(): void {
  isScheduled = false;
  const [task] = waiting;
  if (running > 0 || !task) return;
  waiting.delete(task);
  schedule();
  task();
}

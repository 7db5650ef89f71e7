/**
 * Between those who change the shell's state and the page that shows it.
 */
let version = 0;
/** There is a page, and the state is drawn in it. */
let isDrawing = false;
const listeners = new Set<() => void>();
const waiting: { version: number; resolve: () => void }[] = [];

export const getVersion = () => version;

export function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Settles when the change stands in the page. Without a page that is at once. */
export function redraw(): Promise<void> {
  version += 1;
  for (const listener of [...listeners]) listener();
  if (!isDrawing) return Promise.resolve();
  return new Promise((resolve) => waiting.push({ version, resolve }));
}

/** Called by whoever draws the state, after each drawing. */
export function markDrawn(drawn: number): void {
  isDrawing = true;
  while (waiting[0] && waiting[0].version <= drawn) waiting.shift()?.resolve();
}

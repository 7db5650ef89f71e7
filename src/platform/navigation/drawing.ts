/**
 * Connects the code that changes the shell's state with the page that shows it.
 */
let version = 0;
/** `true` if there is a page that shows the state. */
let isDrawing = false;
const listeners = new Set<() => void>();
const waiting: { version: number; resolve: () => void }[] = [];

export const getVersion = () => version;

export function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Draws the state again. Resolves when the change is in the page. Without a page, it resolves at once. */
export function redraw(): Promise<void> {
  version += 1;
  for (const listener of [...listeners]) listener();
  if (!isDrawing) return Promise.resolve();
  return new Promise((resolve) => waiting.push({ version, resolve }));
}

/** Tells which version of the state is in the page now. Call it after each drawing. */
export function markDrawn(drawn: number): void {
  isDrawing = true;
  while (waiting[0] && waiting[0].version <= drawn) waiting.shift()?.resolve();
}

/**
 * Tells components that keep drawn content when the theme or the language has changed.
 */
let version = 0;
const listeners = new Set<() => void>();

export const getLook = () => version;

export function followLook(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function changeLook(): void {
  version += 1;
  for (const listener of [...listeners]) listener();
}

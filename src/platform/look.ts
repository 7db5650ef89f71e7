/**
 * Tells whoever keeps drawn things that they look different now: in another theme, or in another language.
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

/**
 * For what must not be found half done beneath the lock.
 */
import { subscribe } from '#/platform/navigation/drawing';
import { isLocked } from '#/platform/navigation/state';

/** Tells each time the lock comes up. The lock's own controls aren't told of theirs. */
export function onLock(listener: () => void): { remove(): void } {
  let wasLocked = isLocked();
  const remove = subscribe(() => {
    const hasComeUp = isLocked() && !wasLocked;
    wasLocked = isLocked();
    if (hasComeUp) listener();
  });
  return { remove };
}

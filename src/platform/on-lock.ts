/**
 * Tells when the app locks, for actions that must not stay half done behind the lock.
 */
import { subscribe } from '#/platform/navigation/drawing';
import { isLocked } from '#/platform/navigation/state';

/** Calls the listener each time the lock appears. If the app is already locked, that is the next time. */
export function onLock(listener: () => void): { remove(): void } {
  let wasLocked = isLocked();
  const remove = subscribe(() => {
    const hasComeUp = isLocked() && !wasLocked;
    wasLocked = isLocked();
    if (hasComeUp) listener();
  });
  return { remove };
}

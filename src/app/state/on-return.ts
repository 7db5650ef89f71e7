/**
 * Tells when the app returns to the front. What it shows may be out of date then.
 */
import { AppService, AppStateStatus } from './app-service';

/** Returns a function that removes the listener. */
export function onReturn(listener: () => void): () => void {
  const hear = (state: AppStateStatus) => {
    if (state === AppStateStatus.Active) listener();
  };
  AppService.on('appStateChange', hear);
  return () => void AppService.off('appStateChange', hear);
}

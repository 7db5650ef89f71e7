/**
 * The moment in which the app is in front again. What it shows may be of yesterday by then.
 */
import { AppService, AppStateStatus } from './app-service';

/** Gives back its end. */
export function onReturn(listener: () => void): () => void {
  const hear = (state: AppStateStatus) => {
    if (state === AppStateStatus.Active) listener();
  };
  AppService.on('appStateChange', hear);
  return () => void AppService.off('appStateChange', hear);
}

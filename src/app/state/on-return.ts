/**
 * Tells when the app returns to the front. What it shows may be out of date then.
 */
import { listen } from '#/base/listen';
import { AppService, AppStateStatus } from './app-service';

/** Returns a function that removes the listener. */
export const onReturn = (listener: () => void): (() => void) =>
  listen(AppService, 'appStateChange', (state: AppStateStatus) => {
    if (state === AppStateStatus.Active) listener();
  });

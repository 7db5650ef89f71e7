/**
 * Looks for a newer version in the app store. A web app has none, because the page is always loaded in its newest
 * version.
 */
import { restartApp } from '#/platform/frame/exit';

export const AppUpdateModule = {
  /** Returns the code of the newer version, or `undefined`. */
  checkUpdate: async (): Promise<number | undefined> => undefined,

  /** Installs the newer version. On phones, it rejects with the code "E_UPDATE_CANCELLED" if the user declines. */
  async startUpdate(): Promise<void> {
    restartApp();
  },
};

/**
 * A newer version in the app store. A web app has none: whoever opens the page gets the newest.
 */
export const AppUpdateModule = {
  /** The newer version's code, or nothing. */
  checkUpdate: async (): Promise<number | undefined> => undefined,

  /** Fails with the code "E_UPDATE_CANCELLED" when the user declines. */
  async startUpdate(): Promise<void> {
    window.location.reload();
  },
};

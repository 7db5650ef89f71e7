/**
 * Reports errors after which the app could go on. There is no service that collects them: they appear in the browser's
 * console.
 */
export const CrashReporter = {
  /** Adds a line to the next report. */
  log: (message: string): void => console.error(message),
  recordError: (failure: unknown): void => console.error(failure),
};

/**
 * Reports of failures that the app survived. No service collects them here: they show in the browser's console.
 */
export const CrashReporter = {
  /** A line that goes with the next recorded error. */
  log: (message: string): void => console.error(message),
  recordError: (failure: unknown): void => console.error(failure),
};

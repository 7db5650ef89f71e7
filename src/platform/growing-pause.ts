/**
 * How long to wait before something is tried again. Chance keeps many devices from coming back all at once.
 */

/** In milliseconds, after so many failures in a row. */
export function growingPause(failures: number, longestSeconds = 120): number {
  return Math.min(2 ** (failures - 1), longestSeconds) * 1000 * (0.75 + Math.random() / 2);
}

/**
 * Calculates how long to wait before the next attempt. The result is partly random, so that many devices don't return
 * at the same moment.
 */

/** In milliseconds. `failures` is the number of failures in a row. */
export function growingPause(failures: number, longestSeconds = 120): number {
  return Math.min(2 ** (failures - 1), longestSeconds) * 1000 * (0.75 + Math.random() / 2);
}

/**
 * What time it is on the ledger. It judges by its own clock what has expired, however the device's is set.
 */

/** The ledger counts seconds from the year 2000. */
export const ledgerEpoch = 946_684_800;

/** Milliseconds by which the ledger is ahead of the device. */
let ahead = 0;

/** When the newest ledger closed, as it counts. Not every node tells. */
export function setLedgerTime(seconds: unknown): void {
  if (typeof seconds === 'number') ahead = (seconds + ledgerEpoch) * 1000 - Date.now();
}

/** In milliseconds since 1970. */
export const ledgerNow = (): number => Date.now() + ahead;

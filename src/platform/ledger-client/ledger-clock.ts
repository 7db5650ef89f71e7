/**
 * The ledger's time. The ledger decides by its own clock what has expired, so the app does the same, even if the clock
 * of the device is wrong.
 */

/** The ledger counts seconds from the year 2000. This is that moment in seconds since 1970. */
export const ledgerEpoch = 946_684_800;

/** The difference between the ledger's clock and that of the device, in milliseconds. */
let ahead = 0;

/** `seconds` is the close time of the newest ledger. Not every node sends it. */
export function setLedgerTime(seconds: unknown): void {
  if (typeof seconds === 'number') ahead = (seconds + ledgerEpoch) * 1000 - Date.now();
}

/** Milliseconds since 1970. */
export const ledgerNow = (): number => Date.now() + ahead;

/**
 * Converts times. Ledgers count seconds since 2000.
 */
const startOf2000 = 946_684_800;

export const ledgerTime = (milliseconds: number) => Math.floor(milliseconds / 1000) - startOf2000;
export const unixTime = (seconds: number) => (seconds + startOf2000) * 1000;

/**
 * The bound is inclusive: an `Expiration` of 500 has passed at 500, but not at 499. Without one,
 * nothing expires.
 */
export const hasExpired = ({ Expiration }: { Expiration?: number }, now: number) =>
  Expiration !== undefined && Expiration <= now;

/**
 * Converts between the ledger's dates and usual ones.
 */
import { ledgerEpoch } from '#/platform/ledger-client/ledger-clock';

export class LedgerDateParser {
  constructor(private readonly date: unknown) {}

  toISO8601(): string {
    if (typeof this.date !== 'number') throw new Error('date value should be valid ledger timestamp!');
    return new Date(LedgerDateParser.ledgerToUnixTimestamp(this.date)).toISOString();
  }

  toLedgerTime(): number {
    if (typeof this.date !== 'string') throw new Error('date value should be valid date-time string!');
    return LedgerDateParser.unixToLedgerTimestamp(Date.parse(this.date));
  }

  /** Returns milliseconds. */
  static ledgerToUnixTimestamp(seconds: number): number {
    // The epoch is in seconds, so it is added before the conversion to milliseconds.
    return (seconds + ledgerEpoch) * 1000;
  }

  static unixToLedgerTimestamp(milliseconds: number): number {
    // Rounds to whole seconds before the epoch is subtracted, so 1,500 ms count as 2 s. A text
    // that `Date.parse` can't read arrives here as NaN and leaves as NaN, without an error.
    return Math.round(milliseconds / 1000) - ledgerEpoch;
  }
}

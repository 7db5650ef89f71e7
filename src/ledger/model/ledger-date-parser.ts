/**
 * The ledger counts seconds from the year 2000.
 */
const SECONDS_BEFORE_LEDGER_TIME = 946_684_800;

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

  /** Gives milliseconds. */
  static ledgerToUnixTimestamp(seconds: number): number {
    return (seconds + SECONDS_BEFORE_LEDGER_TIME) * 1000;
  }

  static unixToLedgerTimestamp(milliseconds: number): number {
    return Math.round(milliseconds / 1000) - SECONDS_BEFORE_LEDGER_TIME;
  }
}

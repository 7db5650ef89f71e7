/**
 * Arbitrary-precision decimals. Import them from here alone: all decimals of the app print in plain notation.
 */
import { BigNumber } from 'bignumber.js';

BigNumber.config({ EXPONENTIAL_AT: [-112, 96] });

export { BigNumber };

/** Letters. No decimal of a ledger has as many, and reading a million of them would hold the app up. */
const LONGEST = 200;

/** Nothing for what is no decimal. The package itself would also read "0x10" and " 5", and take tiny values for zero. */
export function parseDecimal(value: unknown): BigNumber | undefined {
  const text = typeof value === 'number' ? String(value) : value;
  if (typeof text !== 'string' || text.length > LONGEST) return undefined;
  // Exponents of three digits stand for more than any ledger holds: in plain notation, "1e999999" fills a book.
  return /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?0*\d{1,2})?$/i.test(text) ? new BigNumber(text) : undefined;
}

/**
 * Decimals of any precision. Always import them from here: this file ensures that they are written without an exponent.
 */
import { BigNumber } from 'bignumber.js';

BigNumber.config({ EXPONENTIAL_AT: [-112, 96] });

export { BigNumber };

/**
 * The largest number of characters. Decimals of a ledger are shorter, and reading a million characters would block the
 * app.
 */
const LONGEST = 200;

/**
 * Returns `undefined` for text that isn't a decimal. The package alone would also accept "0x10" and " 5", and read tiny
 * values as zero.
 */
export function parseDecimal(value: unknown): BigNumber | undefined {
  const text = typeof value === 'number' ? String(value) : value;
  if (typeof text !== 'string' || text.length > LONGEST) return undefined;
  // An exponent of three digits means a value that no ledger can hold. Without an exponent, "1e999999" would have a
  // million digits.
  return /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?0*\d{1,2})?$/i.test(text) ? new BigNumber(text) : undefined;
}

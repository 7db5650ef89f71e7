/**
 * Arbitrary-precision decimals. Import them from here alone: all decimals of the app print in plain notation.
 */
import { BigNumber } from 'bignumber.js';

BigNumber.config({ EXPONENTIAL_AT: [-112, 96] });

export { BigNumber };

/** Nothing for what is no decimal. The package itself would also read "0x10" and " 5", and take tiny values for zero. */
export function parseDecimal(value: unknown): BigNumber | undefined {
  const text = typeof value === 'number' ? String(value) : value;
  const isDecimal = typeof text === 'string' && /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d{1,6})?$/i.test(text);
  return isDecimal ? new BigNumber(text) : undefined;
}

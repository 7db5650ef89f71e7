/**
 * Arbitrary-precision decimals. Import them from here alone: all decimals of the app print in plain notation.
 */
import { BigNumber } from 'bignumber.js';

BigNumber.config({ EXPONENTIAL_AT: [-112, 96] });

export { BigNumber };

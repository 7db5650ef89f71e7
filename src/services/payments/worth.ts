/**
 * Converts between the native asset and the user's currency. Amounts are decimal texts, and `rate` is the price of one
 * unit. The functions return `undefined` without a rate or a valid amount.
 */
import { BigNumber, parseDecimal } from '#/platform/decimal';

const half = BigNumber.ROUND_HALF_UP;
/** Prices change all the time. A smaller rise (as a part of the price) isn't mentioned. */
const smallestRise = 0.01;

export const hasRisen = (before: BigNumber.Value, now: BigNumber.Value): boolean =>
  new BigNumber(now).div(before).minus(1).gte(smallestRise);

export function worthOf(amount: string, rate = 0): string {
  const decimal = parseDecimal(amount);
  return decimal && rate > 0 ? decimal.times(rate).decimalPlaces(8, half).toFixed() : '';
}

export function amountWorth(worth: string, rate = 0): string {
  const decimal = parseDecimal(worth);
  return decimal && rate > 0 ? decimal.div(rate).decimalPlaces(6, half).toFixed() : '';
}

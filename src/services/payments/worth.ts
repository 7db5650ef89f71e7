/**
 * The worth of the native asset in the user's currency, in both directions. Amounts are decimal texts; a rate is the
 * price of one unit. Without a rate, or for a text that is no amount, there is nothing to tell.
 */
import { BigNumber, parseDecimal } from '#/platform/decimal';

const half = BigNumber.ROUND_HALF_UP;
/** Prices never stand still. A smaller part of one is no news. */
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

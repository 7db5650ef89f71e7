/**
 * Converts between the native asset and the user's currency. Amounts are decimal texts, and `rate` is the price of one
 * unit. The functions return an empty text without a rate or a valid amount.
 */
import { Localize } from '#/base/localize';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import type { CurrencyRate } from '#/services/backend-service';

const half = BigNumber.ROUND_HALF_UP;
/** Prices change all the time. A smaller rise (as a part of the price) isn't mentioned. */
const smallestRise = 0.01;

export const hasRisen = (before: BigNumber.Value, now: BigNumber.Value): boolean =>
  new BigNumber(now).div(before).minus(1).gte(smallestRise);

/**
 * Rounds to two decimal places. A worth that would become 0 keeps two digits, because the amount is still worth
 * something.
 */
export function worthOf(amount: string, rate = 0): string {
  const decimal = parseDecimal(amount);
  if (!decimal || rate <= 0) return '';
  const worth = decimal.times(rate);
  const cents = worth.decimalPlaces(2, half);
  return (cents.isZero() ? worth.precision(2, half) : cents).toFixed();
}

/** Returns the worth as people read it beside an amount, such as "~ 6.13 USD". An amount of 0 has none. */
export function worthText(amount: string, { rate, code }: Partial<CurrencyRate> = {}): string {
  const worth = worthOf(amount, rate);
  return Number(worth) ? `~ ${Localize.formatNumber(worth)} ${code}` : '';
}

export function amountWorth(worth: string, rate = 0): string {
  const decimal = parseDecimal(worth);
  return decimal && rate > 0 ? decimal.div(rate).decimalPlaces(6, half).toFixed() : '';
}

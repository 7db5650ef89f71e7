/**
 * Calculates what an exchange between the native asset and a token returns, and the lowest result to accept.
 */
import { ValueToIOU } from '#/ledger/model/monetary';
import { BigNumber } from '#/platform/decimal';

export const MarketDirection = {
  /** The user pays the native asset and receives the token. */
  SELL: 'SELL',
  BUY: 'BUY',
} as const;
export type MarketDirection = (typeof MarketDirection)[keyof typeof MarketDirection];

export interface Outcomes {
  expected: string;
  minimum: string;
}

const half = BigNumber.ROUND_HALF_UP;

/** `rate` is the number of units that the user receives for one unit that he pays. */
export function calculateOutcomes(
  amount: string,
  rate: BigNumber | undefined,
  direction: MarketDirection,
  slippagePercentage: number,
): Outcomes {
  if (!rate || !Number(amount)) return { expected: '0', minimum: '0' };
  const isToken = direction === MarketDirection.SELL;
  const written = (value: BigNumber) => {
    const text = value.decimalPlaces(isToken ? 8 : 6, half).toFixed();
    return isToken ? ValueToIOU(text) : text;
  };
  const lowestRate = rate.div(new BigNumber(100).plus(slippagePercentage).div(100));
  return { expected: written(rate.times(amount)), minimum: written(lowestRate.times(amount)) };
}

/** Returns the number of tokens for one unit of the native asset, for both directions. */
export function calculateExchangeRate(rate: BigNumber | undefined, direction: MarketDirection): string {
  if (!rate || rate.isZero()) return '0';
  const price = direction === MarketDirection.SELL ? rate : new BigNumber(1).div(rate);
  // An expensive token has a low price. It needs more decimals, so that people see a change of one percent.
  return (price.isLessThan(0.1) ? price.precision(3, half) : price.decimalPlaces(3, half)).toFixed();
}

/**
 * What a swap between the native asset and a token brings, and the least that will be accepted for it.
 */
import { ValueToIOU } from '#/ledger/model/monetary';
import { BigNumber } from '#/platform/decimal';

export const MarketDirection = {
  /** The native asset is paid, the token received. */
  SELL: 'SELL',
  BUY: 'BUY',
} as const;
export type MarketDirection = (typeof MarketDirection)[keyof typeof MarketDirection];

export interface Outcomes {
  expected: string;
  minimum: string;
}

const half = BigNumber.ROUND_HALF_UP;

/** `rate` is what one unit of the paid asset brings. */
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

/** In tokens for one unit of the native asset, whichever way the swap goes. */
export function calculateExchangeRate(rate: BigNumber | undefined, direction: MarketDirection): string {
  if (!rate || rate.isZero()) return '0';
  const price = direction === MarketDirection.SELL ? rate : new BigNumber(1).div(rate);
  // Of a dear token there is little in a native unit: that isn't nothing.
  return (price.isLessThan(0.01) ? price.precision(3, half) : price.decimalPlaces(3, half)).toFixed();
}

/**
 * Checks whether the ledger's order books can fill a trade at a fair price.
 */
import { within } from '#/base/within';
import type { Asset } from '#/ledger/model/fields';
import type { BigNumber } from '#/platform/decimal';
import { type Depth, walkBook } from './order-book';

export const Errors = {
  REQUESTED_LIQUIDITY_NOT_AVAILABLE: 'REQUESTED_LIQUIDITY_NOT_AVAILABLE',
  REVERSE_LIQUIDITY_NOT_AVAILABLE: 'REVERSE_LIQUIDITY_NOT_AVAILABLE',
  MAX_SPREAD_EXCEEDED: 'MAX_SPREAD_EXCEEDED',
  MAX_SLIPPAGE_EXCEEDED: 'MAX_SLIPPAGE_EXCEEDED',
  MAX_REVERSE_SLIPPAGE_EXCEEDED: 'MAX_REVERSE_SLIPPAGE_EXCEEDED',
} as const;
export type Errors = (typeof Errors)[keyof typeof Errors];

export interface Trade {
  from: Asset;
  to: Asset;
  /** In units of `from`. */
  amount: BigNumber;
}

/** Limits that are missing or 0 aren't checked. */
export interface BoundaryOptions {
  /**
   * With "from", the limits are percentages of the first of two compared prices. With any other value, they are
   * percentages of the second one.
   */
  rates?: string;
  timeoutSeconds?: number;
  maxSpreadPercentage?: number;
  maxSlippagePercentage?: number;
  maxSlippagePercentageReverse?: number;
  maxBookLines?: number;
}

/**
 * A rate alone doesn't mean that the trade is possible: it is also given when the offers don't
 * suffice. Only an empty `errors` means that no check failed.
 */
export interface Liquidity {
  /** The number of units of `to` for one unit of `from`. */
  rate?: BigNumber;
  errors: Errors[];
}

type Send = (request: { command: string }) => Promise<unknown>;

/**
 * Used if the options name no time, or 0. The same holds for the length of the book below.
 */
const slowestSeconds = 60;
const longestBook = 500;

export async function checkLiquidity(trade: Trade, options: BoundaryOptions, send: Send): Promise<Liquidity> {
  const { from, to, amount } = trade;
  const fetchBook = async (gets: Asset, pays: Asset): Promise<unknown[]> => {
    const limit = options.maxBookLines || longestBook;
    const request = { command: 'book_offers', taker_gets: gets, taker_pays: pays, limit };
    // `Object` turns an empty answer into an object without offers, so that it ends in the error
    // below. An empty list is valid, and means that nobody offers anything.
    const { offers } = Object(await send(request));
    if (!Array.isArray(offers)) throw new Error('The node gave no order book.');
    return offers;
  };
  // Both requests start together and share one time limit. If either fails, the whole check
  // rejects.
  const books = Promise.all([fetchBook(to, from), fetchBook(from, to)]);
  const [requested, reversed] = await within(
    options.timeoutSeconds || slowestSeconds,
    books,
    'Timeout fetching order book data',
  );

  const there = walkBook(requested, 'from', amount);
  // The way back is measured with the same amount and in the same unit as the way there, `to` for
  // one `from`. Only so can the two prices be compared.
  const back = walkBook(reversed, 'to', amount);
  return { rate: there?.average, errors: detectErrors(there, back, options) };
}

function detectErrors(there: Depth | undefined, back: Depth | undefined, options: BoundaryOptions): Errors[] {
  // Without a usable offer there is no price to compare, so the other checks are left out.
  if (!there) return [Errors.REQUESTED_LIQUIDITY_NOT_AVAILABLE];
  if (!back) return [Errors.REVERSE_LIQUIDITY_NOT_AVAILABLE];
  // From 0.5 to 0.48 the difference is 4.17% of the second price, but 4% of the first. With a
  // limit of 4, only the former exceeds it. The direction of the difference doesn't matter.
  const exceeds = (start: BigNumber, end: BigNumber, limit?: number) => {
    const ratio = options.rates === 'from' ? end.div(start) : start.div(end);
    return (
      Boolean(limit) &&
      ratio
        .minus(1)
        .abs()
        .times(100)
        .gt(limit ?? 0)
    );
  };
  // Several errors can apply at once, and they are returned in this order. If a book is too short,
  // its average covers all its usable offers.
  const checks: [Errors, boolean][] = [
    [Errors.REQUESTED_LIQUIDITY_NOT_AVAILABLE, !there.isFilled],
    [Errors.REVERSE_LIQUIDITY_NOT_AVAILABLE, !back.isFilled],
    [Errors.MAX_SPREAD_EXCEEDED, exceeds(there.best, back.best, options.maxSpreadPercentage)],
    [Errors.MAX_SLIPPAGE_EXCEEDED, exceeds(there.best, there.average, options.maxSlippagePercentage)],
    [Errors.MAX_REVERSE_SLIPPAGE_EXCEEDED, exceeds(back.best, back.average, options.maxSlippagePercentageReverse)],
  ];
  return checks.filter(([, isExceeded]) => isExceeded).map(([error]) => error);
}

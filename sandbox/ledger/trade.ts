/**
 * Trades with the offers of one order book, starting with the best.
 */
import { quality } from '#/ledger/codec/quality';
import { BigNumber } from '#/platform/decimal';
import { disown } from './accounts';
import { type Asset, amountOf, assetOf, decimal, isSameAsset, least, quantityOf, rounded, zero } from './amounts';
import type { Offer } from './entries';
import { feeRate, type Ground, move, spendable } from './funds';
import { hasExpired } from './time';
import type { State } from './view';

export interface Order {
  taker: string;
  /** The account that gets the wanted asset. */
  receiver: string;
  wanted: Asset;
  /** The largest amount of the wanted asset. */
  most: BigNumber;
  given: Asset;
  /**
   * The largest amount of the given asset. For payments it includes the issuer's fee; for offers the fee comes on top.
   */
  budget: BigNumber;
  /** For offers only: the highest price for one unit, and whether offers with exactly this price are skipped. */
  limit?: { price: BigNumber; isPassive: boolean };
}

interface BookOffer {
  index: string;
  offer: Offer;
  /** The price of one unit for the taker. */
  price: BigNumber;
}

export function bookOf(state: State, wanted: Asset, given: Asset): BookOffer[] {
  const found: BookOffer[] = [];
  for (const [index, offer] of state.entries()) {
    if (offer.LedgerEntryType !== 'Offer') continue;
    if (!isSameAsset(assetOf(offer.TakerGets), wanted) || !isSameAsset(assetOf(offer.TakerPays), given)) continue;
    // The price of an offer never changes, even if only a small rest is left.
    found.push({ index, offer, price: decimal(quality.decode(offer.BookDirectory).toFixed()) });
  }
  return found.sort((a, b) => a.price.comparedTo(b.price) ?? 0);
}

export interface Deal {
  got: BigNumber;
  given: BigNumber;
  /** What was given, including the issuer's fee. */
  paid: BigNumber;
}

export function trade(ground: Ground & { now: number }, order: Order): Deal {
  const { view, now } = ground;
  const { taker, wanted, given, limit } = order;
  const deal: Deal = { got: zero, given: zero, paid: zero };

  for (const { index, price } of bookOf(view, wanted, given)) {
    if (limit && (price.gt(limit.price) || (limit.isPassive && price.eq(limit.price)))) break;
    const offer = view.find('Offer', index);
    const isOwn = offer?.Account === taker;
    // A payment skips the payer's own offers. A new offer replaces own offers that it would trade with.
    if (!offer || (isOwn && !limit)) continue;
    if (isOwn || hasExpired(offer, now)) {
      removeOffer(ground, index, offer);
      continue;
    }
    const isTaken = take(ground, order, offer, price, deal);
    const isLeft = quantityOf(offer.TakerGets).gt(0) && quantityOf(offer.TakerPays).gt(0);
    const isFunded = rounded(spendable(ground, offer.Account, wanted, order.receiver), wanted).gt(0);
    if (!isLeft || !isFunded) removeOffer(ground, index, offer);
    if (deal.got.gte(order.most) || (!isTaken && isFunded)) break;
  }
  return { got: rounded(deal.got, wanted), given: rounded(deal.given, given), paid: rounded(deal.paid, given) };
}

/** Takes as much of one offer as both sides can pay for. Returns `true` if something was traded. */
function take(ground: Ground, order: Order, offer: Offer, price: BigNumber, deal: Deal): boolean {
  const { view } = ground;
  const { taker, receiver, wanted, given, limit, budget } = order;
  const [gets, pays] = [quantityOf(offer.TakerGets), quantityOf(offer.TakerPays)];
  const feeIn = feeRate(view, given, taker, offer.Account);
  const feeOut = feeRate(view, wanted, offer.Account, receiver);
  // A payment also pays the issuer's fee for the wanted asset. In a trade, the owner of the offer pays it.
  const bought = limit ? decimal(1) : feeOut;

  const left = limit ? budget.minus(deal.given) : budget.minus(deal.paid).div(feeIn);
  const affordable = least(left, spendable(ground, taker, given, offer.Account).div(feeIn)).div(price);
  const funded = spendable(ground, offer.Account, wanted, receiver).div(feeOut);
  const arrives = rounded(least(gets.div(bought), affordable.div(bought), funded, order.most.minus(deal.got)), wanted);
  if (arrives.lte(0)) return false;

  const taken = least(rounded(arrives.times(bought), wanted), gets);
  const cost = taken.eq(gets) ? pays : costOf(taken.times(price), given);
  move(view, given, taker, offer.Account, cost);
  move(view, wanted, offer.Account, receiver, arrives);
  offer.TakerGets = amountOf(wanted, gets.minus(taken));
  offer.TakerPays = amountOf(given, pays.minus(cost));
  deal.got = deal.got.plus(arrives);
  deal.given = deal.given.plus(cost);
  deal.paid = deal.paid.plus(cost.times(feeIn));
  return true;
}

/** Rounds up to whole drops, so that nothing is sold below its price. */
function costOf(value: BigNumber, asset: Asset): BigNumber {
  return asset.issuer ? rounded(value, asset) : value.integerValue(BigNumber.ROUND_UP);
}

export function removeOffer({ view }: Ground, index: string, offer: Offer): void {
  view.delete(index);
  disown(view, offer.Account);
}

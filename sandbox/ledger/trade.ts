/**
 * Takes offers of one order book, the best first.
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
  /** Who gets what the taker pays for. */
  receiver: string;
  wanted: Asset;
  /** Of the wanted asset. */
  most: BigNumber;
  given: Asset;
  /** Of the given asset. Who pays somebody has the issuer's fee in it; for who trades it comes on top. */
  budget: BigNumber;
  /** For offers only: the most that one unit may cost, and whether offers at just this price are left alone. */
  limit?: { price: BigNumber; isPassive: boolean };
}

interface BookOffer {
  index: string;
  offer: Offer;
  /** What the taker pays for a unit. */
  price: BigNumber;
}

export function bookOf(state: State, wanted: Asset, given: Asset): BookOffer[] {
  const found: BookOffer[] = [];
  for (const [index, offer] of state.entries()) {
    if (offer.LedgerEntryType !== 'Offer') continue;
    if (!isSameAsset(assetOf(offer.TakerGets), wanted) || !isSameAsset(assetOf(offer.TakerPays), given)) continue;
    // An offer keeps its price, however little is left of it.
    found.push({ index, offer, price: decimal(quality.decode(offer.BookDirectory).toFixed()) });
  }
  return found.sort((a, b) => a.price.comparedTo(b.price) ?? 0);
}

export interface Deal {
  got: BigNumber;
  given: BigNumber;
  /** What was given, and the fee of its issuer. */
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
    // A payment leaves the payer's own offers alone; a new offer takes the place of those that it would meet.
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

/** As much of one offer as both sides can pay for. Tells whether that was anything. */
function take(ground: Ground, order: Order, offer: Offer, price: BigNumber, deal: Deal): boolean {
  const { view } = ground;
  const { taker, receiver, wanted, given, limit, budget } = order;
  const [gets, pays] = [quantityOf(offer.TakerGets), quantityOf(offer.TakerPays)];
  const feeIn = feeRate(view, given, taker, offer.Account);
  const feeOut = feeRate(view, wanted, offer.Account, receiver);
  // Who pays somebody buys the issuer's fee too. Who trades leaves it to the other side.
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

/** The part of a drop counts whole: nothing is sold for less than its price. */
function costOf(value: BigNumber, asset: Asset): BigNumber {
  return asset.issuer ? rounded(value, asset) : value.integerValue(BigNumber.ROUND_UP);
}

export function removeOffer({ view }: Ground, index: string, offer: Offer): void {
  view.delete(index);
  disown(view, offer.Account);
}

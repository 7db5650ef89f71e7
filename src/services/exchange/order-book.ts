/**
 * Calculates which offers of an order book are needed for an amount, starting with the best.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { ledgerEpoch, ledgerNow } from '#/platform/ledger-client/ledger-clock';

interface Offer {
  /** The asset that is paid, in whole units. The amount of the trade is in this asset. */
  from: BigNumber;
  to: BigNumber;
}

/** Prices are in units of `to` for one unit of `from`. */
export interface Depth {
  /** The price of the best offer. */
  best: BigNumber;
  /** The average price of all offers that are needed. The last one counts completely. */
  average: BigNumber;
  isFilled: boolean;
}

/**
 * `offers` is the node's list, with the best price first. In the requested book, takers pay `from`; in the reversed
 * book, they receive it. Returns `undefined` if there is no usable offer.
 */
export function walkBook(offers: unknown[], takersPay: 'from' | 'to', amount: BigNumber): Depth | undefined {
  let from = new BigNumber(0);
  let to = new BigNumber(0);
  let best: BigNumber | undefined;
  for (const entry of offers) {
    const offer = readOffer(entry, takersPay);
    if (!offer) continue;
    from = from.plus(offer.from);
    to = to.plus(offer.to);
    best ??= to.div(from);
    if (from.gte(amount)) return { best, average: to.div(from), isFilled: true };
  }
  return best && { best, average: to.div(from), isFilled: false };
}

/** Returns `undefined` if the offer has expired or its owner can't pay. */
function readOffer(entry: unknown, takersPay: 'from' | 'to'): Offer | undefined {
  const offer = Object(entry);
  if (offer.Expiration && offer.Expiration < ledgerNow() / 1000 - ledgerEpoch) return undefined;
  const pays = unitsOf(offer.taker_pays_funded ?? offer.TakerPays);
  const gets = unitsOf(offer.taker_gets_funded ?? offer.TakerGets);
  if (!pays?.gt(0) || !gets?.gt(0)) return undefined;
  return takersPay === 'from' ? { from: pays, to: gets } : { from: gets, to: pays };
}

/** A text is an amount of the native asset in drops, and an object is a token. */
const unitsOf = (amount: unknown): BigNumber | undefined =>
  typeof amount === 'string' ? parseDecimal(amount)?.div(DROPS_PER_UNIT) : parseDecimal(Object(amount).value);

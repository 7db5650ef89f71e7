/**
 * Walks through an order book from its best offer to the one that completes an amount.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { ledgerEpoch, ledgerNow } from '#/platform/ledger-client/ledger-clock';

interface Offer {
  /** What the trade starts from, in whole units. The amount to fill is counted in it. */
  from: BigNumber;
  to: BigNumber;
}

/** Prices are in units of `to` for one unit of `from`. */
export interface Depth {
  /** Price of the best offer. */
  best: BigNumber;
  /** Price over all offers that the amount takes; the last of them counts whole. */
  average: BigNumber;
  isFilled: boolean;
}

/**
 * `offers` is what the node lists, best price first. In the requested book takers pay `from`; in the reversed one they get
 * it back. Nothing when no offer can be used.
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

/** Nothing for an offer that has expired, or whose owner can't pay. */
function readOffer(entry: unknown, takersPay: 'from' | 'to'): Offer | undefined {
  const offer = Object(entry);
  if (offer.Expiration && offer.Expiration < ledgerNow() / 1000 - ledgerEpoch) return undefined;
  const pays = unitsOf(offer.taker_pays_funded ?? offer.TakerPays);
  const gets = unitsOf(offer.taker_gets_funded ?? offer.TakerGets);
  if (!pays?.gt(0) || !gets?.gt(0)) return undefined;
  return takersPay === 'from' ? { from: pays, to: gets } : { from: gets, to: pays };
}

/** The native asset comes in drops, a token as a record. */
const unitsOf = (amount: unknown): BigNumber | undefined =>
  typeof amount === 'string' ? parseDecimal(amount)?.div(DROPS_PER_UNIT) : parseDecimal(Object(amount).value);

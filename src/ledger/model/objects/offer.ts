/**
 * An offer on the order book, which everybody can accept.
 */
import { exchangeRate, tradeLines } from '#/ledger/model/exchange-rate';
import { dateWords, direction, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, Hash256, RippleTime, UInt32, UInt64 } from '#/ledger/model/fields';
import { ledgerObject } from './ledger-object';

/**
 * `Expiration` feeds the expiry and the sorting date of the base class.
 */
export class Offer extends ledgerObject('Offer', {
  Account: AccountID,
  TakerPays: Amount,
  TakerGets: Amount,
  Expiration: RippleTime,
  BookDirectory: Hash256,
  BookNode: UInt64,
  OfferID: Hash256,
  Sequence: UInt32,
}) {
  /** Cancel the offer with this number. */
  get OfferSequence(): number | undefined {
    // The offer's own `Sequence` is the number by which a cancelling transaction refers to it.
    return this.Sequence;
  }

  /**
   * Is `undefined` if no rate can be formed, for example when `TakerPays` is '0'.
   */
  get Rate(): number | undefined {
    return exchangeRate(this);
  }
}

export const OfferInfo: Explanation<Offer> = {
  label: 'global.offer',
  lines: (item) => [
    ...tradeLines(item),
    line('events.theTransactionHasAOfferId', { offerId: item.OfferID }),
    line('events.theOfferExpiresAtUnlessCanceledOrConsumed', { expiration: dateWords(item.Expiration) }),
  ],
  // The names are from the taker's side, so for the owner they are reversed: `TakerPays` comes in
  // and `TakerGets` goes out.
  factor: ({ Account, TakerPays, TakerGets }, viewer) => [
    factor(TakerPays, 'POTENTIAL_EFFECT', direction(viewer, { payee: Account })),
    factor(TakerGets, 'POTENTIAL_EFFECT', direction(viewer, { payer: Account })),
  ],
};

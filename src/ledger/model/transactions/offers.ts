/**
 * Transactions for offers on the order book.
 */
import { Localize } from '#/base/localize';
import { exchangeRate, tradeLines } from '#/ledger/model/exchange-rate';
import { dateWords, type Explanation, factor, line } from '#/ledger/model/explanation';
import { Amount, Hash256, RippleTime, UInt32 } from '#/ledger/model/fields';
import { EncodeLedgerIndex } from '#/ledger/model/identifiers';
import { transaction } from '#/ledger/model/transaction';
import type { OfferStatus } from '#/ledger/model/types';
import { hasSwapped } from './outcome';

export class OfferCreate extends transaction('OfferCreate', {
  TakerPays: Amount,
  TakerGets: Amount,
  Expiration: RippleTime,
  OfferID: Hash256,
  /** The number of an earlier offer that this one replaces. */
  OfferSequence: UInt32,
  DomainID: Hash256,
}) {
  get Rate(): number | undefined {
    return exchangeRate(this);
  }

  /** Returns what happened to the offer. For other accounts, it tells whether they have traded. */
  GetOfferStatus(address: string): OfferStatus {
    if (address !== this.Account) {
      return hasSwapped(this, address) ? 'PARTIALLY_FILLED' : 'UNKNOWN';
    }
    // The ledger identifies an offer by its sequence number or ticket.
    const sequence = this.Sequence || this.TicketSequence;
    const index = sequence && EncodeLedgerIndex(address, sequence);
    return index ? this.Meta.parseOfferStatusChange(address, index) : 'UNKNOWN';
  }
}

export const OfferCreateInfo: Explanation<OfferCreate> = {
  label: (item, viewer) =>
    Localize.t(
      ['FILLED', 'PARTIALLY_FILLED'].includes(item.GetOfferStatus(viewer))
        ? 'events.exchangedAssets'
        : 'events.createOffer',
    ),

  lines: (item) => [
    ...tradeLines(item),
    line('events.theTransactionIsAlsoCancelOffer', { address: item.Account, offerSequence: item.OfferSequence }),
    line('events.theTransactionHasAOfferId', { offerId: item.OfferID }),
    line('events.theOfferExpiresAtUnlessCanceledOrConsumed', { expiration: dateWords(item.Expiration) }),
  ],

  factor(item, viewer) {
    // Other accounts are affected if this offer has traded with one of theirs.
    if (viewer !== item.Account) return [];
    const isOver = item.TransactionResult.success && item.GetOfferStatus(viewer) === 'KILLED';
    return [
      factor(item.TakerPays, 'POTENTIAL_EFFECT', isOver ? undefined : 'INC'),
      factor(item.TakerGets, 'POTENTIAL_EFFECT', isOver ? undefined : 'DEC'),
    ];
  },
};

export class OfferCancel extends transaction('OfferCancel', { OfferSequence: UInt32, OfferID: Hash256 }) {}

export const OfferCancelInfo: Explanation<OfferCancel> = {
  label: 'events.cancelOffer',
  lines: ({ Account: address, OfferSequence: offerSequence, OfferID: offerId }) => [
    line('events.theTransactionWillCancelOffer', { address, offerSequence }),
    line('events.theTransactionHasAOfferId', { offerId }),
  ],
};

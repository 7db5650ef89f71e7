/**
 * Moves an amount to another account. The sender may pay with another currency, which is exchanged on the way.
 */
import { Localize } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { amountWords, type Explanation, line, phrase, transfer } from '#/ledger/model/explanation';
import { AccountID, Amount, type AmountValue, Hash256, PathSet, STArray, UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';
import { deliveredAmount, hasSwapped, movedAmount } from './outcome';

export class Payment extends transaction('Payment', {
  Amount,
  Destination: AccountID,
  DestinationTag: UInt32,
  InvoiceID: Hash256,
  SendMax: Amount,
  DeliverMin: Amount,
  Paths: PathSet,
  CredentialIDs: STArray,
  DomainID: Hash256,
}) {
  get DeliveredAmount(): AmountValue | undefined {
    return deliveredAmount(this._meta) ?? this.Amount;
  }

  /** `true` if less than `Amount` may arrive. */
  get isPartial(): boolean {
    return (Number(this._tx.Flags) & transactionFlags.Payment.tfPartialPayment) !== 0;
  }

  /** The least that arrives if the payment succeeds. */
  get LeastDelivered(): AmountValue | undefined {
    const { Amount, DeliverMin, isPartial } = this;
    return isPartial ? (DeliverMin ?? (Amount && { ...Amount, value: '0' })) : Amount;
  }
}

export const PaymentInfo: Explanation<Payment> = {
  label(item, viewer) {
    const { DEC, INC } = item.BalanceChange(viewer);
    if (hasSwapped(item, viewer)) return Localize.t('events.exchangedAssets');
    // The viewer's balance hasn't changed, or the tokens only passed through the viewer's account.
    if (DEC.length > 0 === INC.length > 0) return Localize.t('global.payment');
    return Localize.t(INC.length > 0 ? 'events.paymentReceived' : 'events.paymentSent');
  },

  lines: ({ SourceTag, DestinationTag, Amount, SendMax, CredentialIDs }) => [
    line('events.thePaymentHasASourceTag', { tag: SourceTag }),
    line('events.thePaymentHasADestinationTag', { tag: DestinationTag }),
    line('events.itWasInstructedToDeliver', amountWords(Amount)),
    line('events.bySpendingUpTo', amountWords(SendMax)),
    line('events.thePaymentIncludesCredentialIds', { credentialIDs: phrase(CredentialIDs?.join(', ')) }),
  ],

  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),

  // The viewer may be neither the sender nor the receiver.
  through: ({ Account, Destination, Meta }, viewer) =>
    viewer === Account || viewer === Destination || !Meta.touches(viewer) ? undefined : { address: viewer },

  factor(item, viewer) {
    const { Account, Destination, DeliveredAmount } = item;
    // Only the sender pays the fee.
    const sides = viewer === Account ? [Account, Destination] : [Destination, Account];
    return transfer(item, movedAmount(item, DeliveredAmount, ...sides), 'IMMEDIATE_EFFECT', viewer);
  },
};

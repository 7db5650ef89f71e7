/**
 * A check lets its destination take an amount from whoever wrote it, up to a maximum, when it wants to.
 */
import { direction, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, type AmountValue, Hash256, RippleTime, UInt32 } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { hasPassed } from '#/ledger/model/objects/ledger-object';
import { transaction } from '#/ledger/model/transaction';
import { directionUnlessFailed } from './outcome';
import { amountWords } from './words';

export class CheckCreate extends transaction('CheckCreate', {
  Destination: AccountID,
  DestinationTag: UInt32,
  SendMax: Amount,
  Expiration: RippleTime,
  InvoiceID: Hash256,
}) {}

export const CheckCreateInfo: Explanation<CheckCreate> = {
  label: 'events.createCheck',
  lines: ({ Account, Destination, SourceTag, DestinationTag, SendMax }) => [
    line('events.theCheckIsFromTo', { address: Account, destination: Destination }),
    line('events.theCheckHasASourceTag', { tag: SourceTag }),
    line('events.theCheckHasADestinationTag', { tag: DestinationTag }),
    line('events.maximumAmountCheckIsAllowToDebit', {
      value: SendMax?.value,
      currency: NormalizeCurrencyCode(SendMax?.currency),
    }),
  ],
  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),
  factor: (item, viewer) => [
    factor(
      item.SendMax,
      'POTENTIAL_EFFECT',
      directionUnlessFailed(item, viewer, { payer: item.Account, payee: item.Destination }),
    ),
  ],
};

export class CheckCash extends transaction('CheckCash', { CheckID: Hash256, Amount, DeliverMin: Amount }) {
  private check?: CheckCreate;

  /**
   * As it was written. Before the signature it is whoever loads the check that tells it; afterwards only a success has
   * it in the metadata.
   */
  get Check(): CheckCreate | undefined {
    const entry = this.check ? undefined : this.Meta.deletedEntry('Check');
    if (entry) this.check = new CheckCreate(entry);
    return this.check;
  }

  set Check(check: CheckCreate | undefined) {
    this.check = check;
  }

  get isExpired(): boolean {
    return hasPassed(this.Check?.Expiration);
  }

  /** All of it, or at least so much. */
  get CashAmount(): AmountValue | undefined {
    return this.Amount ?? this.DeliverMin;
  }
}

export const CheckCashInfo: Explanation<CheckCash> = {
  label: 'events.cashCheck',
  lines: ({ Account, CheckID, CashAmount }) => [
    CashAmount
      ? line('events.itWasInstructedToDeliverByCashingCheck', {
          ...amountWords(CashAmount),
          // Nobody but its destination can cash a check.
          address: Account,
          checkId: CheckID,
        })
      : 'Amount or DeliverMin field is required!',
  ],
  start: ({ Check }) => ({ address: Check?.Account }),
  end: ({ Account }) => ({ address: Account }),
  // Without the check nothing has been paid, and nobody knows by whom.
  factor: ({ Account, Check, CashAmount }, viewer) => [
    factor(CashAmount, 'IMMEDIATE_EFFECT', Check && direction(viewer, { payer: Check.Account, payee: Account })),
  ],
};

export class CheckCancel extends transaction('CheckCancel', { CheckID: Hash256 }) {
  /** Told by whoever loads it, before the signature. */
  Check?: CheckCreate;

  get isExpired(): boolean {
    return hasPassed(this.Check?.Expiration);
  }
}

export const CheckCancelInfo: Explanation<CheckCancel> = {
  label: 'events.cancelCheck',
  lines: ({ CheckID: checkId }) => [line('events.theTransactionWillCancelCheckWithId', { checkId })],
};

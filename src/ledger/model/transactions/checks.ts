/**
 * Transactions for checks. The receiver of a check can take an amount from its writer, up to a maximum, at any time.
 */
import { amountWords, direction, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, type AmountValue, Hash256, RippleTime, UInt32 } from '#/ledger/model/fields';
import { CheckInfo } from '#/ledger/model/objects/check';
import { hasPassed } from '#/ledger/model/objects/ledger-object';
import { transaction } from '#/ledger/model/transaction';

export class CheckCreate extends transaction('CheckCreate', {
  Destination: AccountID,
  DestinationTag: UInt32,
  SendMax: Amount,
  Expiration: RippleTime,
  InvoiceID: Hash256,
}) {}

export const CheckCreateInfo: Explanation<CheckCreate> = { ...CheckInfo, label: 'events.createCheck' };

export class CheckCash extends transaction('CheckCash', { CheckID: Hash256, Amount, DeliverMin: Amount }) {
  private check?: CheckCreate;

  /**
   * The check itself. Before the signature, the code that loads it sets this member. Afterwards it comes from the
   * metadata, if the transaction has succeeded.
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

  /** An exact amount, or a minimum. */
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
          // Only the receiver can cash a check.
          address: Account,
          checkId: CheckID,
        })
      : 'Amount or DeliverMin field is required!',
  ],
  start: ({ Check }) => ({ address: Check?.Account }),
  end: ({ Account }) => ({ address: Account }),
  // Without the check, the payer is unknown, and nothing was paid.
  factor: ({ Account, Check, CashAmount }, viewer) => [
    factor(CashAmount, 'IMMEDIATE_EFFECT', Check && direction(viewer, { payer: Check.Account, payee: Account })),
  ],
};

export class CheckCancel extends transaction('CheckCancel', { CheckID: Hash256 }) {
  /** Set by the code that loads the check, before the signature. */
  Check?: CheckCreate;

  get isExpired(): boolean {
    return hasPassed(this.Check?.Expiration);
  }
}

export const CheckCancelInfo: Explanation<CheckCancel> = {
  label: 'events.cancelCheck',
  lines: ({ CheckID: checkId }) => [line('events.theTransactionWillCancelCheckWithId', { checkId })],
};

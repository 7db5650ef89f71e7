/**
 * An escrow: an amount that is locked until the receiver may have it or the owner may take it back.
 */
import {
  amountWords,
  dateWords,
  type Explainable,
  type Explanation,
  hasFailed,
  line,
  transfer,
} from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, RippleTime, UInt32, UInt64 } from '#/ledger/model/fields';
import { hasPassed, ledgerObject } from './ledger-object';

/**
 * An escrow has no `Expiration` field. Its two times take over that role through the overrides
 * below.
 */
export class Escrow extends ledgerObject('Escrow', {
  Account: AccountID,
  Amount,
  Destination: AccountID,
  DestinationTag: UInt32,
  SourceTag: UInt32,
  CancelAfter: RippleTime,
  FinishAfter: RippleTime,
  Condition: Blob,
  DestinationNode: UInt64,
  Sequence: UInt32,
}) {
  /**
   * Sorts by the time from which it can be finished, or else by the time of cancelling. With
   * neither, it is `undefined`.
   */
  override get Date(): string | undefined {
    return this.FinishAfter ?? this.CancelAfter;
  }

  /**
   * `isExpired` in the base class reads this getter, so it becomes true once `CancelAfter` has
   * passed.
   */
  override get Expiry(): string | undefined {
    return this.CancelAfter;
  }

  /**
   * True while `FinishAfter` < ledger time <= `CancelAfter`, since `hasPassed` is strict. A
   * missing time sets no limit, so an escrow without times can be finished. `Condition` isn't
   * considered.
   */
  get canFinish(): boolean {
    return !this.isExpired && (this.FinishAfter === undefined || hasPassed(this.FinishAfter));
  }
}

type EscrowTerms = Pick<
  Escrow,
  'Account' | 'Amount' | 'Destination' | 'DestinationTag' | 'CancelAfter' | 'FinishAfter'
>;

/** Also explains the transaction that makes the escrow. */
export const EscrowInfo: Explanation<EscrowTerms & Pick<Explainable, 'TransactionResult'>> = {
  label: 'global.escrow',
  // A failed transaction has locked nothing, so the line about the escrowed amount is left out.
  lines: (item) => [
    line('events.theEscrowIsFromTo', { account: item.Account, destination: item.Destination }),
    line('events.theEscrowHasADestinationTag', { tag: item.DestinationTag }),
    hasFailed(item) ? undefined : line('events.itEscrowedWithCurrency', amountWords(item.Amount)),
    line('events.itCanBeCanceledAfter', { date: dateWords(item.CancelAfter) }),
    line('events.itCanBeFinishedAfter', { date: dateWords(item.FinishAfter) }),
  ],
  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),
  factor: (item, viewer) => transfer(item, item.Amount, 'POTENTIAL_EFFECT', viewer),
};

/**
 * An escrow: an amount that is locked until the receiver may have it or the owner may take it back.
 */
import { amountWords, dateWords, direction, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, RippleTime, UInt32, UInt64 } from '#/ledger/model/fields';
import { hasPassed, ledgerObject } from './ledger-object';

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
  override get Date(): string | undefined {
    return this.FinishAfter ?? this.CancelAfter;
  }

  override get Expiry(): string | undefined {
    return this.CancelAfter;
  }

  get canFinish(): boolean {
    return !this.isExpired && (this.FinishAfter === undefined || hasPassed(this.FinishAfter));
  }
}

export const EscrowInfo: Explanation<Escrow> = {
  label: 'global.escrow',
  lines: ({ Account: account, Destination: destination, DestinationTag: tag, Amount, CancelAfter, FinishAfter }) => [
    line('events.theEscrowIsFromTo', { account, destination }),
    line('events.theEscrowHasADestinationTag', { tag }),
    line('events.itEscrowedWithCurrency', amountWords(Amount)),
    line('events.itCanBeCanceledAfter', { date: dateWords(CancelAfter) }),
    line('events.itCanBeFinishedAfter', { date: dateWords(FinishAfter) }),
  ],
  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),
  factor: ({ Account, Destination, Amount }, viewer) => [
    factor(Amount, 'POTENTIAL_EFFECT', direction(viewer, { payer: Account, payee: Destination })),
  ],
};

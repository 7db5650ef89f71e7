/**
 * Transactions for escrows: an amount is locked for a receiver until a certain time, until a condition is met, or both.
 */
import { amountWords, type Explanation, factor, line } from '#/ledger/model/explanation';
import { AccountID, Amount, Blob, Hash256, type Json, RippleTime, STArray, UInt32 } from '#/ledger/model/fields';
import { EncodeLedgerIndex } from '#/ledger/model/identifiers';
import { EscrowInfo } from '#/ledger/model/objects/escrow';
import { transaction } from '#/ledger/model/transaction';
import { movedAmount } from './outcome';

export class EscrowCreate extends transaction('EscrowCreate', {
  Amount,
  Destination: AccountID,
  DestinationTag: UInt32,
  CancelAfter: RippleTime,
  FinishAfter: RippleTime,
  Condition: Blob,
}) {}

export const EscrowCreateInfo: Explanation<EscrowCreate> = { ...EscrowInfo, label: 'events.createEscrow' };

/** Returns the id of the escrow that the transaction names, or `undefined` while it doesn't name one. */
export function escrowIdOf({ EscrowID, Owner, OfferSequence }: EscrowFinish | EscrowCancel): string | undefined {
  if (EscrowID || !Owner || OfferSequence === undefined) return EscrowID;
  return EncodeLedgerIndex(Owner, OfferSequence, 'Escrow') || undefined;
}

export class EscrowFinish extends transaction('EscrowFinish', {
  Owner: AccountID,
  OfferSequence: UInt32,
  Condition: Blob,
  Fulfillment: Blob,
  EscrowID: Hash256,
  CredentialIDs: STArray,
}) {
  private released?: EscrowCreate;

  /**
   * The escrow that was made earlier. Before a success, it is only known if the review has loaded it. Otherwise, all its
   * members are `undefined`.
   */
  get Escrow(): EscrowCreate {
    const entry = this.released ? undefined : this.Meta.deletedEntry('Escrow');
    if (entry) this.released = new EscrowCreate(entry);
    return this.released ?? new EscrowCreate(this.NamedEntries.get(escrowIdOf(this) ?? ''));
  }
}

export const EscrowFinishInfo: Explanation<EscrowFinish> = {
  label: 'events.finishEscrow',
  lines: ({ Account: address, Owner: owner, EscrowID: escrowId, Escrow }) => [
    line('events.escrowFinishExplain', {
      address,
      ...amountWords(Escrow.Amount),
      destination: Escrow.Destination,
    }),
    line('events.theEscrowHasADestinationTag', { tag: Escrow.DestinationTag }),
    line('events.theTransactionHasAEscrowId', { escrowId }),
    line('events.theEscrowWasCreatedBy', { owner }),
  ],
  start: ({ Owner }) => ({ address: Owner }),
  end: ({ Escrow }) => ({ address: Escrow.Destination, tag: Escrow.DestinationTag }),
  // The amount left the owner's account when the escrow was made.
  factor(item, viewer) {
    const { Amount, Destination } = item.Escrow;
    return [
      viewer === Destination
        ? factor(movedAmount(item, Amount, Destination), 'IMMEDIATE_EFFECT', 'INC')
        : factor(Amount, 'NO_EFFECT'),
    ];
  },
};

export class EscrowCancel extends transaction('EscrowCancel', {
  Owner: AccountID,
  OfferSequence: UInt32,
  EscrowID: Hash256,
}) {
  /**
   * In requests, `AccountTxnID` names the transaction that made the escrow. For the ledger, it means the sender's last
   * transaction, and any other value is refused.
   */
  override get JsonForSigning(): Json {
    const { AccountTxnID: _, ...signed } = super.JsonForSigning;
    return signed;
  }
}

export const EscrowCancelInfo: Explanation<EscrowCancel> = {
  label: 'events.cancelEscrow',
  lines: ({ Type, EscrowID, Owner: owner }) => [
    `This is an ${Type} transaction`,
    line('events.theTransactionHasAEscrowId', { escrowId: EscrowID || undefined }),
    line('events.theEscrowWasCreatedBy', { owner }),
  ],
};

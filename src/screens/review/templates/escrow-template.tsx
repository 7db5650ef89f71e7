/**
 * Templates for finishing and cancelling an escrow. The ledger finds the escrow by the sequence number of the
 * transaction that created it. If the request only has the hash of that transaction, the number is loaded. With it, the
 * escrow itself is loaded, because only that says how much money moves, and to whom.
 */
import { useLayoutEffect } from 'react';
import { Localize } from '#/base/localize';
import { numberOf } from '#/base/unknown';
import { type EscrowCancel, EscrowCreate, type EscrowFinish, escrowIdOf } from '#/ledger/model/transactions/escrows';
import { LedgerService } from '#/ledger/network/ledger-service';
import { LoadFailure } from '#/screens/components/load-failure';
import { useAnswer } from '#/screens/components/use-answer';
import { FormField } from '#/ui/kit';
import { useHold } from './holds';
import { RowList } from './row-list';
import { account, amount, text } from './rows';
import type { PropsFor } from './template-props';
import { useNamedEntry } from './use-named-entry';

export function EscrowFinishTemplate(props: PropsFor<EscrowFinish>) {
  return <EscrowRows origin={props.transaction.PreviousTxnID} review={props} />;
}

export function EscrowCancelTemplate(props: PropsFor<EscrowCancel>) {
  const { AccountTxnID, PreviousTxnID } = props.transaction;
  return <EscrowRows origin={AccountTxnID ?? PreviousTxnID} review={props} />;
}

type Review = PropsFor<EscrowFinish> | PropsFor<EscrowCancel>;

interface EscrowRowsProps {
  review: Review;
  /** The hash of the transaction that created the escrow. */
  origin?: string;
}

function EscrowRows({ review, origin }: EscrowRowsProps) {
  const { transaction, forceRender } = review;
  const isMissing = transaction.OfferSequence === undefined;
  const { state, answer: sequence, load } = useAnswer(isMissing ? origin : undefined, findSequence);
  // The ledger would refuse the transaction without that number.
  useHold(isMissing && origin !== undefined && !(state === 'failed' && transaction.EscrowID));

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the number has arrived.
  useLayoutEffect(() => {
    if (!sequence) return;
    transaction.OfferSequence = sequence;
    forceRender();
  }, [sequence]);

  const { Owner, OfferSequence, EscrowID } = transaction;
  const id = escrowIdOf(transaction);
  return (
    <>
      {id ? <LockedMoney id={id} key={id} review={review} /> : null}
      <RowList
        review={review}
        rows={{
          Owner: account('global.owner', Owner),
          OfferSequence: text('global.offerSequence', OfferSequence),
          EscrowID: text('global.escrowID', EscrowID),
        }}
      />
      {isMissing && state === 'failed' && !EscrowID ? (
        <FormField caption={Localize.t('global.offerSequence')}>
          <LoadFailure label={Localize.t('payload.nodeCannotTell')} onRetry={load} />
        </FormField>
      ) : null}
    </>
  );
}

function LockedMoney({ id, review }: { id: string; review: Review }) {
  const { state, entry } = useNamedEntry(review, 'Escrow', id);
  useHold(state === 'loading');
  const { Destination, DestinationTag, Amount } = new EscrowCreate(entry);
  // A cancelled escrow returns the money to its owner, who is shown anyway.
  const isPaid = review.transaction.Type === 'EscrowFinish';
  const receiver = isPaid ? account('global.to', Destination, DestinationTag) : undefined;
  return <RowList review={review} rows={[receiver, amount('global.amount', Amount)]} />;
}

/** Rejects if the node doesn't know the transaction. Many nodes only keep the last few days. */
async function findSequence(hash: string): Promise<number> {
  const { Sequence, TicketSequence } = await LedgerService.getTransaction(hash);
  const sequence = numberOf(Sequence) || numberOf(TicketSequence);
  if (!sequence) throw new Error('The node does not know the transaction.');
  return sequence;
}

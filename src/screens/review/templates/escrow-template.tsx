/**
 * Templates for finishing and cancelling an escrow. The ledger finds the escrow by the sequence number of the
 * transaction that created it. If the request only has the hash of that transaction, the number is loaded. With it, the
 * escrow itself is loaded, because only that says how much money moves, and to whom.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { numberOf } from '#/base/unknown';
import { needed } from '#/base/within';
import { type EscrowCancel, EscrowCreate, type EscrowFinish, escrowIdOf } from '#/ledger/model/transactions/escrows';
import { LedgerService } from '#/ledger/network/ledger-service';
import { LoadFailure } from '#/screens/components/load-failure';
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
  const [search, setSearch] = useState<'running' | 'failed' | 'over'>(
    transaction.OfferSequence === undefined && origin ? 'running' : 'over',
  );
  // The ledger would refuse the transaction without that number.
  useHold(search !== 'over');

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each search.
  useEffect(() => {
    if (search !== 'running' || !origin) return;
    let isWanted = true;
    findSequence(origin).then((found) => {
      if (!isWanted) return;
      if (found) transaction.OfferSequence = found;
      setSearch(found || transaction.EscrowID ? 'over' : 'failed');
      forceRender();
    });
    return () => {
      isWanted = false;
    };
  }, [search]);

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
      {search === 'failed' ? (
        <FormField caption={Localize.t('global.offerSequence')}>
          <LoadFailure label={Localize.t('payload.nodeCannotTell')} onRetry={() => setSearch('running')} />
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

/** Returns `undefined` if the node doesn't know the transaction. Many nodes only keep the last few days. */
async function findSequence(hash: string): Promise<number | undefined> {
  try {
    const answer = LedgerService.getTransaction(hash);
    const { Sequence, TicketSequence } = await needed(answer);
    return numberOf(Sequence) || numberOf(TicketSequence) || undefined;
  } catch {
    return undefined;
  }
}

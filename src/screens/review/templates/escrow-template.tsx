/**
 * Templates for finishing and cancelling an escrow. The ledger finds the escrow by the sequence number of the
 * transaction that created it. If the request only has the hash of that transaction, the number is loaded.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { numberOf } from '#/base/unknown';
import type { EscrowCancel, EscrowFinish } from '#/ledger/model/transactions/escrows';
import { LedgerService } from '#/ledger/network/ledger-service';
import { LoadFailure } from '#/screens/components/load-failure';
import { FormField } from '#/ui/kit';
import { useHold } from './holds';
import { RowList } from './row-list';
import { account, text } from './rows';
import type { PropsFor } from './template-props';

export function EscrowFinishTemplate(props: PropsFor<EscrowFinish>) {
  return <EscrowRows origin={props.transaction.PreviousTxnID} review={props} />;
}

export function EscrowCancelTemplate(props: PropsFor<EscrowCancel>) {
  const { AccountTxnID, PreviousTxnID } = props.transaction;
  return <EscrowRows origin={AccountTxnID ?? PreviousTxnID} review={props} />;
}

interface EscrowRowsProps {
  review: PropsFor<EscrowFinish> | PropsFor<EscrowCancel>;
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
  return (
    <>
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

/** Returns `undefined` if the node doesn't know the transaction. Many nodes only keep the last few days. */
async function findSequence(hash: string): Promise<number | undefined> {
  try {
    const { Sequence, TicketSequence } = await LedgerService.getTransaction(hash);
    return numberOf(Sequence) || numberOf(TicketSequence) || undefined;
  } catch {
    return undefined;
  }
}

/**
 * Templates for paying into a payment channel, for claiming from one, and for allowing claims. They only name the
 * channel, so its receiver is loaded from the ledger.
 */
import {
  type PaymentChannelClaim,
  type PaymentChannelFund,
  payChannelOf,
} from '#/ledger/model/transactions/payment-channels';
import type { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import { useHold } from './holds';
import { RowList } from './row-list';
import { account, type RowsByMember } from './rows';
import type { PropsFor } from './template-props';
import { moneyRows } from './types/money';
import { useNamedEntry } from './use-named-entry';

/**
 * The rows for the members come from the `moneyRows` table, as plain data. `ChannelRows` adds what
 * only the ledger knows.
 */
export function PaymentChannelClaimTemplate(props: PropsFor<PaymentChannelClaim>) {
  return <ChannelRows review={props} rows={moneyRows.PaymentChannelClaim(props.transaction)} />;
}

export function PaymentChannelFundTemplate(props: PropsFor<PaymentChannelFund>) {
  return <ChannelRows review={props} rows={moneyRows.PaymentChannelFund(props.transaction)} />;
}

export function PaymentChannelAuthorizeTemplate(props: PropsFor<PaymentChannelAuthorize>) {
  return <ChannelRows review={props} rows={moneyRows.PaymentChannelAuthorize(props.transaction)} />;
}

/**
 * The union lets one component serve all three types, since each names its channel in `Channel`.
 */
interface ChannelRowsProps {
  review: PropsFor<PaymentChannelClaim> | PropsFor<PaymentChannelFund> | PropsFor<PaymentChannelAuthorize>;
  rows: RowsByMember;
}

/**
 * Draws two lists. The receiver is passed as an array, so it isn't reported as a member of the
 * transaction, while `rows` has member names and is.
 */
function ChannelRows({ review, rows }: ChannelRowsProps) {
  const { transaction } = review;
  // Only the state is used from here. The receiver is read from the transaction with
  // `payChannelOf`, and while that returns nothing, `account` gets no address and makes no row.
  const { state } = useNamedEntry(review, 'PayChannel', transaction.Channel);
  // The hold lasts only as long as the lookup runs. Any other state releases it.
  useHold(state === 'loading');
  const { Destination, DestinationTag } = payChannelOf(transaction) ?? {};
  return (
    <>
      <RowList review={review} rows={[account('global.to', Destination, DestinationTag)]} />
      <RowList review={review} rows={rows} />
    </>
  );
}

/**
 * The end of every transaction's review: what any of them may carry, and its fee.
 */
import { Localize } from '#/base/localize';
import { AccountDelete } from '#/ledger/model/transactions/account-delete';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountRepository } from '#/storage/repositories';
import { FeeChoice, FixedFee, isFeeOpen } from './fee';
import { RowList } from './row-list';
import { notice, type Rows } from './rows';
import { sharedRows } from './shared-rows';
import type { TemplateProps } from './template-props';

export function GlobalTemplate(props: TemplateProps) {
  const { transaction } = props;
  // A type that nobody knows shows all that it has by itself.
  if (transaction.InstanceType === 'FallbackTransaction') return null;
  const rows = <RowList review={props} rows={sharedRows(transaction)} />;
  if (transaction.InstanceType === 'PseudoTransaction') return rows;
  const explainsHooks = transaction.Type !== 'SetHook' && NetworkService.getNetwork().isFeatureEnabled('Hooks');
  return (
    <>
      {rows}
      {isFeeOpen(props) ? <FeeChoice {...props} caption="events.txServiceFees" /> : <FixedFee {...props} />}
      <RowList review={props} rows={[...warnings(transaction), explainsHooks ? { kind: 'hooks' } : undefined]} />
    </>
  );
}

/** Exchanges tell their customers apart by payments, and may not see what else arrives. */
function warnings(transaction: TemplateProps['transaction']): Rows {
  if (!(transaction instanceof AccountDelete)) return [];
  const isOwn = AccountRepository.isSignable({ address: transaction.Destination ?? '' });
  return isOwn ? [] : [notice('error', Localize.t('payload.accountDeleteExchangeSupportWarning'))];
}

/**
 * The end of each review: the members that any transaction may have, and the fee.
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
  // The template for unknown types shows all members itself.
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

/**
 * Warns before the money of a deleted account goes to somebody else. Exchanges only look for payments, and may not
 * notice it.
 */
function warnings(transaction: TemplateProps['transaction']): Rows {
  if (!(transaction instanceof AccountDelete)) return [];
  const isOwn = AccountRepository.isSignable({ address: transaction.Destination ?? '' });
  return isOwn ? [] : [notice('error', Localize.t('payload.accountDeleteExchangeSupportWarning'))];
}

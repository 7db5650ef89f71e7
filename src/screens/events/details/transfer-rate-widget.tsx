/*
 * Shows the transfer fee of a transaction as a section of its details, or nothing if there is
 * none.
 */
import { Localize } from '#/base/localize';
import { BaseTransaction } from '#/ledger/model/transaction';
import { DetailsSection } from './details-section';
import { calculateTransferFee } from './transfer-fee';
import type { WidgetProps } from './widget-props';

export function TransferRateWidget({ item, address }: WidgetProps) {
  // Events can also be ledger objects, which have no balance changes to calculate with.
  const fee = item instanceof BaseTransaction ? calculateTransferFee(item, address) : undefined;
  if (fee === undefined) return null;
  return (
    <DetailsSection label={Localize.t('global.transferFee')}>
      {Localize.t('events.transferRateMayApplied', { transferRatePercentage: `${Localize.formatNumber(fee)}%` })}
    </DetailsSection>
  );
}

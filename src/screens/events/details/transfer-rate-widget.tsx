import { Localize } from '#/base/localize';
import { BaseTransaction } from '#/ledger/model/transaction';
import { Section } from './section';
import { transferFeeOf } from './transfer-fee';
import type { WidgetProps } from './widget-props';

export function TransferRateWidget({ item, address }: WidgetProps) {
  const fee = item instanceof BaseTransaction ? transferFeeOf(item, address) : undefined;
  if (fee === undefined) return null;
  return (
    <Section label={Localize.t('global.transferFee')}>
      {Localize.t('events.transferRateMayApplied', { transferRatePercentage: `${Localize.formatNumber(fee)}%` })}
    </Section>
  );
}

/**
 * Shows a trust line: how much of a token the account accepts.
 */

import { Localize } from '#/base/localize';
import { WHOLE } from '#/ledger/model/fields';
import type { TrustSet } from '#/ledger/model/transactions/trust-set';
import { RowList } from './row-list';
import { account, currencyName, notice, required, type TemplateRow, text } from './rows';
import type { PropsFor } from './template-props';
import { useTransferFee } from './use-transfer-fee';

export function TrustSetTemplate(props: PropsFor<TrustSet>) {
  const { transaction } = props;
  const { Issuer, Currency, Limit, Swappable } = transaction;
  const token = currencyName(Currency);
  const transferFee = useTransferFee(Issuer);
  return (
    <RowList
      review={props}
      rows={{
        LimitAmount: [
          account('global.issuer', Issuer),
          text('global.asset', Currency && token),
          transferFee,
          transaction.LineChange === 'DEC' ? removal() : required('LimitAmount', limit(Limit)),
        ],
        QualityIn: quality('QualityIn', transaction),
        QualityOut: quality('QualityOut', transaction),
        notice: Swappable && notice('warning', Localize.t('asset.ripplingMisconfigurationWarning', { token })),
      }}
    />
  );
}

const removal = () => text('global.balanceLimit', Localize.t('asset.removeAsset'), { isDanger: true });

/** Shows all digits of the limit. */
const limit = (value: string | undefined): TemplateRow | undefined =>
  text('global.balanceLimit', value && Localize.formatNumber(value, 0, false), { isLarge: true });

/**
 * Shows the share of its value at which the token is received or sent. The ledger has it in billionths, and 0 means
 * 100%.
 */
function quality(name: 'QualityIn' | 'QualityOut', transaction: TrustSet): TemplateRow | undefined {
  const value = transaction[name];
  return value === undefined
    ? undefined
    : { kind: 'text', caption: name, text: `${Localize.formatNumber((value || WHOLE) / (WHOLE / 100))}%` };
}

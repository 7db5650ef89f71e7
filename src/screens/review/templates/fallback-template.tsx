/**
 * Shows a transaction of a type that the app doesn't know, with all members that will be signed.
 */
import { Localize } from '#/base/localize';
import { numberOf, textOf } from '#/base/unknown';
import { readAmount } from '#/ledger/model/fields/amount';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { transactionsWithin } from '#/ledger/model/transactions-within';
import { Card, FormField, JsonTree } from '#/ui/kit';
import { CopyButton } from './copy-button';
import { FeeChoice, HighFee, isFeeOpen } from './fee';
import { innerRows } from './inner-rows';
import { RowList } from './row-list';
import { account, amount, type Rows } from './rows';
import { memos } from './shared-rows';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

export function FallbackTemplate(props: TemplateProps) {
  const { transaction } = props;
  const json = transaction.JsonForSigning;
  const inner = transactionsWithin(transaction);
  // The account picker shows the account already.
  const { Account: _, ...shown } = json;
  useTelling(Object.keys(shown));
  const copy = (
    <CopyButton copied={Localize.t('payload.transactionJsonCopiedToClipboard')} text={JSON.stringify(json, null, 2)} />
  );
  return (
    <>
      {inner.map((each, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the transactions keep their places.
        <RowList key={index} review={props} rows={innerRows(each, transaction.Account)} />
      ))}
      <RowList review={props} rows={readings(transaction)} />
      <FormField action={copy} caption={Localize.t('global.jsonView')}>
        <Card>
          <JsonTree data={shown} isOpen />
        </Card>
      </FormField>
      {isFeeOpen(props) ? <FeeChoice {...props} caption="global.fee" hasServiceFee={false} /> : <HighFee {...props} />}
    </>
  );
}

/** Shows in a readable form what the JSON has in drops and hexadecimal digits. */
function readings(item: BaseTransaction): Rows {
  const { Destination, DestinationTag, Amount } = item._tx;
  return [
    account('global.to', textOf(Destination), numberOf(DestinationTag)),
    amount('global.amount', readAmount(Amount)),
    memos(item),
  ];
}

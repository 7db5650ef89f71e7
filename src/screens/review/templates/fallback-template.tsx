/**
 * Shows a transaction of a type that the app doesn't know, with all members that will be signed.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { findReceivers } from '#/ledger/model/receivers';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { transactionsWithin } from '#/ledger/model/transactions-within';
import { Card, FormField, JsonTree } from '#/ui/kit';
import { CopyButton } from './copy-button';
import { FeeChoice, FixedFee, isFeeOpen } from './fee';
import { useHold } from './holds';
import { innerRows, movedAmounts } from './inner-rows';
import { RowList } from './row-list';
import { notice } from './rows';
import { memos, openAmounts } from './shared-rows';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

/** The flag of a batch that does nothing at all if one of its transactions fails. */
const ALL_OR_NOTHING = 0x00010000;

export function FallbackTemplate(props: TemplateProps) {
  const { transaction } = props;
  const json = transaction.JsonForSigning;
  const inner = transactionsWithin(transaction);
  useReceivers(inner, props.forceRender);
  // The account picker shows the account already.
  const { Account: _, ...shown } = json;
  useTelling(Object.keys(shown));
  const mayFailInPart = inner.length > 1 && !(Number(json.Flags) & ALL_OR_NOTHING);
  const fee = { ...props, hasServiceFee: false };
  const copy = (
    <CopyButton copied={Localize.t('payload.transactionJsonCopiedToClipboard')} text={JSON.stringify(json, null, 2)} />
  );
  return (
    <>
      {inner.map((each, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the transactions keep their places.
        <RowList key={index} review={props} rows={innerRows(each, transaction.Account)} />
      ))}
      <RowList
        review={props}
        rows={[
          mayFailInPart ? notice('warning', Localize.t('payload.othersMayStillSucceed')) : undefined,
          // The JSON has the same, in drops and hexadecimal digits.
          ...movedAmounts(transaction),
          ...openAmounts(transaction),
          memos(transaction),
        ]}
      />
      <FormField action={copy} caption={Localize.t('global.jsonView')}>
        <Card>
          <JsonTree data={shown} isOpen />
        </Card>
      </FormField>
      {isFeeOpen(props) ? <FeeChoice {...fee} caption="global.fee" /> : <FixedFee {...fee} />}
    </>
  );
}

/** Holds the slide until people can read whom the inner transactions pay. Some only name an escrow or a channel. */
function useReceivers(inner: BaseTransaction[], forceRender: () => void): void {
  const [isSearching, setIsSearching] = useState(inner.length > 0);
  useHold(isSearching);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each request.
  useEffect(() => {
    let isWanted = true;
    // After the slide, a check asks the node again, and refuses to sign without an answer.
    void Promise.allSettled(inner.map(findReceivers)).then(() => {
      if (!isWanted) return;
      setIsSearching(false);
      forceRender();
    });
    return () => {
      isWanted = false;
    };
  }, []);
}

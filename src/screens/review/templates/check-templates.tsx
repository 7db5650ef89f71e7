/**
 * Checks: writing one, cashing one, cancelling one. The last two only name their check; what it is worth stands in the
 * ledger.
 */
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { readAmount } from '#/ledger/model/fields/amount';
import { type CheckCancel, type CheckCash, CheckCreate } from '#/ledger/model/transactions/checks';
import { FormField } from '#/ui/kit';
import { AmountEntry, useTypedAmount } from './amount-entry';
import { useHold } from './holds';
import { RowList } from './row-list';
import { account, amount, date, price, text } from './rows';
import type { PropsFor } from './template-props';
import { useLedgerEntry } from './use-ledger-entry';

export function CheckCreateTemplate(props: PropsFor<CheckCreate>) {
  const { Destination, DestinationTag, Expiration, InvoiceID } = props.transaction;
  const maximum = useTypedAmount(props, 'SendMax');
  return (
    <>
      <RowList review={props} rows={[account('global.to', Destination, DestinationTag)]} />
      <FormField caption={Localize.t('global.amount')}>
        <AmountEntry amount={maximum} />
      </FormField>
      <RowList
        review={props}
        rows={[
          date('global.expire', Expiration) ?? text('global.expire', Localize.t('global.neverExpires')),
          text('global.invoiceID', InvoiceID || undefined),
        ]}
      />
    </>
  );
}

export function CheckCashTemplate(props: PropsFor<CheckCash>) {
  const { transaction, payload } = props;
  const { request_json: request } = payload.payload;
  const check = useCheck(transaction);
  const isExact = request.Amount !== undefined && !readAmount(request.DeliverMin);
  const cashed = useTypedAmount(props, isExact ? 'Amount' : 'DeliverMin');

  // biome-ignore lint/correctness/useExhaustiveDependencies: the check comes once, and finds the amount of that moment.
  useLayoutEffect(() => {
    if (!check?.SendMax) return;
    const { value: whole, ...asset } = check.SendMax;
    // What was typed meanwhile stays, in the currency that the check turns out to have.
    if (cashed.isEditable) cashed.enter(cashed.value || whole, asset);
    else if (cashed.value === '0') cashed.enter(whole, asset);
  }, [check]);

  return (
    <>
      <RowList
        review={props}
        rows={[account('global.from', check?.Account), price('global.checkAmount', check?.SendMax)]}
      />
      <FormField caption={Localize.t('global.amount')}>
        <AmountEntry amount={cashed} />
      </FormField>
      <RowList review={props} rows={[text('global.checkID', transaction.CheckID || undefined)]} />
    </>
  );
}

export function CheckCancelTemplate(props: PropsFor<CheckCancel>) {
  const { transaction } = props;
  const check = useCheck(transaction);
  const lost = amount('global.checkAmount', check?.SendMax);
  return (
    <RowList
      review={props}
      rows={[
        account('global.to', check?.Destination, check?.DestinationTag),
        lost && { ...lost, isDanger: true },
        text('global.checkID', transaction.CheckID),
      ]}
    />
  );
}

/** The check as it was written. It belongs to what is signed: whether it may be is judged by it. */
function useCheck(transaction: CheckCash | CheckCancel): CheckCreate | undefined {
  const { state, entry } = useLedgerEntry('Check', transaction.CheckID);
  const check = useMemo(() => entry && new CheckCreate(entry), [entry]);
  useHold(state === 'loading');

  useLayoutEffect(() => {
    if (check) transaction.Check = check;
  }, [check, transaction]);

  useEffect(() => {
    if (state === 'missing') Prompt(Localize.t('global.error'), Localize.t('payload.checkObjectDoesNotExist'));
    if (state === 'failed') Prompt(Localize.t('global.error'), Localize.t('payload.unableToGetCheckObject'));
  }, [state]);

  return check;
}

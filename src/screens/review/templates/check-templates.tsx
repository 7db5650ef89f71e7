/**
 * Templates for writing, cashing and cancelling a check. To cash or cancel a check, a transaction only names it, so its
 * amount is loaded from the ledger.
 */
import { type ReactNode, useEffect, useLayoutEffect, useMemo } from 'react';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { type CheckCancel, type CheckCash, CheckCreate } from '#/ledger/model/transactions/checks';
import { LoadFailure } from '#/screens/components/load-failure';
import { useLedgerEntry } from '#/screens/components/use-ledger-entry';
import { typedAmount } from '#/services/payload/signed-form';
import { withoutTransferFee } from '#/services/payments/compose-payment';
import { FormField } from '#/ui/kit';
import { AmountEntry, useTypedAmount } from './amount-entry';
import { useHold } from './holds';
import { RowList } from './row-list';
import { account, amount, date, notice, text } from './rows';
import type { PropsFor } from './template-props';
import { useTransferRate } from './use-transfer-fee';

export function CheckCreateTemplate(props: PropsFor<CheckCreate>) {
  const { Destination, DestinationTag, Expiration, InvoiceID } = props.transaction;
  const maximum = useTypedAmount(props, 'SendMax');
  return (
    <>
      <RowList review={props} rows={{ Destination: account('global.to', Destination, DestinationTag) }} />
      <FormField caption={Localize.t('global.amount')}>
        <AmountEntry amount={maximum} />
      </FormField>
      <RowList
        review={props}
        rows={{
          Expiration: date('global.expire', Expiration) ?? text('global.expire', Localize.t('global.neverExpires')),
          InvoiceID: text('global.invoiceID', InvoiceID || undefined),
        }}
      />
    </>
  );
}

export function CheckCashTemplate(props: PropsFor<CheckCash>) {
  const { transaction, payload, preferSource } = props;
  const { check, failure } = useCheck(transaction);
  const { most, isUntold } = useCashable(check);
  const member = typedAmount(payload.payload.request_json) ?? 'DeliverMin';
  // `DeliverMin` brings all that the check has left, so it would be wrong for people who type less.
  const cashed = useTypedAmount(props, member, (typed) => (most && typed?.lt(most.value) ? 'Amount' : member));
  const isMinimum = member === 'DeliverMin' && !cashed.isEditable;
  // The highest amount is only necessary if the request leaves the amount open.
  useHold(check?.SendMax !== undefined && !most && (cashed.isEditable || cashed.value === '0'));

  useLayoutEffect(() => {
    if (check?.Destination) preferSource(check.Destination);
  }, [check, preferSource]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when `most` becomes known.
  useLayoutEffect(() => {
    if (!most) return;
    const { value, ...asset } = most;
    // An amount that people have typed meanwhile stays, but in the currency of the check.
    if (cashed.isEditable) cashed.enter(cashed.value || value, asset);
    else if (cashed.value === '0') cashed.enter(value, asset);
  }, [most]);

  return (
    <>
      {failure}
      <RowList
        review={props}
        rows={[account('global.from', check?.Account), amount('global.checkAmount', check?.SendMax)]}
      />
      <FormField caption={Localize.t(isMinimum ? 'global.deliverMin' : 'global.amount')}>
        <AmountEntry amount={cashed} />
      </FormField>
      <RowList
        review={props}
        rows={{
          notice: isUntold ? notice('error', Localize.t('payload.nodeCannotTell')) : undefined,
          CheckID: text('global.checkID', transaction.CheckID || undefined),
        }}
      />
    </>
  );
}

export function CheckCancelTemplate(props: PropsFor<CheckCancel>) {
  const { transaction } = props;
  const { check, failure } = useCheck(transaction);
  const lost = amount('global.checkAmount', check?.SendMax);
  return (
    <>
      {failure}
      <RowList
        review={props}
        rows={{
          CheckID: [
            account('global.to', check?.Destination, check?.DestinationTag),
            lost && { ...lost, isDanger: true },
            text('global.checkID', transaction.CheckID),
          ],
        }}
      />
    </>
  );
}

/**
 * Finds the highest amount that can be cashed. If the token's issuer takes a fee, the check must cover the fee, too, or
 * the ledger refuses everything. `most` is `undefined` as long as the fee is unknown.
 */
function useCashable(check?: CheckCreate): { most?: AmountValue; isUntold: boolean } {
  const issuer = check?.SendMax?.issuer;
  const chargedBy = issuer === check?.Account || issuer === check?.Destination ? undefined : issuer;
  const { isKnown, percent } = useTransferRate(chargedBy);
  const most = useMemo(() => {
    const maximum = check?.SendMax;
    if (!maximum || (chargedBy && percent === undefined)) return undefined;
    return { ...maximum, value: (percent && withoutTransferFee(maximum.value, percent)) || maximum.value };
  }, [check, chargedBy, percent]);
  return { most, isUntold: isKnown && chargedBy !== undefined && percent === undefined };
}

/**
 * Loads the check from the ledger. The transaction gets it, too, because the validation needs it. If the node doesn't
 * answer, `failure` lets people try again.
 */
function useCheck(transaction: CheckCash | CheckCancel): { check?: CheckCreate; failure: ReactNode } {
  const { state, entry, retry } = useLedgerEntry('Check', transaction.CheckID);
  const check = useMemo(() => entry && new CheckCreate(entry), [entry]);
  useHold(state === 'loading');

  useLayoutEffect(() => {
    if (check) transaction.Check = check;
  }, [check, transaction]);

  useEffect(() => {
    if (state === 'missing') Prompt(Localize.t('global.error'), Localize.t('payload.checkObjectDoesNotExist'));
    if (state === 'failed') Prompt(Localize.t('global.error'), Localize.t('payload.unableToGetCheckObject'));
  }, [state]);

  const failure =
    state === 'failed' ? (
      <FormField caption={Localize.t('global.checkAmount')}>
        <LoadFailure label={Localize.t('payload.unableToGetCheckObject')} onRetry={retry} />
      </FormField>
    ) : null;
  return { check, failure };
}

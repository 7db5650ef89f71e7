/**
 * Checks: writing one, cashing one, cancelling one. The last two only name their check; what it is worth stands in the
 * ledger.
 */
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { type CheckCancel, type CheckCash, CheckCreate } from '#/ledger/model/transactions/checks';
import { useLedgerEntry } from '#/screens/components/use-ledger-entry';
import { typedAmount } from '#/services/payload/signed-form';
import { withoutFee } from '#/services/payments/compose-payment';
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
  const { transaction, payload, source } = props;
  const check = useCheck(transaction);
  const { most, isUntold } = useCashable(check, source.address);
  const member = typedAmount(payload.payload.request_json) ?? 'DeliverMin';
  const cashed = useTypedAmount(props, member);
  // What the request has settled needs no proposal.
  useHold(check?.SendMax !== undefined && !most && (cashed.isEditable || cashed.value === '0'));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the answer comes once, and finds the amount of that moment.
  useLayoutEffect(() => {
    if (!most) return;
    const { value, ...asset } = most;
    // What was typed meanwhile stays, in the currency that the check turns out to have.
    if (cashed.isEditable) cashed.enter(cashed.value || value, asset);
    else if (cashed.value === '0') cashed.enter(value, asset);
  }, [most]);

  return (
    <>
      <RowList
        review={props}
        rows={[account('global.from', check?.Account), amount('global.checkAmount', check?.SendMax)]}
      />
      <FormField caption={Localize.t('global.amount')}>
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
  const check = useCheck(transaction);
  const lost = amount('global.checkAmount', check?.SendMax);
  return (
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
  );
}

/**
 * The most that a check gives. Out of that its writer pays the issuer of a token, too: the ledger refuses the whole. Nothing
 * as long as nobody knows how much the issuer takes.
 */
function useCashable(check: CheckCreate | undefined, payee: string): { most?: AmountValue; isUntold: boolean } {
  const issuer = check?.SendMax?.issuer;
  const chargedBy = issuer === check?.Account || issuer === payee ? undefined : issuer;
  const { isKnown, percent } = useTransferRate(chargedBy);
  const most = useMemo(() => {
    const maximum = check?.SendMax;
    if (!maximum || (chargedBy && percent === undefined)) return undefined;
    return { ...maximum, value: (percent && withoutFee(maximum.value, percent)) || maximum.value };
  }, [check, chargedBy, percent]);
  return { most, isUntold: isKnown && chargedBy !== undefined && percent === undefined };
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

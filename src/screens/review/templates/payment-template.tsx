/**
 * A payment: who gets how much, out of what. Where a request leaves the amount or the way to pay open, people complete it.
 */
import { Localize } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import type { Payment } from '#/ledger/model/transactions/payment';
import { BigNumber } from '#/platform/decimal';
import { issuerInPaths } from '#/screens/review/payment-options/find-payment-options';
import { FormField } from '#/ui/kit';
import { AmountEntry, useTypedAmount } from './amount-entry';
import { AmountWorth } from './amount-worth';
import { useHold } from './holds';
import { PayWith } from './pay-with';
import { RowList } from './row-list';
import { account, amount, list, notice, required, text } from './rows';
import type { PropsFor } from './template-props';
import { transferFeeRow, useTransferRate } from './use-transfer-fee';

/** In percent, what an issuer can take. It counts until the true one is known. */
const HIGHEST_FEE = 100;

export function PaymentTemplate(props: PropsFor<Payment>) {
  const { source, transaction, payload } = props;
  const { Destination, DestinationTag, Amount, SendMax, DeliverMin, InvoiceID, CredentialIDs } = transaction;
  const paid = useTypedAmount(props, 'Amount');
  const payer = transaction.Account ?? source.address;
  const spent = spentAsset(transaction, payer);
  const issuer = spent?.issuer ?? Amount?.issuer;
  // Issuers take nothing of what they send or get back.
  const chargedBy = issuer === payer || issuer === Destination ? undefined : issuer;
  const rate = useTransferRate(chargedBy);
  const choosesWay = payload.isPathFinding();
  const isTooDear = (percent?: number) => !choosesWay && costsMoreThanAllowed(transaction, percent);
  const mayBeTooDear = chargedBy !== undefined && isTooDear(rate.percent ?? HIGHEST_FEE);
  useHold(mayBeTooDear);
  return (
    <>
      <RowList
        review={props}
        rows={{ Destination: required('Destination', account('global.to', Destination, DestinationTag)) }}
      />
      <FormField caption={Localize.t('global.amount')}>
        <AmountEntry amount={paid}>
          <AmountWorth amount={{ ...paid.asset, value: paid.value }} payer={payer} spent={spent ?? paid.asset} />
        </AmountEntry>
      </FormField>
      <RowList
        review={props}
        rows={{
          // A chosen way to pay tells it by itself.
          SendMax: choosesWay ? undefined : amount('global.sendMax', SendMax),
          DeliverMin: amount('global.deliverMin', DeliverMin),
          notice: [
            transferFeeRow(chargedBy, rate),
            mayBeTooDear && rate.isKnown ? notice('error', Localize.t(reasonOf(rate.percent))) : undefined,
          ],
        }}
      />
      {choosesWay ? <PayWith {...props} /> : null}
      <RowList
        review={props}
        rows={{
          InvoiceID: text('global.invoiceID', InvoiceID || undefined),
          CredentialIDs: list(
            'global.credentialIDs',
            CredentialIDs?.map((id) => text('global.credentialIDs', String(id))),
          ),
        }}
      />
    </>
  );
}

/** Why it is held, once the issuer's fee was looked up. */
const reasonOf = (percent?: number) =>
  percent === undefined ? 'payload.nodeCannotTell' : 'payload.issuerFeeIsMissing';

/** The issuer's part comes on top of the amount, and without a maximum the ledger lets no more than the amount be spent. */
function costsMoreThanAllowed({ Amount, SendMax = Amount, Paths, _tx }: Payment, percent = 0): boolean {
  const isPartial = (Number(_tx.Flags) & transactionFlags.Payment.tfPartialPayment) !== 0;
  if (!percent || !Amount || !SendMax || Paths || isPartial) return false;
  if (SendMax.issuer !== Amount.issuer || SendMax.currency !== Amount.currency) return false;
  const cost = new BigNumber(percent).div(100).plus(1).times(Amount.value);
  // One digit fewer than the ledger keeps: it may round in favour of the payer.
  return cost.precision(TOKEN_DIGITS - 1, BigNumber.ROUND_DOWN).gt(SendMax.value);
}

/** Whoever is named as the issuer of what he pays with may spend the tokens of others. */
function spentAsset({ SendMax, Paths }: Payment, payer: string) {
  if (!SendMax || SendMax.issuer !== payer || !Paths) return SendMax;
  return { ...SendMax, issuer: issuerInPaths(Paths) };
}

/**
 * Shows a payment. If the request leaves the amount or the way to pay open, people fill it in.
 */
import { Localize } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import type { Payment } from '#/ledger/model/transactions/payment';
import { issuersInPaths } from '#/ledger/network/ledger-path-finding';
import { BigNumber } from '#/platform/decimal';
import { FormField } from '#/ui/kit';
import { AmountEntry, useTypedAmount } from './amount-entry';
import { AmountWorth } from './amount-worth';
import { useHold } from './holds';
import { PayWith } from './pay-with';
import { RowList } from './row-list';
import { account, amount, list, notice, required, text } from './rows';
import type { PropsFor } from './template-props';
import { transferFeeRow, useTransferRate } from './use-transfer-fee';

/** The highest fee that an issuer can take, in percent. It is assumed while the real fee is unknown. */
const HIGHEST_FEE = 100;

export function PaymentTemplate(props: PropsFor<Payment>) {
  const { source, transaction, payload } = props;
  const { Destination, DestinationTag, Amount, SendMax, DeliverMin, InvoiceID, CredentialIDs } = transaction;
  const { isPartial, LeastDelivered } = transaction;
  const paid = useTypedAmount(props, 'Amount');
  const payer = transaction.Account ?? source.address;
  const spent = spentAsset(transaction, payer);
  const issuer = spent?.issuer ?? Amount?.issuer;
  // Issuers take no fee from tokens that they send or get back.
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
          // As soon as people can select a way to pay, that shows the maximum.
          SendMax: choosesWay && Amount ? undefined : amount('global.sendMax', SendMax, Amount?.issuer),
          DeliverMin: amount('global.deliverMin', isPartial ? LeastDelivered : DeliverMin, Amount?.issuer),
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

/** Explains why the slide is held after the issuer's fee was looked up. */
const reasonOf = (percent?: number) =>
  percent === undefined ? 'payload.nodeCannotTell' : 'payload.issuerFeeIsMissing';

/**
 * Returns `true` if the payer may not spend enough for the amount and the issuer's fee. Without `SendMax`, the ledger
 * lets the payer spend no more than the amount itself.
 */
function costsMoreThanAllowed({ Amount, SendMax = Amount, Paths, isPartial }: Payment, percent = 0): boolean {
  if (!percent || !Amount || !SendMax || Paths || isPartial) return false;
  if (SendMax.issuer !== Amount.issuer || SendMax.currency !== Amount.currency) return false;
  const { amount: cost } = new AmountParser(Amount.value, false).withTransferRate(percent);
  // Compares one digit less than the ledger keeps, because the ledger may round in favour of the payer.
  return cost.precision(TOKEN_DIGITS - 1, BigNumber.ROUND_DOWN).gt(SendMax.value);
}

/**
 * If `SendMax` names the payer as its issuer, the payer may spend tokens of other issuers. The paths name the real
 * issuer.
 */
function spentAsset({ SendMax, Paths }: Payment, payer: string) {
  if (!SendMax || SendMax.issuer !== payer || !Paths) return SendMax;
  return { ...SendMax, issuer: issuersInPaths(Paths)[0] };
}

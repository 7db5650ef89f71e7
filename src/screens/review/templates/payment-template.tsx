/**
 * A payment: who gets how much, out of what. Where a request leaves the amount or the way to pay open, people complete it.
 */
import { Localize } from '#/base/localize';
import type { Payment } from '#/ledger/model/transactions/payment';
import { issuerInPaths } from '#/screens/review/payment-options/find-payment-options';
import { FormField } from '#/ui/kit';
import { AmountEntry, useTypedAmount } from './amount-entry';
import { AmountWorth } from './amount-worth';
import { PayWith } from './pay-with';
import { RowList } from './row-list';
import { account, amount, list, required, text } from './rows';
import type { PropsFor } from './template-props';
import { useTransferFee } from './use-transfer-fee';

export function PaymentTemplate(props: PropsFor<Payment>) {
  const { source, transaction, payload } = props;
  const { Destination, DestinationTag, Amount, SendMax, DeliverMin, InvoiceID, CredentialIDs } = transaction;
  const paid = useTypedAmount(props, 'Amount');
  const payer = transaction.Account ?? source.address;
  const spent = spentAsset(transaction, payer);
  const issuer = spent?.issuer ?? Amount?.issuer;
  // Issuers take nothing of what they send or get back.
  const transferFee = useTransferFee(issuer === source.address || issuer === Destination ? undefined : issuer);
  const choosesWay = payload.isPathFinding();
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
          notice: transferFee,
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

/** Whoever is named as the issuer of what he pays with may spend the tokens of others. */
function spentAsset({ SendMax, Paths }: Payment, payer: string) {
  if (!SendMax || SendMax.issuer !== payer || !Paths) return SendMax;
  return { ...SendMax, issuer: issuerInPaths(Paths) };
}

/**
 * Shows the fees that issuers take in addition to the amounts of a transaction. Payments, checks and offers say
 * themselves what they cost with the fee.
 */
import { outlayOf } from '#/ledger/model/transactions/outlay';
import { RowList } from './row-list';
import type { TemplateProps } from './template-props';
import { useTransferFee } from './use-transfer-fee';

export function IssuerFees(props: TemplateProps) {
  const { transaction } = props;
  const { pays = [], isCharged } = outlayOf(transaction);
  const issuers = new Set(isCharged ? pays.map((amount) => amount?.issuer) : []);
  // Issuers pay no fee for their own tokens.
  return [...issuers]
    .filter((issuer) => issuer !== undefined && issuer !== transaction.Account)
    .map((issuer) => <IssuerFee {...props} issuer={issuer} key={issuer} />);
}

function IssuerFee({ issuer, ...review }: TemplateProps & { issuer?: string }) {
  return <RowList review={review} rows={[useTransferFee(issuer)]} />;
}

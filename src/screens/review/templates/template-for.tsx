/**
 * Finds the template for a type of transaction.
 */
import type { ReactNode } from 'react';
import { textOf } from '#/base/unknown';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { PseudoTransactionTypes, TransactionTypes } from '#/ledger/model/types';
import { CheckCancelTemplate, CheckCashTemplate, CheckCreateTemplate } from './check-templates';
import { EscrowCancelTemplate, EscrowFinishTemplate } from './escrow-template';
import { FallbackTemplate } from './fallback-template';
import { useHold } from './holds';
import { OfferCreateTemplate } from './offer-template';
import { PaymentTemplate } from './payment-template';
import { RowList } from './row-list';
import type { RowsByMember } from './rows';
import type { PropsFor, TemplateProps } from './template-props';
import { TrustSetTemplate } from './trust-set-template';
import { typeRows } from './types';
import { useNamedEntry } from './use-named-entry';

/** Only the network itself makes these transactions, so nobody signs them. */
type Unsigned = 'GenesisMint' | 'EnableAmendment';

/**
 * With these tables, the compiler only accepts a template under the type for which it is written. That works because
 * `draw` and `tell` are declared as methods.
 */
type Templates<Type extends string> = {
  readonly [Name in Type]: { draw(props: PropsFor<BaseTransaction & { readonly Type: Name }>): ReactNode }['draw'];
};
type RowsOfTypes<Type extends string> = {
  readonly [Name in Type]: { tell(item: BaseTransaction & { readonly Type: Name }): RowsByMember }['tell'];
};

/** Templates that load something, or in which people fill in the transaction. */
const TransactionTemplates = {
  Payment: PaymentTemplate,
  TrustSet: TrustSetTemplate,
  OfferCreate: OfferCreateTemplate,
  EscrowFinish: EscrowFinishTemplate,
  EscrowCancel: EscrowCancelTemplate,
  CheckCreate: CheckCreateTemplate,
  CheckCash: CheckCashTemplate,
  CheckCancel: CheckCancelTemplate,
} satisfies Partial<Templates<TransactionTypes | PseudoTransactionTypes>>;

/** The rows of all other types. The compiler reports a type that has neither a template nor rows. */
const rowsOfTypes: RowsOfTypes<
  Exclude<TransactionTypes | PseudoTransactionTypes, Unsigned | keyof typeof TransactionTemplates>
> = typeRows;

const find = <Found,>(table: object, type: string) =>
  Object.hasOwn(table, type) ? (table as Record<string, Found>)[type] : undefined;

export function TemplateFor(props: TemplateProps): ReactNode {
  const { transaction } = props;
  if (transaction.InstanceType === 'FallbackTransaction') return <FallbackTemplate {...props} />;
  const Template = find<(props: TemplateProps) => ReactNode>(TransactionTemplates, transaction.Type);
  if (Template) return <Template {...props} />;
  const rows = find<(item: BaseTransaction) => RowsByMember>(rowsOfTypes, transaction.Type);
  if (!rows) throw new Error(`${transaction.Type} transactions are made by the network: nobody can sign them.`);
  return <TypeRows {...props} tell={rows} />;
}

/** Some types only name a payment channel. It is loaded, because only the channel tells whom it pays. */
function TypeRows({ tell, ...review }: TemplateProps & { tell: (item: BaseTransaction) => RowsByMember }) {
  const { transaction } = review;
  const channel = textOf(transaction._tx.Channel);
  const { state } = useNamedEntry(review, 'PayChannel', channel);
  useHold(channel !== undefined && state === 'loading');
  return <RowList review={review} rows={tell(transaction)} />;
}

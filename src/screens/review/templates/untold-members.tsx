/**
 * What will be signed and has no row of its own, under the ledger's names.
 */

import { readable, term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { readAmount } from '#/ledger/model/fields/amount';
import { NetworkService } from '#/ledger/network/network-service';
import { RowList } from './row-list';
import { currencyName, type Row } from './rows';
import type { TemplateProps } from './template-props';
import { useTold } from './told';

/** The heading names the type, the picker the account, and whoever signs brings a signature of his own. */
const known = ['TransactionType', 'Account', 'SigningPubKey', 'TxnSignature'];

export function UntoldMembers(props: TemplateProps) {
  const told = useTold();
  if (!told) return null;
  const { transaction } = props;
  // The type's own rows tell an empty member if it means something.
  const isNothing = (name: string, value: unknown) =>
    value === undefined || (name === 'Flags' && value === 0) || (name in transaction && isEmpty(value));
  const members = Object.entries(transaction.JsonForSigning).filter(
    ([name, value]) => !known.includes(name) && !told.includes(name) && !isNothing(name, value),
  );
  return <RowList review={props} rows={members.map(([name, value]) => rowOf(name, value))} />;
}

const isEmpty = (value: unknown) => ['""', '[]', '{}'].includes(JSON.stringify(value));

function rowOf(name: string, value: unknown): Row {
  const caption = term(name);
  if (isEmpty(value)) return { kind: 'text', caption, text: Localize.t('global.empty') };
  const type = NetworkService.getNetworkDefinitions().field.get(name)?.type.name;
  if (type === 'AccountID') return { kind: 'account', caption, address: String(value) };
  const amount = type === 'Amount' ? readAmount(value) : undefined;
  if (amount) {
    const { currency, mpt_issuance_id: token, ...others } = amount;
    return { kind: 'amount', caption, ...others, currency: currencyName(currency), token };
  }
  if (typeof value === 'object') return { kind: 'json', caption, value };
  return { kind: 'text', caption, text: readable(`${value}`) };
}

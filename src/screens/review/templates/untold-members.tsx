/**
 * Shows all members that will be signed and have no other row, with the names that the ledger uses.
 */

import { readable, term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { memberAmount } from '#/ledger/model/transactions/outlay';
import { NetworkService } from '#/ledger/network/network-service';
import { RowList } from './row-list';
import { currencyName, type TemplateRow } from './rows';
import type { TemplateProps } from './template-props';
import { useTold } from './told';

/** The heading shows the type and the picker the account. The other two belong to the signature. */
const known = ['TransactionType', 'Account', 'SigningPubKey', 'TxnSignature'];

export function UntoldMembers(props: TemplateProps) {
  const told = useTold();
  if (!told) return null;
  const { transaction } = props;
  // If the app knows the member, the rows of the type show it even when it is empty, as far as that means something.
  const isNothing = (name: string, value: unknown) =>
    value === undefined || (name === 'Flags' && value === 0) || (name in transaction && isEmpty(value));
  const members = Object.entries(transaction.JsonForSigning).filter(
    ([name, value]) => !known.includes(name) && !told.includes(name) && !isNothing(name, value),
  );
  return <RowList review={props} rows={members.map(([name, value]) => rowOf(name, value))} />;
}

const isEmpty = (value: unknown) => ['""', '[]', '{}'].includes(JSON.stringify(value));

function rowOf(name: string, value: unknown): TemplateRow {
  const caption = term(name);
  if (isEmpty(value)) return { kind: 'text', caption, text: Localize.t('global.empty') };
  const type = NetworkService.getNetworkDefinitions().field.get(name)?.type.name;
  if (type === 'AccountID') return { kind: 'account', caption, address: String(value) };
  const amount = memberAmount(name, value);
  if (amount) {
    const { currency, mpt_issuance_id: token, ...others } = amount;
    return { kind: 'amount', caption, ...others, currency: currencyName(currency), token };
  }
  if (typeof value === 'object') return { kind: 'json', caption, value };
  return { kind: 'text', caption, text: readable(`${value}`) };
}

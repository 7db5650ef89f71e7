/**
 * Rows for a transaction inside another one. When the outer one is signed, it has the same effects as if it were signed
 * alone.
 */
import { readableName } from '#/base/foreign-text';
import { numberOf, textOf } from '#/base/unknown';
import { ExplainerFactory } from '#/ledger/model/factory';
import { readAmount } from '#/ledger/model/fields/amount';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { movesOf, outlayOf, wholeBalance } from '#/ledger/model/transactions/outlay';
import { Payment } from '#/ledger/model/transactions/payment';
import { account, amount, type Rows, type RowsByMember, rowsOf, text } from './rows';
import { memos, openAmounts } from './shared-rows';
import { typeRows } from './types';

/** `sender` is the account of the outer transaction. */
export function innerRows(item: BaseTransaction, sender?: string): Rows {
  const { Account: address = '' } = item;
  const label = readableName(ExplainerFactory.fromInstance(item, { address }).getEventsLabel());
  const tell = Object.hasOwn(typeRows, item.Type) && (typeRows as unknown as Tellers)[item.Type];
  return [
    text('global.type', label, { isLarge: true }),
    address === sender ? undefined : account('global.from', address),
    ...(tell ? rowsOf(tell(item)) : movedAmounts(item)),
    ...openAmounts(item),
    memos(item),
  ];
}

type Tellers = Record<string, (item: BaseTransaction) => RowsByMember>;

/** The other types have a template, which works for the outer transaction only. */
function movedAmounts(item: BaseTransaction): Rows {
  const { Destination, DestinationTag, Amount } = item._tx;
  const outlay = outlayOf(item);
  const payment = item instanceof Payment ? item : undefined;
  return [
    account('global.to', textOf(Destination), numberOf(DestinationTag)),
    // A payment with a maximum may cost something else than it delivers, so people see both.
    payment?.SendMax || !outlay ? amount('global.amount', readAmount(Amount)) : undefined,
    ...movesOf(outlay).flatMap(({ direction = 'global.amount', amounts }) =>
      amounts.map((each) => (wholeBalance(each) ? undefined : amount(direction, each))),
    ),
    payment?.isPartial ? amount('global.deliverMin', payment.LeastDelivered) : undefined,
  ];
}

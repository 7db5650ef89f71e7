/**
 * Rows for a transaction inside another one. When the outer one is signed, it has the same effects as if it were signed
 * alone.
 */
import { readableName } from '#/base/foreign-text';
import { ExplainerFactory } from '#/ledger/model/factory';
import { receiversOf } from '#/ledger/model/receivers';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { movesOf, wholeBalance } from '#/ledger/model/transactions/moves';
import { delegatedTypes } from '#/ledger/model/transactions/outlay';
import { Payment } from '#/ledger/model/transactions/payment';
import { TrustSet } from '#/ledger/model/transactions/trust-set';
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

/** For types whose rows need a template, which works for the outer transaction only, and for those without any rows. */
export function movedAmounts(item: BaseTransaction): Rows {
  const payment = item instanceof Payment ? item : undefined;
  return [
    ...receiversOf(item).map(({ gets, address, tag }) =>
      account(gets === 'key' || gets === 'right' ? 'global.authorize' : 'global.to', address, tag),
    ),
    ...delegatedTypes(item).map((name) => text('global.type', name)),
    amount('global.balanceLimit', item instanceof TrustSet ? item.LimitAmount : undefined),
    // A payment with a maximum may cost something else than it delivers, so people see both.
    payment?.SendMax ? amount('global.amount', payment.Amount) : undefined,
    ...movesOf(item).flatMap(({ direction = 'global.amount', amounts }) =>
      amounts.map((each) => (wholeBalance(each) ? undefined : amount(direction, each))),
    ),
    payment?.isPartial ? amount('global.deliverMin', payment.LeastDelivered) : undefined,
  ];
}

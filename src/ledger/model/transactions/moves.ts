/**
 * Puts into words what leaves an account by a transaction, and what arrives.
 */
import type { TranslationKey } from '#/base/localize';
import { line } from '#/ledger/model/explanation';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { AccountRepository } from '#/storage/repositories';
import { type Amounts, type Outlay, outlayOf, type Receiver, unlimited } from './outlay';

/** Returns the words in place of an amount that only the balance limits, and `undefined` for any other amount. */
export const wholeBalance = ({ value, currency }: AmountValue): string | undefined =>
  value === 'Infinity' ? line('payload.wholeBalance', { currency: NormalizeCurrencyCode(currency) }) : undefined;

const isOwnKey = ({ address }: Receiver) =>
  AccountRepository.getFullAccessAccounts().some((account) => account.address === address);

/** `true` if others can then pay with the account, without a key of this wallet. */
function mayBeEmptied({ receivers = [], quorum = 1 }: Outlay): boolean {
  const weights = receivers.map((found) => (found.gets === 'key' && !isOwnKey(found) ? (found.weight ?? quorum) : 0));
  const sum = weights.reduce((all, weight) => all + weight, 0);
  return sum > 0 && sum >= quorum;
}

interface Move {
  /** Words before the amounts that tell which way they go. Without them, the name of the type tells it. */
  direction?: TranslationKey;
  amounts: AmountValue[];
}

/** Returns what leaves the account, and then what arrives. `spent` is given if it is known better what leaves. */
export function movesOf(item: BaseTransaction, spent?: AmountValue): Move[] {
  const outlay = outlayOf(item);
  const { pays = [], gets = [], gives = [], trade = [] } = outlay;
  const known = (amounts: Amounts) => amounts.filter((amount) => amount !== undefined);
  const leaving = known([...(spent ? [spent] : pays), mayBeEmptied(outlay) ? unlimited() : undefined]);
  const moves: Move[] = [
    { direction: trade[0] ?? (leaving.some(wholeBalance) ? 'global.sendMax' : undefined), amounts: leaving },
    { direction: 'global.sendMax', amounts: known(gives) },
    { direction: trade[1], amounts: known(gets) },
  ];
  return moves.filter(({ amounts }) => amounts.length > 0);
}

/** The words before the first amount that tell whether the sender pays or receives it. */
export const directionOf = (item: BaseTransaction): TranslationKey | undefined => movesOf(item)[0]?.direction;

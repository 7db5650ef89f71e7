/**
 * What became of a transaction, as far as its words depend on it.
 */
import { direction } from '#/ledger/model/explanation';
import { Amount, type AmountValue, type Json } from '#/ledger/model/fields';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { OperationActions } from '#/ledger/model/types';
import { BigNumber } from '#/platform/decimal';

/** The ledger took its fee and did nothing else. A draft hasn't failed. */
export const hasFailed = ({ TransactionResult: { success, code } }: BaseTransaction): boolean =>
  code !== undefined && !success;

/** Nobody gains or loses by a failure. */
export function directionUnlessFailed(
  item: BaseTransaction,
  viewer: string,
  sides: { payer?: string; payee?: string },
): OperationActions | undefined {
  return hasFailed(item) ? undefined : direction(viewer, sides);
}

/** What arrived. Ledgers before 2014 don't tell it of partial payments. */
export const deliveredAmount = (metadata: Json): AmountValue | undefined =>
  Amount.decode(metadata.DeliveredAmount || metadata.delivered_amount, metadata);

/**
 * Whether the viewer got one thing for another. An issuer's own tokens may only have passed through it: then it has lost
 * none of them, and what it keeps of them is its fee.
 */
export function hasSwapped(item: BaseTransaction, viewer: string): boolean {
  const { DEC, INC } = item.BalanceChange(viewer);
  if (DEC.length === 0 || INC.length === 0) return false;
  if (!item.Meta.hasOnlyIssued(viewer)) return true;
  const gainOf = (code: string) => INC.find(({ currency }) => currency === code)?.value ?? 0;
  const hasLost = DEC.some(({ currency, value }) => new BigNumber(value).gt(gainOf(currency)));
  return hasLost && INC.some((gain) => DEC.every((loss) => loss.currency !== gain.currency));
}

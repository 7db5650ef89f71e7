/**
 * Helpers for explanations that depend on the result of a transaction.
 */
import { direction } from '#/ledger/model/explanation';
import { Amount, type AmountValue, type Json } from '#/ledger/model/fields';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { OperationActions } from '#/ledger/model/types';
import { BigNumber } from '#/platform/decimal';

/** `true` if the ledger only took the fee. `false` for a transaction without a result. */
export const hasFailed = ({ TransactionResult: { success, code } }: BaseTransaction): boolean =>
  code !== undefined && !success;

/** After a failure, nobody has received or paid anything. */
export function directionUnlessFailed(
  item: BaseTransaction,
  viewer: string,
  sides: { payer?: string; payee?: string },
): OperationActions | undefined {
  return hasFailed(item) ? undefined : direction(viewer, sides);
}

/** The amount that arrived. For partial payments before 2014, ledgers don't have it. */
export const deliveredAmount = (metadata: Json): AmountValue | undefined =>
  Amount.decode(metadata.DeliveredAmount || metadata.delivered_amount, metadata);

/**
 * `true` if the viewer has exchanged one asset for another. Tokens may only have passed through their issuer; the
 * issuer then has no loss, and a gain is its fee.
 */
export function hasSwapped(item: BaseTransaction, viewer: string): boolean {
  const { DEC, INC } = item.BalanceChange(viewer);
  if (DEC.length === 0 || INC.length === 0) return false;
  if (!item.Meta.hasOnlyIssued(viewer)) return true;
  const gainOf = (code: string) => INC.find(({ currency }) => currency === code)?.value ?? 0;
  const hasLost = DEC.some(({ currency, value }) => new BigNumber(value).gt(gainOf(currency)));
  return hasLost && INC.some((gain) => DEC.every((loss) => loss.currency !== gain.currency));
}

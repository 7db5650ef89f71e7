/**
 * Reads from a transaction in a ledger what has arrived, and who has traded.
 */
import { Amount, type AmountValue, type Json } from '#/ledger/model/fields';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { BigNumber } from '#/platform/decimal';

/** The amount that arrived. For partial payments before 2014, ledgers don't have it. */
export const deliveredAmount = (metadata: Json): AmountValue | undefined =>
  Amount.decode(metadata.DeliveredAmount || metadata.delivered_amount, metadata);

/**
 * Returns what has really moved of a multi-purpose token. A fee makes it more than was asked for, and a small balance
 * less. The first of the accounts that holds the token tells it: the issuer has no balance. Other amounts stay as they
 * are, because their changes are read from the metadata anyway.
 */
export function movedAmount(
  { Meta }: BaseTransaction,
  amount: AmountValue | undefined,
  ...accounts: (string | undefined)[]
): AmountValue | undefined {
  const id = amount?.mpt_issuance_id;
  if (!id) return amount;
  const [value = amount.value] = accounts.flatMap((account = '') => Meta.parseTokensMoved(account, id) ?? []);
  return { ...amount, value };
}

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

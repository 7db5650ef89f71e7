/**
 * Whether an account has what a transaction would spend.
 */
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset, NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { type LineRecord, spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';

export const isEntered = (amount: AmountValue | undefined): amount is AmountValue =>
  amount !== undefined && new BigNumber(amount.value).isGreaterThan(0);

export const exceeds = (value: string, limit: string): boolean => new BigNumber(value).isGreaterThan(limit);

/** Rejects when the account can spend less of the native asset. */
export async function checkNativeBalance(account: string, value: string): Promise<void> {
  const spendable = await LedgerService.getAccountAvailableBalance(account).catch((cause) => {
    throw new Error(Localize.t('account.unableGetAccountInfo'), { cause });
  });
  if (exceeds(value, spendable)) throw insufficient(spendable, getNativeAsset());
}

/** The spender's line, if there is one. Rejects when nobody can tell. */
export function findLine(
  account: string,
  token: { issuer: string; currency: string },
): Promise<LineRecord | undefined> {
  return LedgerService.getFilteredAccountLine(account, token).catch((cause) => {
    throw new Error(Localize.t('account.unableGetAccountInfo'), { cause });
  });
}

/** Throws when less can be spent of the line, seen from the spender. */
export function checkLineBalance(line: LineRecord, value: string): void {
  const spendable = spendableOf(line);
  if (exceeds(value, spendable)) throw insufficient(spendable, NormalizeCurrencyCode(line.currency));
}

function insufficient(spendable: string, currency: string): Error {
  const values = { spendable: Localize.formatNumber(spendable), currency };
  return new Error(Localize.t('send.insufficientBalanceSpendableBalance', values));
}

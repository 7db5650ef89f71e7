/**
 * Checks whether an account has enough to spend.
 */
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset, NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { type LineRecord, spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import type { TokenId } from '#/storage/models/currency';

const logger = LoggerService.createLogger('Spending');

export const isEntered = (amount: AmountValue | undefined): amount is AmountValue =>
  amount !== undefined && new BigNumber(amount.value).isGreaterThan(0);

export const exceeds = (value: string, limit: BigNumber.Value): boolean => new BigNumber(value).isGreaterThan(limit);

/** Rejects if the account can't spend this much of the native asset. */
export async function checkNativeBalance(account: string, value: string): Promise<void> {
  const spendable = await LedgerService.getAccountAvailableBalance(account).catch((cause) => {
    throw new Error(Localize.t('account.unableGetAccountInfo'), { cause });
  });
  if (exceeds(value, spendable)) throw insufficient(spendable, getNativeAsset());
}

/**
 * Returns the spender's trust line. If the node doesn't answer, the result is `undefined`, and the ledger will decide.
 */
export async function fetchLine(account: string, token: TokenId): Promise<LineRecord | undefined> {
  try {
    return await LedgerService.getFilteredAccountLine(account, token);
  } catch (failure) {
    logger.warn(`The line of ${account} is unknown`, failure);
  }
}

/** Throws if the spender can't spend this much of the token. */
export function checkLineBalance(line: LineRecord, value: string): void {
  const spendable = spendableOf(line);
  if (exceeds(value, spendable)) throw insufficient(spendable, NormalizeCurrencyCode(line.currency));
}

function insufficient(spendable: string, currency: string): Error {
  const values = { spendable: Localize.formatNumber(spendable), currency };
  return new Error(Localize.t('send.insufficientBalanceSpendableBalance', values));
}

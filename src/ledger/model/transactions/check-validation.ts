/**
 * Checks before a check is written, cashed or cancelled.
 */
import { Localize } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import type { Validation } from '#/ledger/model/family';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset, NormalizeCurrencyCode, TOKEN_DIGITS } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { spendableOf } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import type { CheckCancel, CheckCash, CheckCreate } from './checks';
import { checkLineBalance, checkNativeBalance, exceeds, fetchLine, isEntered } from './spending';

export const CheckCreateValidation: Validation<CheckCreate> = async ({ Account = '', SendMax }) => {
  if (!isEntered(SendMax)) throw new Error(Localize.t('send.pleaseEnterAmount'));
  const { issuer, currency, value } = SendMax;
  if (issuer) {
    const line = await fetchLine(Account, { issuer, currency });
    if (line) checkLineBalance(line, value);
  } else if (currency === getNativeAsset()) {
    await checkNativeBalance(Account, value);
  }
};

export const CheckCashValidation: Validation<CheckCash> = async ({ Account, Check, Amount, DeliverMin }) => {
  if (!Check) throw new Error(Localize.t('payload.unableToGetCheckObject'));
  if (!isEntered(Amount) && !isEntered(DeliverMin)) throw new Error(Localize.t('send.pleaseEnterAmount'));
  const { SendMax, Destination } = Check;
  const most = SendMax && (await cashableOf(Check, SendMax));
  if (most && [Amount, DeliverMin].some((amount) => amount && exceeds(amount.value, most))) {
    const values = { amount: Localize.formatNumber(most), currency: NormalizeCurrencyCode(SendMax.currency) };
    throw new Error(Localize.t('payload.insufficientCashAmount', values));
  }
  if (Account && Account !== Destination) {
    throw new Error(Localize.t('payload.checkCanOnlyCashByCheckDestination'));
  }
};

export const CheckCancelValidation: Validation<CheckCancel> = async ({ Account, Check, isExpired }) => {
  if (!Check) throw new Error(Localize.t('payload.unableToGetCheckObject'));
  if (Account && !isExpired && Account !== Check.Destination && Account !== Check.Account) {
    throw new Error(Localize.t('payload.nonExpiredCheckCanOnlyCancelByCreatedAccount'));
  }
};

/**
 * Returns how much the receiver of a check can get at most. The writer may own less than the check says, and also pays
 * the fee of the token's issuer. What the node doesn't tell is left to the ledger.
 */
async function cashableOf({ Account = '', Destination }: CheckCreate, maximum: AmountValue): Promise<BigNumber> {
  const { issuer, value } = maximum;
  const isCharged = issuer && issuer !== Account && issuer !== Destination;
  const [funds = value, fee] = await Promise.all([
    fundsOf(Account, maximum),
    isCharged ? LedgerService.getAccountTransferRate(issuer).catch(() => undefined) : undefined,
  ]);
  const spendable = BigNumber.min(value, funds);
  if (!fee) return spendable;
  // This has one digit less than the ledger, so that the ledger's rounding can't give a lower amount.
  const { amount } = new AmountParser(spendable.toFixed(), false).withoutTransferRate(fee);
  return amount.precision(TOKEN_DIGITS - 1, BigNumber.ROUND_DOWN);
}

async function fundsOf(writer: string, { issuer, currency }: AmountValue): Promise<BigNumber.Value | undefined> {
  if (issuer) {
    const line = await fetchLine(writer, { issuer, currency });
    return line && spendableOf(line);
  }
  if (currency !== getNativeAsset()) return undefined;
  // The ledger removes the check first.
  return LedgerService.getAccountAvailableBalance(writer, 1).catch(() => undefined);
}

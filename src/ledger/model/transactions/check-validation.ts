/**
 * Checks before a check is written, cashed or cancelled.
 */
import { Localize } from '#/base/localize';
import type { Validation } from '#/ledger/model/family';
import { getNativeAsset, NormalizeCurrencyCode } from '#/ledger/model/monetary';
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
  if (SendMax && [Amount, DeliverMin].some((amount) => amount && exceeds(amount.value, SendMax.value))) {
    const values = {
      amount: Localize.formatNumber(SendMax.value, 0, false),
      currency: NormalizeCurrencyCode(SendMax.currency),
    };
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

/**
 * Explains the fault of a trust line, and offers to repair it.
 */
import { Localize } from '#/base/localize';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { setLimit, usualLimitOf } from '#/ledger/network/trust-line-changes';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import type { TokenId } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';
import { faultOf } from './line-state';

/** Resolves to `true` if people want to repair the line. */
export function explainFault(line: TrustLine): Promise<boolean> {
  const token = NormalizeCurrencyCode(line.currency?.currencyCode);
  const isRippling = faultOf(line) === 'rippling';
  return confirmInAlert({
    type: 'warning',
    text: isRippling
      ? Localize.t('asset.ripplingMisconfigurationWarning', { token })
      : Localize.t('asset.lineLimitMisconfigurationWarning'),
    back: Localize.t('global.back'),
    proceed: 'Fix',
    isUsual: true,
  });
}

/**
 * Returns the transaction that repairs the line. A rippling line keeps its limit, because the user has chosen it. An
 * empty line with a limit of 0 gets the usual limit, because the ledger would delete it otherwise.
 */
export async function repairOf(line: TrustLine, address: string, token: TokenId) {
  const keepsLimit = faultOf(line) === 'rippling' && (Number(line.limit) > 0 || Number(line.balance) !== 0);
  const limit = keepsLimit ? line.limit : await usualLimitOf(token);
  return setLimit(address, token, limit);
}

/**
 * Explains what is wrong with a trust line, and offers to put it right.
 */
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { setLimit, type TokenId, usualLimitOf } from '#/ledger/network/trust-line-changes';
import type { TrustLine } from '#/storage/models/trust-line';
import { faultOf } from './line-state';

/** `repair` runs once the user agrees. */
export function explainFault(line: TrustLine, repair: () => void): void {
  const token = NormalizeCurrencyCode(line.currency?.currencyCode);
  const isRippling = faultOf(line) === 'rippling';
  void Navigator.showAlertModal({
    type: 'warning',
    title: Localize.t('global.warning'),
    text: isRippling
      ? Localize.t('asset.ripplingMisconfigurationWarning', { token })
      : Localize.t('asset.lineLimitMisconfigurationWarning'),
    buttons: [
      { text: Localize.t('global.back'), light: true },
      { text: 'Fix', onPress: repair },
    ],
  });
}

/** A line that ripples keeps its limit: it was the user's own choice. Without one, an empty line would go. */
export async function repairOf(line: TrustLine, address: string, token: TokenId) {
  const keepsLimit = faultOf(line) === 'rippling' && (Number(line.limit) > 0 || Number(line.balance) !== 0);
  const limit = keepsLimit ? line.limit : await usualLimitOf(token);
  return setLimit(address, token, limit);
}

/**
 * Converts fees from drops to the text that people read.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';

export const nativeUnits = (drops: BigNumber.Value): string =>
  Localize.formatNumber(new BigNumber(drops).div(DROPS_PER_UNIT));

export const nativeAmount = (drops: BigNumber.Value): string =>
  `${nativeUnits(drops)} ${NetworkService.getNativeAsset()}`;

/**
 * Fees as people read them. They come in drops.
 */
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';

const DROPS_PER_UNIT = 1_000_000;

export const nativeUnits = (drops: BigNumber.Value): string =>
  Localize.formatNumber(new BigNumber(drops).div(DROPS_PER_UNIT));

export const nativeAmount = (drops: BigNumber.Value): string =>
  `${nativeUnits(drops)} ${NetworkService.getNativeAsset()}`;

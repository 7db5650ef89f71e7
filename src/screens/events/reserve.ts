import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';

/** Returns the reserve for a number of ledger entries, in the native asset. */
export const reserveFor = (count: number): string =>
  Localize.formatNumber(new BigNumber(NetworkService.getNetworkReserve().OwnerReserve).times(count));

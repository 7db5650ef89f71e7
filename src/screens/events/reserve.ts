import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';

/** What a number of entries has the account keep, in the native asset. */
export const reserveFor = (count: number): string =>
  Localize.formatNumber(new BigNumber(NetworkService.getNetworkReserve().OwnerReserve).times(count));

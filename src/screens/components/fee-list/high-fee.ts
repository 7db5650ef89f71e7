/**
 * Whether what a transaction costs needs a second look. The ledger's fee and the service fee count together, in drops.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';

/** Of what the account has. */
const NOTABLE_SHARE = 0.01;
type Payer = Pick<Account, 'balance'>;

/** Nothing that the ledger does costs more than one owner reserve; to a small account less is a lot. */
export function isCostHigh(cost: BigNumber.Value, payer?: Payer): boolean {
  const { OwnerReserve } = NetworkService.getNetworkReserve();
  const balance = payer?.balance ?? 0;
  const limit = balance > 0 ? Math.min(OwnerReserve, balance * NOTABLE_SHARE) : OwnerReserve;
  return new BigNumber(cost).div(DROPS_PER_UNIT).isGreaterThan(limit);
}

/** Whether it is this fee that makes the cost a high one, where it stands beside the other. */
export const isMainCost = (fee: BigNumber.Value, other: BigNumber.Value, payer?: Payer): boolean =>
  new BigNumber(fee).gte(other) && isCostHigh(new BigNumber(fee).plus(other), payer);

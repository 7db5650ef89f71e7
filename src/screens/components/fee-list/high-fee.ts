/**
 * Whether what a transaction costs needs a second look. The ledger's fee and the service fee count together, in drops.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { LedgerService } from '#/ledger/network/ledger-service';
import { feeOfType } from '#/ledger/network/network-fee';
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

/** The part of a network fee that the ledger doesn't ask for this type of transaction anyway, in drops. */
export function beyondTypeFee(fee: BigNumber.Value, transaction: object): BigNumber {
  const ownerReserve = NetworkService.getNetworkReserve().OwnerReserve * DROPS_PER_UNIT;
  const typeFee = feeOfType(transaction, LedgerService.getLedgerStatus().Fee, ownerReserve);
  return BigNumber.max(new BigNumber(fee).minus(typeFee), 0);
}

/** Whether it is this fee that makes the cost a high one, where it stands beside the other. */
export const isMainCost = (fee: BigNumber.Value, other: BigNumber.Value, payer?: Payer): boolean =>
  new BigNumber(fee).gte(other) && isCostHigh(new BigNumber(fee).plus(other), payer);

/**
 * Tells whether a transaction costs so much that people should look twice. The network fee and the service fee are
 * added up, in drops.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { LedgerService } from '#/ledger/network/ledger-service';
import { feeOfType } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';

/** The highest normal cost, as a share of the balance. */
const NOTABLE_SHARE = 0.01;
type Payer = Pick<Account, 'balance'>;

/**
 * The ledger never asks for more than one owner reserve, so a higher cost is unusual. For a small account, less is
 * already a lot.
 */
export function isCostHigh(cost: BigNumber.Value, payer?: Payer): boolean {
  const { OwnerReserve } = NetworkService.getNetworkReserve();
  const balance = payer?.balance ?? 0;
  const limit = balance > 0 ? Math.min(OwnerReserve, balance * NOTABLE_SHARE) : OwnerReserve;
  return new BigNumber(cost).div(DROPS_PER_UNIT).isGreaterThan(limit);
}

/** Returns how many drops of a network fee are more than the ledger asks for this type of transaction. */
export function beyondTypeFee(fee: BigNumber.Value, transaction: object): BigNumber {
  const ownerReserve = NetworkService.getNetworkReserve().OwnerReserve * DROPS_PER_UNIT;
  const typeFee = feeOfType(transaction, LedgerService.getLedgerStatus().Fee, ownerReserve);
  return BigNumber.max(new BigNumber(fee).minus(typeFee), 0);
}

/** `true` if the total cost is high and `fee` is the larger part of it. */
export const isMainCost = (fee: BigNumber.Value, other: BigNumber.Value, payer?: Payer): boolean =>
  new BigNumber(fee).gte(other) && isCostHigh(new BigNumber(fee).plus(other), payer);

/**
 * Whether a transaction's fee needs a second look.
 */
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';

/** Of what the account has. */
const NOTABLE_SHARE = 0.01;

/** In native units. Nothing that the ledger does costs more than one owner reserve; to a small account less is a lot. */
export function isFeeHigh(fee: string, { balance }: Pick<Account, 'balance'>): boolean {
  const { OwnerReserve } = NetworkService.getNetworkReserve();
  const limit = balance > 0 ? Math.min(OwnerReserve, balance * NOTABLE_SHARE) : OwnerReserve;
  return new BigNumber(fee).isGreaterThan(limit);
}

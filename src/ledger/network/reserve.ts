/**
 * Calculates how much of an account's native asset can be spent, and how much the ledger keeps as a reserve. It uses
 * the stored values. All amounts are in units of the native asset.
 */
import { NormalizeAmount } from '#/ledger/model/monetary';
import type { Account } from '#/storage/models/account';
import { NetworkService } from './network-service';

type Holdings = Pick<Account, 'balance' | 'ownerCount'>;

/** Returns 0 if the account has less than its reserve. With `allowNegative`, the result tells how much is missing. */
export function CalculateAvailableBalance(account: Holdings, allowNegative = false): number {
  if (account.balance === 0) return 0;
  const available = NormalizeAmount(account.balance - CalculateTotalReserve(account));
  return allowNegative ? available : Math.max(available, 0);
}

export function CalculateTotalReserve({ balance, ownerCount }: Holdings): number {
  if (balance === 0) return 0;
  const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
  return ownerCount * OwnerReserve + BaseReserve;
}

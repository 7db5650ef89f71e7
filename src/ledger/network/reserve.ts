/**
 * How much of an account's native asset is free to spend, and how much the ledger holds back, by what is stored of it.
 * All amounts are in units of the native asset.
 */
import { NormalizeAmount } from '#/ledger/model/monetary';
import type { Account } from '#/storage/models/account';
import { NetworkService } from './network-service';

type Holdings = Pick<Account, 'balance' | 'ownerCount'>;

/** An account below its reserve has nothing to spend; with `allowNegative` it tells how much is missing. */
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

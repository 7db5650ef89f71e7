/*
 * Checks the spendable balance and the total reserve against a mocked base of 10 and 2 per object.
 */
import { expect, test, vi } from 'vitest';
import { NetworkService } from './network-service';
import { CalculateAvailableBalance, CalculateTotalReserve } from './reserve';

// One object needs 1 * 2 + 10 = 12, so a balance of 11 leaves 0, or -1 with `allowNegative`. A
// zero balance has no reserve, even with 3 objects.
test.each([
  [{ balance: 0, ownerCount: 3 }, 0, 0, 0],
  [{ balance: 20.1, ownerCount: 1 }, 8.1, 8.1, 12],
  [{ balance: 11, ownerCount: 1 }, 0, -1, 12],
])('calculates the balance of %o', (account, available, difference, reserve) => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 10, OwnerReserve: 2 });
  expect(CalculateAvailableBalance(account)).toBe(available);
  expect(CalculateAvailableBalance(account, true)).toBe(difference);
  expect(CalculateTotalReserve(account)).toBe(reserve);
});

import { expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { isFeeHigh } from './high-fee';

test.each([
  ['0.000012', 100, false],
  // The end of an account costs as much.
  ['0.2', 100, false],
  ['0.3', 100, true],
  ['0.3', 1_000_000, true],
  ['0.02', 1.5, true],
  // Of an account that has nothing, nothing can be taken.
  ['0.000012', 0, false],
])('a fee of %s out of %d: high is %s', (fee, balance, isHigh) => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
  expect(isFeeHigh(fee, { balance })).toBe(isHigh);
});

import { expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { isCostHigh, isMainCost } from './high-fee';

test.each([
  [12, 0, 100, false, false],
  // The end of an account costs as much.
  [200_000, 0, 100, false, false],
  [300_000, 12, 100, true, false],
  [300_000, 12, 1_000_000, true, false],
  [20_000, 0, 1.5, true, false],
  [12, 50_000_000, 100, false, true],
  // Together it is too much.
  [150_000, 150_000, 100, true, true],
  // Of an account that has nothing, nothing can be taken.
  [12, 0, 0, false, false],
])('a network fee of %d and a service fee of %d drops out of %d', (network, service, balance, ...isHigh) => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
  const payer = { balance };
  expect([isMainCost(network, service, payer), isMainCost(service, network, payer)]).toEqual(isHigh);
  expect(isCostHigh(network + service, payer)).toBe(isHigh.includes(true));
});

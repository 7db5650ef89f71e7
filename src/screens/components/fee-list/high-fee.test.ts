import { beforeEach, expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { beyondTypeFee, isCostHigh, isMainCost } from './high-fee';

beforeEach(() => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
});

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
  const payer = { balance };
  expect([isMainCost(network, service, payer), isMainCost(service, network, payer)]).toEqual(isHigh);
  expect(isCostHigh(network + service, payer)).toBe(isHigh.includes(true));
});

test.each([
  ['AccountDelete', '200003', 3],
  ['AccountDelete', '5000000', 4_800_000],
  ['Payment', '5000000', 5_000_000],
  ['AccountDelete', '12', 0],
])('of what %s costs, %s drops, the ledger asks for no more than the rest of %i', (TransactionType, fee, beyond) => {
  expect(beyondTypeFee(fee, { TransactionType }).toNumber()).toBe(beyond);
});

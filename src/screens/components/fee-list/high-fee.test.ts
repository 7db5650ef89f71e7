/*
 * Checks the limits for high fees against a mocked owner reserve of 0.2, which is 200,000 drops.
 * Fees are in drops, but balances are in whole units.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { beyondLedgerFee, isCostHigh, isMainCost } from './high-fee';

beforeEach(() => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
});

// A balance of 1.5 puts the limit at one per cent, 15,000 drops, so 20,000 is high. With 100, one
// per cent would be 1,000,000, so the lower owner reserve counts, and exactly 200,000 isn't high
// yet.
test.each([
  [12, 0, 100, false, false],
  // Deleting an account costs this much.
  [200_000, 0, 100, false, false],
  [300_000, 12, 100, true, false],
  [300_000, 12, 1_000_000, true, false],
  [20_000, 0, 1.5, true, false],
  [12, 50_000_000, 100, false, true],
  // Only the sum of the two fees is high.
  [150_000, 150_000, 100, true, true],
  // Without a balance, the owner reserve is the limit.
  [12, 0, 0, false, false],
])(
  'tells which fee is high: %d drops for the network and %d for the service, with a balance of %d',
  (network, service, balance, ...isHigh) => {
    const payer = { balance };
    // Swapping the first two arguments asks the same question about the service fee.
    expect([isMainCost(network, service, payer), isMainCost(service, network, payer)]).toEqual(isHigh);
    expect(isCostHigh(network + service, payer)).toBe(isHigh.includes(true));
  },
);

test.each([
  ['AccountDelete', '200003', 3],
  ['AccountDelete', '5000000', 4_800_000],
  ['Payment', '5000000', 5_000_000],
  ['AccountDelete', '12', 0],
])(
  'for a transaction of type %s, a fee of %s drops is %i more than the ledger asks',
  (TransactionType, fee, beyond) => {
    expect(beyondLedgerFee(fee, { TransactionType }).toNumber()).toBe(beyond);
  },
);

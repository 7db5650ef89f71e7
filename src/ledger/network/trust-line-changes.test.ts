/*
 * Checks the transactions that are built for a token, with fixed answers in place of a node's.
 * Tests that need the ledger replace one request of `LedgerService`, and the spies are restored
 * after each test, so that no answer reaches the next one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { LedgerService } from './ledger-service';
import type { Reply } from './reply';
import { closeLine, returnToIssuer, usualLimitOf } from './trust-line-changes';

const holder = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const token = { issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', currency: 'USD' };

afterEach(() => vi.restoreAllMocks());

const answer = (members: object) => ({ id: 1, __networkId: 0, ...members }) as Reply;

// The amount in circulation counts only above 1000000000 and in the token's own currency. An
// exponent must not survive: 2500000000000000e-3 becomes 2500000000000.
test.each([
  [{ obligations: { USD: '1000000000' } }, '1000000000'],
  [{ obligations: { USD: '12345678901.25' } }, '12345678901.25'],
  [{ obligations: { USD: '2500000000000000e-3' } }, '2500000000000'],
  [{ obligations: { EUR: '12345678901' } }, '1000000000'],
  [{ error: 'actNotFound' }, '1000000000'],
])('after the answer %o, the limit of a new trust line is %s', async (reply, limit) => {
  vi.spyOn(LedgerService, 'getGatewayBalances').mockResolvedValue(answer(reply));
  expect(await usualLimitOf(token)).toBe(limit);
});

test("chooses a limit even if the node can't be reached", async () => {
  vi.spyOn(LedgerService, 'getGatewayBalances').mockRejectedValue(new Error('No connection'));
  expect(await usualLimitOf(token)).toBe('1000000000');
});

// 2097152 clears the freeze. 262144 clears the rippling block, and 131072 sets it, so that the
// line matches the account's default.
test.each([
  [true, 2097152 | 262144],
  [false, 2097152 | 131072],
])('closes a trust line with the default rippling of its account: %s', (ripplesByDefault, Flags) => {
  const LimitAmount = { ...token, value: '0' };
  expect(closeLine(holder, token, ripplesByDefault)).toMatchObject({ Account: holder, LimitAmount, Flags });
});

test.each([
  [{ account_data: { TransferRate: 1002000000 } }, 131072],
  [{ account_data: {} }, undefined],
  [{ error: 'actNotFound' }, undefined],
])('returns a small rest to an issuer with %o', async (reply, Flags) => {
  vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue(answer(reply));
  const payment = await returnToIssuer(holder, token, '0.0000001');
  expect(payment).toMatchObject({
    Destination: token.issuer,
    Amount: { ...token, value: '0.0000001' },
    DestinationTag: 0,
  });
  // Compared separately, because `toMatchObject` ignores additional fields and would miss a flag
  // that is set without a transfer fee.
  expect(payment.Flags).toBe(Flags);
});

/*
 * Checks how much a payer spends when a payment comes from the payer's own balance, with the
 * ledger's answers replaced by fixed ones. A table covers native units, issuer fees, frozen and
 * locked tokens, and tokens that the payer or payee issues. A last test makes the fee lookup fail,
 * to tell the payments that need it from those that don't.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { AmountValue } from '#/ledger/model/fields';
import { LedgerService } from '#/ledger/network/ledger-service';
import { connectApp } from '#/ledger/network/testing';
import { findLocalOption } from './find-payment-options';

beforeEach(() => connectApp());

const usd = (value: string): AmountValue => ({ currency: 'USD', issuer: 'rBank', value });
const xrp = (value: string): AmountValue => ({ currency: 'XRP', value });

// The third column is the payer's trust line, the fourth the amount spent, or `undefined` if the
// balance can't cover it. With a fee of 0.2 percent, 100 costs 100.2. The long value costs
// 100.323703702590024, which is rounded up to 16 digits so that the fee is still covered. Of the
// partly locked 100, only 50 can be spent, too little for 60.
test.each<[string, AmountValue, object, AmountValue | string | undefined]>([
  ['enough native units', xrp('25'), {}, '25'],
  ['too few native units', xrp('25.000001'), {}, undefined],
  ["a token with its issuer's fee", usd('100'), { balance: '100.2' }, usd('100.2')],
  ["a token without enough for its issuer's fee", usd('100'), { balance: '100.1' }, undefined],
  [
    'a token that goes back to its issuer, without a fee',
    { ...usd('100'), issuer: 'rPayee' },
    { balance: '100' },
    { ...usd('100'), issuer: 'rPayee' },
  ],
  ['more digits than the ledger keeps', usd('100.123456789012'), { balance: '200' }, usd('100.3237037025901')],
  ['a frozen token', usd('1'), { balance: '100', freeze_peer: true }, undefined],
  [
    'a frozen token that goes back to its issuer',
    { ...usd('100'), issuer: 'rPayee' },
    { balance: '100', freeze_peer: true },
    { ...usd('100'), issuer: 'rPayee' },
  ],
  ['a partly locked token', usd('60'), { balance: '100', locked_balance: '50' }, undefined],
  [
    'tokens that the payer issues',
    { ...usd('7'), issuer: 'rPayer' },
    { balance: '0' },
    { ...usd('7'), issuer: 'rPayer' },
  ],
])("finds how much of the payer's own balance is spent: %s", async (_, amount, line, spent) => {
  vi.spyOn(LedgerService, 'getAccountAvailableBalance').mockResolvedValue('25');
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue(line as never);
  vi.spyOn(LedgerService, 'getAccountTransferRate').mockResolvedValue(0.2);
  expect((await findLocalOption(amount, 'rPayer', 'rPayee'))?.source_amount).toEqual(spent);
});

test('rejects if the fee of the issuer is necessary but unknown', async () => {
  // The balance has to cover the 100 itself, or the function would return `undefined` before it
  // asks for the fee.
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '200' } as never);
  vi.spyOn(LedgerService, 'getAccountTransferRate').mockRejectedValue(new Error('No answer'));
  await expect(findLocalOption(usd('100'), 'rPayer', 'rPayee')).rejects.toThrow('No answer');
  // Tokens that return to their issuer cost no fee, so the failing lookup isn't reached.
  expect(await findLocalOption({ ...usd('100'), issuer: 'rPayee' }, 'rPayer', 'rPayee')).toBeDefined();
});

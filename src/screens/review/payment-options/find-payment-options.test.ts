import { beforeEach, expect, test, vi } from 'vitest';
import type { AmountValue } from '#/ledger/model/fields';
import { LedgerService } from '#/ledger/network/ledger-service';
import { connectApp } from '#/ledger/network/testing';
import { findLocalOption } from './find-payment-options';

beforeEach(() => connectApp());

const usd = (value: string): AmountValue => ({ currency: 'USD', issuer: 'rBank', value });
const xrp = (value: string): AmountValue => ({ currency: 'XRP', value });

test.each<[string, AmountValue, object, AmountValue | string | undefined]>([
  ['native units that are there', xrp('25'), {}, '25'],
  ['more than is there', xrp('25.000001'), {}, undefined],
  ['a token with its fee', usd('100'), { balance: '100.2' }, usd('100.2')],
  ['a token without room for the fee', usd('100'), { balance: '100.1' }, undefined],
  [
    'no fee where the issuer gets it back',
    { ...usd('100'), issuer: 'rPayee' },
    { balance: '100' },
    { ...usd('100'), issuer: 'rPayee' },
  ],
  ['more digits than the ledger has', usd('100.123456789012'), { balance: '200' }, usd('100.3237037025901')],
  ['a frozen token', usd('1'), { balance: '100', freeze_peer: true }, undefined],
  ['a token that is locked in part', usd('60'), { balance: '100', locked_balance: '50' }, undefined],
  ['tokens of its own', { ...usd('7'), issuer: 'rPayer' }, { balance: '0' }, { ...usd('7'), issuer: 'rPayer' }],
])('out of its own balance the payer spends %s', async (_, amount, line, spent) => {
  vi.spyOn(LedgerService, 'getAccountAvailableBalance').mockResolvedValue('25');
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue(line as never);
  vi.spyOn(LedgerService, 'getAccountTransferRate').mockResolvedValue(0.2);
  expect((await findLocalOption(amount, 'rPayer', 'rPayee'))?.source_amount).toEqual(spent);
});

test('without the fee of its issuer a token is no way to pay', async () => {
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '200' } as never);
  vi.spyOn(LedgerService, 'getAccountTransferRate').mockRejectedValue(new Error('No answer'));
  await expect(findLocalOption(usd('100'), 'rPayer', 'rPayee')).rejects.toThrow('No answer');
  expect(await findLocalOption({ ...usd('100'), issuer: 'rPayee' }, 'rPayer', 'rPayee')).toBeDefined();
});

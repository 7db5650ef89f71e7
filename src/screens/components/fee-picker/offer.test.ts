/*
 * Checks which service fee a transaction gets, depending on how the backend behaves and on what
 * the signer can spend. Spies replace the replies of the backend and the node, and
 * `fetchServiceFee` combines them as it does in the app. The first table passes no account, so its
 * results depend on the replies alone; the second adds an account whose balance decides.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NormalizeFeeDataSet } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import { BackendService } from '#/services/backend-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { fetchServiceFee } from './offer';

type Reply = Awaited<ReturnType<typeof BackendService.getServiceFee>>;

const feeOf = (value: string, type = 'LOW') => ({ type, value, note: undefined });
const known = { fee: feeOf('2000'), percentage: 0 };
const reply =
  (...availableFees: Reply['availableFees']) =>
  async () =>
    ({ availableFees, suggested: 'HIGH', feePercentage: undefined }) as Reply;
const open = { TransactionType: 'Payment', Amount: '5000000' };
/**
 * Without a payload that leaves it open, a fee in the transaction counts as settled. The suggested
 * service fee of 9000 is then picked instead of the first one, 3000.
 */
const settled = { ...open, Fee: '12' };

beforeEach(async () => void (await connectApp()));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each<[string, () => Promise<Reply>, transaction: object, before: typeof known | undefined, drops: string]>([
  ['sends one fee', reply(feeOf('3000')), open, known, '3000'],
  ['sends no fee', reply(), open, known, '2000'],
  ['fails', () => Promise.reject(new Error('offline')), open, known, '2000'],
  ['has never answered', () => Promise.reject(new Error('offline')), open, undefined, '0'],
  ['takes too long', () => new Promise(() => {}), open, known, '2000'],
  ['sends two fees', reply(feeOf('3000'), feeOf('9000', 'HIGH')), open, undefined, '3000'],
  [
    'sends two fees and the network fee is set already',
    reply(feeOf('3000'), feeOf('9000', 'HIGH')),
    settled,
    undefined,
    '9000',
  ],
])('finds the service fee if the backend %s', async (_, answer, txJson, before, drops) => {
  vi.spyOn(BackendService, 'getServiceFee').mockImplementation(answer);
  vi.spyOn(NetworkService, 'getAvailableNetworkFee').mockResolvedValue(NormalizeFeeDataSet({}));
  const offer = fetchServiceFee({ txJson, known: before });
  // The request starts before the clock moves and is awaited afterwards. Six seconds exceed the
  // time limit for the backend, so a reply that never comes falls back to the known 2000.
  await vi.advanceTimersByTimeAsync(6000);
  expect((await offer).fee.value).toBe(drops);
});

test.each([
  ['can pay it', 5.01, '3000'],
  ['can only pay the transaction', 5.001, '0'],
])('in a full ledger, finds the service fee for an account that %s', async (_, spendable, drops) => {
  vi.spyOn(AccountRepository, 'findAll').mockReturnValue([] as never);
  vi.spyOn(BackendService, 'getServiceFee').mockImplementation(reply(feeOf('3000')));
  const full = NormalizeFeeDataSet({ drops: { base_fee: '10', open_ledger_fee: '900000000' } });
  vi.spyOn(NetworkService, 'getAvailableNetworkFee').mockResolvedValue(full);
  // The reserve is added because it can't be spent. After the payment of 5 XRP, 5.01 leaves 10,000
  // drops, enough for 3000 and the suggested network fee, while 5.001 leaves only 1000. The open
  // ledger fee of 900 XRP mustn't count, or neither account could pay.
  const balance = spendable + NetworkService.getNetworkReserve().BaseReserve;
  const source = { accessLevel: 'Full', balance, ownerCount: 0 } as unknown as Account;
  expect((await fetchServiceFee({ txJson: open, source })).fee.value).toBe(drops);
});

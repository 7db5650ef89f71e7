import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NormalizeFeeDataSet } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import { BackendService } from '#/services/backend-service';
import { fetchServiceFee } from './offer';

type Reply = Awaited<ReturnType<typeof BackendService.getServiceFee>>;

const feeOf = (value: string, type = 'LOW') => ({ type, value, note: undefined });
const known = { fee: feeOf('2000'), percentage: 0 };
const reply =
  (...availableFees: Reply['availableFees']) =>
  async () =>
    ({ availableFees, suggested: 'HIGH', feePercentage: undefined }) as Reply;
const open = { TransactionType: 'Payment', Amount: '5000000' };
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
  await vi.advanceTimersByTimeAsync(6000);
  expect((await offer).fee.value).toBe(drops);
});

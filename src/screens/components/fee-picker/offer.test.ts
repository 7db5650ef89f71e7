import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NormalizeFeeDataSet } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import { BackendService } from '#/services/backend-service';
import { getServiceOffer } from './offer';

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
  ['names one', reply(feeOf('3000')), open, known, '3000'],
  ['names none', reply(), open, known, '2000'],
  ['fails', () => Promise.reject(new Error('offline')), open, known, '2000'],
  ['fails from the beginning', () => Promise.reject(new Error('offline')), open, undefined, '0'],
  ['takes its time', () => new Promise(() => {}), open, known, '2000'],
  ['names two', reply(feeOf('3000'), feeOf('9000', 'HIGH')), open, undefined, '3000'],
  ['names two beside a settled fee', reply(feeOf('3000'), feeOf('9000', 'HIGH')), settled, undefined, '9000'],
])('the service fee when the backend %s', async (_, answer, txJson, before, drops) => {
  vi.spyOn(BackendService, 'getServiceFee').mockImplementation(answer);
  vi.spyOn(NetworkService, 'getAvailableNetworkFee').mockResolvedValue(NormalizeFeeDataSet({}));
  const offer = getServiceOffer({ txJson, known: before });
  await vi.advanceTimersByTimeAsync(6000);
  expect((await offer).fee.value).toBe(drops);
});

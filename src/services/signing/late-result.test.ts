/*
 * Follows one payment of 5 through two attempts without a result, with hashes A and B, of which
 * the mocked ledger has validated only A. The checks build on each other, so their order matters:
 * another amount, a closed screen, an open screen, and the same payment once more.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService, type SubmitResult } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Pending } from '#/services/payload/signed-requests';
import { checkEarlier, findLateResult } from './late-result';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(NetworkService, 'getNetwork').mockReturnValue({ key: 'MAINNET' } as never);
});

const agreement = new AbortController();
const pay = (Amount: string, signal = agreement.signal) => {
  const JsonForSigning = { TransactionType: 'Payment', Destination: 'rShop', Amount };
  const FinalResult = { outcome: 'unconfirmed' };
  return {
    Account: 'rMe',
    JsonForSigning,
    FinalResult,
    verify: async () => {},
    agreement: signal,
  } as unknown as SignableTransaction;
};

test('after two attempts without a result, the one that has arrived is told once, and only to people who read it', async () => {
  const arrived = vi.spyOn(LedgerService, 'getTransaction').mockImplementation(async (hash) => ({
    validated: hash === 'A',
    id: '',
    __networkId: 0,
    meta: { TransactionResult: 'tesSUCCESS' },
  }));
  for (const hash of ['A', 'B']) await findLateResult(pay('5'), {} as SubmitResult, { hash } as Pending, () => true);
  const check = (transaction: SignableTransaction) => checkEarlier(transaction, 'rMe', Promise.resolve());
  await check(pay('6'));
  // Another amount is another payment, so nobody has to wait for the ledger.
  expect(arrived).not.toHaveBeenCalled();
  // The aborted signal rejects with its own reason. Nobody has read the news then, so the next
  // check must still tell it, and only the last one passes.
  await expect(check(pay('5', AbortSignal.abort(new Error('The screen was closed'))))).rejects.toThrow('closed');
  await expect(check(pay('5'))).rejects.toThrow('Another transaction');
  await check(pay('5'));
});

/*
 * Passes a template with extra members through `requestOfTemplate` and compares the transaction to
 * be signed with the issuer's part alone.
 */
import { expect, test } from 'vitest';
import { connectApp } from '#/ledger/network/testing';
import { requestOfTemplate } from './trust-line-template';

test('signs everything that the issuer asks for, except what the app decides itself', async () => {
  // Must come first, because `requestOfTemplate` asks `NetworkService` for the network's ID and
  // reserve.
  await connectApp();
  const wanted = {
    TransactionType: 'TrustSet',
    LimitAmount: { currency: 'USD', issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', value: '5' },
    Flags: 131072,
    SourceTag: 7,
    QualityIn: 1_000_000_000,
    QualityOut: 990_000_000,
    HookParameters: [{ HookParameter: { HookParameterName: 'AB', HookParameterValue: 'CD' } }],
  };
  const request = requestOfTemplate({ ...wanted, Account: '', Fee: '5000000', Sequence: 1, LastLedgerSequence: 9 });
  // `toEqual` ignores undefined members, but a leftover `Fee` or `Sequence` would fail.
  expect(request.getTransaction().JsonForSigning).toEqual(wanted);
  // Any account may sign it.
  expect(request.getSigners()).toEqual([]);
});

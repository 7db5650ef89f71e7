/*
 * Checks which trust lines the list shows and in what order. The filter cases share one set of
 * four plain records, and the pool case adds a fifth that it creates in a test storage, together
 * with the record of its pair. The assertions compare ids in sequence, so a wrong order fails as
 * well as a wrong choice.
 */
import { expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import type { TrustLine } from '#/storage/models/trust-line';
import { AmmPairRepository, TrustLineRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { arrange, type Filters, getFilteredList } from './lines';

/**
 * `0` and `0.000` both count as zero, while `-12` doesn't. The issuer `rusd` contains the searched
 * text, yet `other` must stay out of that result.
 */
const currencies = [
  { id: 'coin', balance: '0', currency: { name: 'USD Coin', currencyCode: 'ABC', issuer: 'rOne' } },
  {
    id: 'bank',
    balance: '0.000',
    favorite: true,
    currency: { issuerName: 'Usd Bank', currencyCode: 'DEF', issuer: 'r' },
  },
  { id: 'code', balance: '-12', currency: { currencyCode: '5553440000000000000000000000000000000000', issuer: 'r' } },
  { id: 'other', balance: '3', favorite: true, currency: { currencyCode: 'EUR', issuer: 'rusd' } },
];
// The functions only read these fields of the stored records.
const lines = currencies as unknown as TrustLine[];
const idsOf = (list: TrustLine[]) => list.map(({ id }) => id);

test.each<[Filters, string[]]>([
  [{}, ['coin', 'bank', 'code', 'other']],
  [{ text: 'usd' }, ['coin', 'bank', 'code']],
  [{ hideZero: true }, ['code', 'other']],
  [{ hideZero: true, favorite: true }, ['other']],
])('the filter %o shows %o', (filters, ids) => {
  vi.spyOn(NetworkService, 'getNativeAsset').mockReturnValue('XRP');
  expect(idsOf(getFilteredList(lines, filters))).toEqual(ids);
});

test.each(['xrp / eur', 'XRP/EUR'])("finds a pool's token by the name that people see: %s", async (text) => {
  await openTestStorage();
  // The pair below is stored under this currency's id, not under `pool`, the id of the trust line.
  const currency = { id: 'rPool.03AB', issuer: 'rPool', currencyCode: '03AB' };
  const token = await TrustLineRepository.create({ id: 'pool', currency });
  await AmmPairRepository.create({ id: currency.id, pairs: ['XRP', 'EUR'] });
  expect(idsOf(getFilteredList([...lines, token], { text }))).toEqual(['pool']);
});

test('while the user sorts, puts a new token first and leaves out one that has gone', () => {
  // `code` has no place in the ids, so it gets -1 and precedes `other` at 0, `bank` at 2 and
  // `coin` at 3.
  expect(idsOf(arrange(lines, ['other', 'gone', 'bank', 'coin']))).toEqual(['code', 'other', 'bank', 'coin']);
});

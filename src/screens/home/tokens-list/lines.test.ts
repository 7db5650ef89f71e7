import { expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import type { TrustLine } from '#/storage/models/trust-line';
import { arrange, type Filters, getFilteredList } from './lines';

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
// Stands for records of the database: only these fields are read.
const lines = currencies as unknown as TrustLine[];
const idsOf = (list: TrustLine[]) => list.map(({ id }) => id);

test.each<[Filters, string[]]>([
  [{}, ['coin', 'bank', 'code', 'other']],
  [{ text: 'usd' }, ['coin', 'bank', 'code']],
  [{ hideZero: true }, ['code', 'other']],
  [{ hideZero: true, favorite: true }, ['other']],
])('the filter %o leaves %o', (filters, ids) => {
  vi.spyOn(NetworkService, 'getNativeAsset').mockReturnValue('XRP');
  expect(idsOf(getFilteredList(lines, filters))).toEqual(ids);
});

test('a token that arrives while the user sorts comes first, and one that has gone leaves no gap', () => {
  expect(idsOf(arrange(lines, ['other', 'gone', 'bank', 'coin']))).toEqual(['code', 'other', 'bank', 'coin']);
});

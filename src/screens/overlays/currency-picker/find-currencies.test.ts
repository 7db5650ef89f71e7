/*
 * Checks which sections `findCurrencies` returns for an empty text, for names, codes and misses,
 * and without a full list.
 */
import { expect, test } from 'vitest';
import { findCurrencies } from './find-currencies';

const dollar = { code: 'USD', name: 'US Dollar' };
const guilder = { code: 'ANG', name: 'Netherlands Antillean Guilder' };
const yen = { code: 'JPY', name: 'Japanese Yen' };
const currencies = { popular: [dollar], all: [guilder, yen, dollar] };
const all = (...data: object[]) => [{ title: 'global.all', data }];

// The dollar is in both lists, but a search returns it once. "a" finds all three by name, and
// "zloty" leaves no section at all.
test.each([
  ['', [{ title: 'global.popular', data: [dollar] }, ...all(guilder, yen, dollar)]],
  ['guilder', all(guilder)],
  ['jpy', all(yen)],
  ['a', all(guilder, yen, dollar)],
  ['zloty', []],
])('finds currencies by %j', (text, expected) => {
  expect(findCurrencies(currencies, text)).toEqual(expected);
});

test('shows the popular currencies if there is no full list to search in', () => {
  expect(findCurrencies({ popular: [dollar], all: [] }, 'yen')).toEqual([{ title: 'global.popular', data: [dollar] }]);
});

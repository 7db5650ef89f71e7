/*
 * Tables of inputs and expected texts pin down how `describeAmount` and `shortenCurrency` shorten.
 * The first table takes the ordinary display path, the second the `immutable` path for signing,
 * and the third tries the two truncation flags on the same names.
 */
import { expect, test } from 'vitest';
import { describeAmount, shortenCurrency } from './amount';

// The limits sit between neighbouring rows: 5e-9 is below 0.000000009 and becomes "0…", while
// 0.000000009 itself is written out. -5e-9 is also written out, because only positive amounts can
// be `LOW`.
test.each([
  ['', '0', undefined],
  ['0.000', '0', undefined],
  [5e-9, '0…', 'LOW'],
  ['0.000000009', '0.000000009', undefined],
  [-5e-9, '-0.000000005', undefined],
  ['9999999999999999e80', '9.999999999999999 × 10^95', undefined],
  ['0.00000001', '0.00000001', undefined],
  ['99999', '99,999', undefined],
  ['99999.5', '99,999', 'HIGH'],
  ['100000', '100,000', undefined],
  ['9999999999999999', '9,999,999,999,999,999', undefined],
  ['100000000000.123456', '100,000,000,000', 'HIGH'],
  [-200000, '-200,000', undefined],
  ['twelve', 'twelve', undefined],
  ['\u200d', '…', undefined],
])('shows %s as %s', (value, text, truncated) => {
  // `toMatchObject` ignores extra fields, so a row with `undefined` checks the text alone.
  expect(describeAmount(value)).toMatchObject(truncated ? { text, truncated } : { text });
});

test.each([
  ['0.0000000001', '0.0000000001'],
  ['1234.5', '1,234.5'],
  ['100000000000.123456', '100,000,000,000.123456'],
  ['9999999999999999e-30', '0.000000000000009999999999999999'],
])('writes %s out as %s before people sign it', (value, text) => {
  // `toEqual` also fails if `truncated` is set.
  expect(describeAmount(value, true)).toEqual({ text, exact: expect.any(String) });
});

test.each([
  ['SOLO', true, true, 'SOLO'],
  ['Kelvins', false, false, 'Kelvins'],
  ['Kelvins', true, false, 'Kelv…'],
  ['Kelvins', false, true, 'Kelvins'],
  ['LP 930D...7B1', true, false, 'LP 930D'],
  ['LP 930D...7B1', true, true, 'LP'],
  ['LP 930D...7B1', false, false, 'LP 930D...7B1'],
  ['Pig🐷Coin', true, false, 'Pig🐷…'],
  ['LP Pig🐷Coin', true, false, 'LP Pig🐷'],
  ['EUR🇳🇱Coin', true, false, 'EUR🇳🇱…'],
])('writes the currency %s, shortened %s and as pool token %s, as %s', (name, truncateCurrency, truncateLp, shown) => {
  expect(shortenCurrency(name, truncateCurrency, truncateLp)).toBe(shown);
});

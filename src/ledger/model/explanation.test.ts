import { expect, onTestFinished, test } from 'vitest';
import { Localize } from '#/base/localize';
import { direction, line } from './explanation';

test.each([
  ['payer', { payer: 'payer', payee: 'payee' }, 'DEC'],
  ['payee', { payer: 'payer', payee: 'payee' }, 'INC'],
  ['stranger', { payer: 'payer', payee: 'payee' }, undefined],
  // Open to any buyer, and to any seller.
  ['payee', { payee: 'payee' }, 'INC'],
  ['stranger', { payee: 'payee' }, 'DEC'],
  ['payer', { payer: 'payer' }, 'DEC'],
  ['stranger', { payer: 'payer' }, 'INC'],
])('the %s of %j sees %s', (viewer, sides, action) => expect(direction(viewer, sides)).toBe(action));

test('leaves out a sentence if one of its values is missing', () => {
  expect(line('events.theTransactionHasADestinationTag', { tag: 0 })).toBe('The transaction destination tag is: 0');
  expect(line('events.theTransactionHasADestinationTag', { tag: undefined })).toBeUndefined();
});

test('writes amounts in sentences with the usual separators', () => {
  Localize.setSettings({ separator: ',', delimiter: '.', languageCode: 'de', locale: 'de-DE' });
  onTestFinished(() => Localize.setSettings());
  const told = (amount: string) => line('events.itWasInstructedToDeliver', { amount, currency: 'A.B' });
  expect(told('12.525')).toBe('It was instructed to deliver 12,525 A.B');
  expect(told(`1205${'0'.repeat(42)}`)).toBe('It was instructed to deliver 1,205 × 10^45 A.B');
});

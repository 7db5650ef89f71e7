/*
 * Checks how single values become sentences: which direction an amount has for a viewer, when a
 * sentence is dropped, which texts get quotation marks, and how numbers are written. The last test
 * explains the examples of both lists and checks all their sentences together. `Localize` keeps
 * its settings between tests, so each test that changes them resets them when it finishes, even
 * after a failure.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { Localize } from '#/base/localize';
import { direction, line, phrase, quantity } from './explanation';
import { readExamples, tell } from './testing';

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

// A blank or a letter of another script brings the quotation marks. `phrase` avoids them, and a
// text that can't be quoted leaves only the ellipsis.
test.each([
  ['A and B', '“A and B”'],
  ['您的钱包已被锁定', '“您的钱包已被锁定”'],
  [phrase('A and B'), 'A and B'],
  ['$A.B€', '$A.B€'],
  // It looks like a quotation mark, but is a letter.
  ['\u02ba', '…'],
])('quotes what could be words of a stranger in a sentence: %j', (uri, shown) =>
  expect(line('events.theURIForThisTokenIs', { uri })).toBe(`The URI for this token is ${shown}`),
);

test('writes amounts in sentences with the usual separators', () => {
  Localize.setSettings({ separator: ',', delimiter: '.', languageCode: 'de', locale: 'de-DE' });
  onTestFinished(() => Localize.setSettings());
  const told = (amount: string) =>
    line('events.itWasInstructedToDeliver', { amount: quantity(amount), currency: 'A.B' });
  expect(told('1012.5250000001')).toBe('It was instructed to deliver 1.012,5250000001 A.B');
  // 1205 and 42 zeros make 46 digits, hence the power of 45. The comma is the decimal separator
  // here, not a group.
  expect(told(`1205${'0'.repeat(42)}`)).toBe('It was instructed to deliver 1,205 × 10^45 A.B');
});

test("gives every sentence all of its values, and amounts the user's separator", () => {
  Localize.setSettings({ separator: ',', delimiter: '.', languageCode: 'de', locale: 'de-DE' });
  const warn = vi.spyOn(console, 'warn');
  onTestFinished(() => {
    Localize.setSettings();
    warn.mockRestore();
  });
  const sentences = ['classic-types', 'extended-types']
    .flatMap((name) => readExamples(new URL(`./${name}.jsonl`, import.meta.url)))
    .flatMap((example) => tell(example).sentences);
  // Three digits after a point are a group.
  expect(sentences.filter((text) => /\d\.(?!\d{3}\b)\d/.test(text))).toEqual([]);
  expect(warn.mock.calls).toEqual([]);
});

/*
 * Checks that a text in the amount field either means exactly the amount that people see, or is
 * refused. The tests feed texts to `afterTyping` in two ways: at once, without a previous draft,
 * as after a paste, or key by key, where each draft is the input for the next call. The separators
 * come from the global `Localize` settings, so a test that depends on them sets them before it
 * reads or formats anything. Most cases are tables, and an empty value in them stands for a
 * refusal.
 */
import { afterEach, expect, test } from 'vitest';
import { Localize } from '#/base/localize';
import { caretIn } from '#/platform/toolkit/caret';
import { type AmountDraft, AmountValueType, afterTyping, format, isGiven } from './amount-format';

const { IOU, Native } = AmountValueType;

/** One thousand and a half, as phones write it in these languages. */
const formats = { en: '1,000.5', 'de-CH': '1’000.5', 'en-IN': '1,000.5', de: '1.000,5', fr: '1\u202f000,5' };

/**
 * Takes the separators from fixed places of the sample: in `1,000.5`, index 1 is the group
 * separator and index 5 the decimal one. A new sample needs the same layout.
 */
const useFormat = (language: string, written: string): void =>
  Localize.setSettings({
    delimiter: written.charAt(1),
    separator: written.charAt(5),
    languageCode: language,
    locale: language,
  });

const useSeparator = (separator: string) => useFormat('en', `1 000${separator}5`);

// The settings outlive a test. Without this, the next one could read its texts with the separator
// of the last.
afterEach(() => Localize.setSettings(undefined));

/** Types a text key by key. */
const type = (text: string, ...asset: [AmountValueType, boolean?]) =>
  [...text].reduce<AmountDraft | undefined>(
    (draft, key) => afterTyping(`${draft?.shown ?? ''}${key}`, draft, ...asset),
    undefined,
  );

/**
 * The amount that each text means where people write a decimal point, and where they write a comma. An empty text means
 * that the field refuses it. Without the last entry, both are the same.
 */
const spellings: [text: string, withPoint: string, withComma?: string][] = [
  ['1000', '1000'],
  ['1.5', '1.5'],
  ['1,5', '1.5'],
  ['.5', '0.5'],
  ['1,000', '', '1.000'],
  ['1.000', '1.000', ''],
  ['1,0005', '1.0005'],
  ['0,125', '0.125'],
  ['1000,125', '1000.125'],
  ['1,000.50', '1000.50'],
  ['1.000,50', '1000.50'],
  ['1,000,000', '1000000'],
  ['1.000.000', '1000000'],
  ['12,34,567.8', '1234567.8'],
  ['1 000', '1000'],
  ['1\u202f000,5', '1000.5'],
  ['1’000.5', '1000.5'],
  ['1。5', '1.5'],
  ['1，5', '1.5'],
  ['１．５', '1.5'],
  ['١٬٠٠٠٫٥', '1000.5'],
  ['१२.५', '12.5'],
  ['\u200e1.5\u200f', '1.5'],
  ['-1.5', ''],
  ['1 5', ''],
  ['1,5,5', ''],
  ['1.5 XRP', ''],
  ['1O0', ''],
  ['5²', ''],
  ['1e5', ''],
  ['1500.501,000.50', ''],
];

test.each(Object.entries(formats))(
  'in the format of %s, every text means the amount that it shows, or is refused',
  (name, written) => {
    useFormat(name, written);
    const separator = written.charAt(5);
    const hasPoint = separator === '.';
    // People who type only use their own decimal separator, so it can't turn out to have separated groups.
    const hasSecond = new RegExp(`[${separator}].*[.,]`);
    // The default only replaces `undefined`. An empty third entry, as for `1.000`, stays empty and
    // means a refusal where people write a comma.
    for (const [text, withPoint, withComma = withPoint] of spellings) {
      const expected = hasPoint ? withPoint : withComma;
      const pasted = afterTyping(text, undefined, Native);
      // The text is part of both objects, so a failure names the spelling that caused it.
      expect({ text, ...pasted }).toMatchObject({ text, value: expected });
      expect(Boolean(pasted.refusal)).toBe(expected === '');
      // With a decimal point, `1.000,50` is 1000.50 if pasted, but refused if typed, because the
      // typed point already counts as decimal. `1,000.50` has nothing behind its point and means
      // the same both ways.
      const typed = hasSecond.test(text) ? '' : expected;
      expect({ text, ...type(text, Native) }).toMatchObject({ text, value: typed });
      // If the field reads the shown text again, it gets the same amount.
      expect(afterTyping(pasted.shown, undefined, Native).value).toBe(expected);
      if (expected) expect(afterTyping(format(expected), undefined, Native).value).toBe(expected);
    }
  },
);

// Surplus decimals vanish like keys that do nothing: `Native` keeps 6 and `IOU` 8. A token also
// has a limit for all its digits, so `1234567890123456.7` loses its 7 but keeps the separator.
// Zeros at the end don't count towards that limit.
test.each([
  ['.', Native, '05', '5'],
  ['.', Native, '.', '0.'],
  ['.', Native, '1,5', '1.5'],
  ['.', Native, '12.', '12.'],
  ['.', Native, '12.1234567', '12.123456'],
  ['.', Native, '100000000000.123456', '100000000000.123456'],
  ['.', IOU, '12.123456789', '12.12345678'],
  ['.', IOU, '9999999999999999', '9999999999999999'],
  ['.', IOU, '12345678901234560', '12345678901234560'],
  ['.', IOU, '1234567890123456.7', '1234567890123456.'],
  [',', Native, '1.5', '1,5'],
  [',', Native, '12345.678', '12345,678'],
])('with %j as separator, a field of type %s shows %s as %s', (separator, asset, text, shown) => {
  useSeparator(separator);
  expect(type(text, asset)?.shown).toBe(shown);
});

test.each([
  ['more digits than a token can have', '12345678901234567', IOU, true],
  ['a fraction of a token that has none', '1.5', IOU, false],
  ['more units than the ledger has', '100000000001', Native, true],
  ['more than the ledger can store of such a token', '9223372036854775808', IOU, false],
])('refuses %s, and cuts nothing off', (_, text, asset, fractional) => {
  expect(type(text, asset, fractional)).toMatchObject({ shown: text, value: '', refusal: expect.any(String) });
});

// `format` only writes a comma if the separator is exactly that, and a point in all other cases,
// as for `٫`. It writes out exponents and cuts no decimals, even where typing would.
test.each([
  ['.', '0.25', '0.25'],
  [',', '0.25', '0,25'],
  ['٫', '0.25', '0.25'],
  ['.', '2e-10', '0.0000000002'],
  ['.', '0.123456789012', '0.123456789012'],
  ['.', undefined, ''],
])('with %j as separator, the field shows the amount %s as %s', (separator, value, shown) => {
  useSeparator(separator);
  expect(format(value)).toBe(shown);
});

test('shows only the first words of a long pasted text, and refuses it', () => {
  // The sentence has 31 characters with its last space, so the cut after 30 falls directly behind
  // the point.
  const { shown, value, refusal } = afterTyping('Dear friend, please pay 5 XRP. '.repeat(30_000), undefined, Native);
  expect([shown, value]).toEqual(['Dear friend, please pay 5 XRP.…', '']);
  expect(refusal).toContain(shown);
});

/** One key in a field that shows an amount, and the amount after it. An empty text means that the key is refused. */
const keystrokes: [format: keyof typeof formats, text: string, caret: number, key: string, value: string][] = [
  ['en', '1.234567', 5, '.', ''],
  ['en', '1.234567', 5, ',', ''],
  ['en', '1234.567', 1, '.', ''],
  ['en', '1234.567', 1, ',', '1234.567'],
  ['en', '580.684', 1, '.', ''],
  ['en', '1.234', 5, ',', ''],
  ['en', '1.234', 5, '.', ''],
  ['en', '1234567', 4, '.', '1234.567'],
  ['en', '2520.123456', 5, '2', '2520.212345'],
  ['de', '1,234567', 5, ',', ''],
  ['de', '1,234567', 5, '.', ''],
  ['de', '1234,567', 1, ',', ''],
  ['de', '1234,567', 1, '.', '1234.567'],
  ['de', '580,684', 1, ',', ''],
  ['de', '1,234', 5, '.', ''],
  ['de', '1234567', 4, ',', '1234.567'],
  ['fr', '1,234567', 5, ',', ''],
  ['fr', '1234,567', 1, ',', ''],
  ['fr', '1234,567', 1, ' ', '1234.567'],
  ['fr', '1234,567', 6, ' ', ''],
];

test.each(keystrokes)(
  'in the format of %s, the field with %s and a key at %i, %j, means %j',
  (language, text, caret, key, value) => {
    useFormat(language, formats[language]);
    const changed = `${text.slice(0, caret)}${key}${text.slice(caret)}`;
    // The samples have at most one separator, and it is the decimal one, so replacing it gives the
    // owner's value.
    const pressed = afterTyping(changed, { shown: text, typed: text, value: text.replace(',', '.') }, Native);
    expect(pressed.value).toBe(value);
    // The next key must not turn a refused text into a number either.
    const next = afterTyping(`${pressed.shown}0`, pressed, Native);
    // This is the refused text again, after a 0 was typed behind it and deleted.
    if (!value) expect(afterTyping(pressed.shown, next, Native).value).toBe('');
  },
);

// `1000,000` has no separator that `1,000,000` lacked, so all of them are dropped and the digits
// alone count. The new point in `1,000,000.` is a decimal one, so the value ends with it.
test.each<[keyof typeof formats, text: string, changed: string, value: string]>([
  ['en', '1,000,000', '1000,000', '1000000'],
  ['en', '1,000,000', '1,000,00', '100000'],
  ['en', '1,000,000', '1,000,0005', '10000005'],
  ['en', '1,000,000', '1,000,000.', '1000000.'],
  ['de', '1.000.000', '1.000000', '1000000'],
  ['de', '1.000.000', '1.000.000,', '1000000.'],
])('in the format of %s, %s changed to %s is still a whole number: %s', (language, text, changed, value) => {
  useFormat(language, formats[language]);
  expect(afterTyping(changed, afterTyping(text, undefined, Native), Native).value).toBe(value);
});

// With details, the added text is compared with the whole one. Composed characters are an
// exception, because their `data` repeats everything so far. Then, as without details, only the
// lengths and the old text decide: from `5` to `1.000.000`, 8 characters are new and the 5 is
// gone, so the text was given.
test.each([
  ['a key', { text: '1.234.567', inputType: 'insertText', data: '.' }, '1.234567', false],
  ['a key that replaces the whole text', { text: '.', inputType: 'insertText', data: '.' }, '1.5', true],
  ['a word that the keyboard suggests', { text: '1.000.000', inputType: 'insertText', data: '1.000.000' }, '', true],
  ['a paste', { text: '1.000.000', inputType: 'insertFromPaste', data: '1.000.000\n' }, '1.000000', true],
  ['a paste into another text', { text: '1.234.567', inputType: 'insertFromPaste', data: '.567' }, '1.234', false],
  [
    'a character that is put together',
    { text: '1.234.567', inputType: 'insertCompositionText', data: '1.234.567' },
    '1.234567',
    false,
  ],
  ['a deleted character', { text: '1.234.567', inputType: 'deleteContentBackward', data: null }, '1.234.5678', false],
  ['a key without details', { text: '1.234.567' }, '1.234567', false],
  ['a paste without details', { text: '1.000.000' }, '5', true],
  ['a paste without details into an empty field', { text: '1.000.000' }, '', true],
  ['a paste without details behind another text', { text: '1.234.567' }, '1.234', false],
  ['a paste without details in front of another text', { text: '1.234.567' }, '4.567', false],
])('finds out whether the whole text came in at once: %s', (_, change, before, expected) =>
  expect(isGiven(change, before)).toBe(expected),
);

/** Types the keys at a place in a field that shows an amount. The caret moves behind each key. */
function write(start: string, caretAt: number, keys: string[]): AmountDraft {
  let [draft, caret] = [afterTyping(start, undefined, Native), caretAt];
  for (const key of keys) {
    // Backspace takes the character before the caret and Delete the one behind it. Their names are
    // longer than one character, so they add nothing.
    const from = key === 'Backspace' ? caret - 1 : caret;
    const to = key === 'Delete' ? caret + 1 : caret;
    const added = key.length === 1 ? key : '';
    const changed = `${draft.shown.slice(0, from)}${added}${draft.shown.slice(to)}`;
    draft = afterTyping(changed, draft, Native);
    caret = from + added.length;
    // The field has rewritten the text, so the caret must be placed anew before the next key.
    if (draft.shown !== changed) caret = caretIn(draft.shown, changed, caret);
  }
  return draft;
}

test.each<[keyof typeof formats, text: string, value?: string]>([
  ['en', '1.5'],
  ['en', '9.99'],
  ['en', '1000'],
  ['en', '105'],
  ['en', '100.05'],
  ['en', '12.123456'],
  ['en', '1,234,567', '1234567'],
  ['en', '12,34,567', '1234567'],
  ['de', '3,25', '3.25'],
  ['de', '1.004.567', '1004567'],
])('in the format of %s, replacing one digit of %s changes no other digit', (language, text, value = text) => {
  useFormat(language, formats[language]);
  // The digits have different indexes in `text` and `value`, but the same order. The 4 of
  // `1,234,567` is at 4, and at 3 in `1234567`.
  const places = (written: string) => [...written.matchAll(/\d/g)].map(({ index }) => index);
  for (const [digit, at] of places(text).entries()) {
    for (const key of ['0', '2']) {
      const place = places(value)[digit] ?? 0;
      // Compared as numbers, because a 0 in the first place may leave zeros in front, as in `005`.
      const expected = Number(`${value.slice(0, place)}${key}${value.slice(place + 1)}`);
      const paid = [write(text, at + 1, ['Backspace', key]), write(text, at, ['Delete', key])];
      expect([at, key, ...paid.map((draft) => Number(draft.value))]).toEqual([at, key, expected, expected]);
    }
  }
});

test('a text that can be read in two ways is still refused with another first digit', () => {
  useSeparator('.');
  // Between the two keys the field holds `,500`. That must not settle the comma as a decimal one.
  expect(write('1,500', 1, ['Backspace', '2'])).toMatchObject({ shown: '2,500', value: '' });
});

test('reads a pasted text without regard to the text before it', () => {
  useSeparator(',');
  // The draft shows `1,5` but remembers the typed point. The pasted text is two characters longer,
  // so it counts as new and keeps its own comma. With the remembered point, `1.500` could be read
  // in two ways.
  expect(afterTyping('1,500', type('1.5', Native), Native).value).toBe('1.500');
});

test('tells how to write a text that can be read in two ways', () => {
  useSeparator(',');
  expect(type('1.234', Native)?.refusal).toBe('1.234 can be read in two ways. Please write 1234 or 1,234.');
});

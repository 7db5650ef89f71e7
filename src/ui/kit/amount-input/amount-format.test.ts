import { afterEach, expect, test } from 'vitest';
import { Localize } from '#/base/localize';
import { AmountValueType, afterTyping, format, normalize } from './amount-format';

const { IOU, Native } = AmountValueType;

const useSeparator = (separator: string): void =>
  Localize.setSettings({ separator, delimiter: separator === ',' ? '.' : ',', languageCode: 'en', locale: 'en_US' });

afterEach(() => Localize.setSettings(undefined));

test.each([
  ['.', Native, '05', '5'],
  ['.', Native, '.', '0.'],
  ['.', Native, '.5', '0.5'],
  ['.', Native, '1,5', '1.5'],
  ['.', Native, '12.', '12.'],
  ['.', Native, '1.2.', '1.2'],
  ['.', Native, '12.1234567', '12.123456'],
  ['.', Native, '100000000000.123456', '100000000000.123456'],
  ['.', Native, '-1.5', '1.5'],
  ['.', Native, '1a2b.3c', '12.3'],
  ['.', Native, '1,234.56', '1234.56'],
  ['.', Native, '1.234,56', '1234.56'],
  ['.', Native, '1,234,567', '1234567'],
  ['.', Native, '2e-6', '0.000002'],
  ['.', IOU, '12.123456789', '12.12345678'],
  ['.', IOU, '12.1234567', '12.1234567'],
  ['.', IOU, '9999999999999999', '9999999999999999'],
  ['.', IOU, '12345678901234567', '1234567890123456'],
  ['.', IOU, '12345678901234567891', '1234567890123456'],
  ['.', IOU, '12345678901234560', '12345678901234560'],
  ['.', IOU, '1234567890123456.7', '1234567890123456.'],
  ['.', IOU, '1e20', '100000000000000000000'],
  [',', Native, '1.5', '1,5'],
  [',', Native, '0.25', '0,25'],
  ['٫', Native, '0.25', '0.25'],
])(
  'with %j as separator, a field of type %s shows %s as %s, and its owner gets the same',
  (separator, type, text, shown) => {
    useSeparator(separator);
    expect(format(text, type)).toBe(shown);
    expect(format(normalize(shown), type)).toBe(shown);
  },
);

test('whole numbers only', () => expect(format('1.5', IOU, false)).toBe('15'));

test('a second separator is refused as a key and read as grouping in a pasted text', () => {
  expect(afterTyping('1.2.3', '12.3', Native)).toBe('12.3');
  expect(afterTyping('12.3.', '12.3', Native)).toBe('12.3');
  expect(afterTyping('1,234.56', '12.3', Native)).toBe('1234.56');
});

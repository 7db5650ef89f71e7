/*
 * Checks how amounts are shortened and rounded, and how currency codes become names that can't be
 * mistaken for the native asset or for a part of the amount before them. The code of the native
 * asset comes from a function that the tested module keeps, so tests share that state and it has
 * to be reset.
 */
import { afterEach, expect, test } from 'vitest';
import { NormalizeAmount, NormalizeCurrencyCode, readNativeAssetFrom, ValueToIOU } from './monetary';

// Without this, the last row's network would still apply to the tests that follow.
afterEach(() => readNativeAssetFrom(() => 'XRP'));

/**
 * Writes the UTF-8 bytes as upper-case digits and fills them up to 20 bytes. Longer texts aren't
 * cut, so they wouldn't be read as a code.
 */
const code = (text: string): string => Buffer.from(text).toString('hex').toUpperCase().padEnd(40, '0');

// The zero before the point uses up one of the 16 digits, so 15 decimals remain. Zeros at the end
// don't count, which is why the fourth value stays as it is.
test.each([
  ['123.45', '123.45'],
  ['0.12345678901234567890', '0.123456789012345'],
  ['1234567890.1234567', '1234567890.123456'],
  ['1234567890.1234500000', '1234567890.1234500000'],
  ['1.2345678901234567e-7', '0.000000123456789'],
])('shortens %s to %s for a token', (value, expected) => expect(ValueToIOU(value)).toBe(expected));

test('refuses amounts that need more than 16 digits', () => {
  // 17 digits before the point can't be cut without changing the size of the amount.
  expect(() => ValueToIOU('12345678901234567')).toThrow('Amount too high to reliably slice!');
  expect(() => ValueToIOU('')).toThrow('Value is not valid string!');
});

// Halves are rounded away from zero, for negative numbers too.
test.each([
  ['1.000000005', 1.00000001],
  ['1.000000004', 1],
  [-0.000000005, -0.00000001],
])('rounds %s to %s', (value, expected) => expect(NormalizeAmount(value)).toBe(expected));

// Lower-case digits aren't decoded. If no readable text is left, the shortened code serves as the
// name, with quotation marks if it begins with a digit.
test.each([
  ['XRP', 'XRP', 'XRP'],
  ['XAH', 'XRP', 'XRP'],
  ['XRP', 'xrp', 'FakeXRP'],
  ['XRP', code('xRp'), 'FakeXRP'],
  ['XRP', code(' XRP\n'), 'FakeXRP'],
  ['XRP', code('X\u200bRP'), 'FakeXRP'],
  ['XRP', code('X\u034fRP'), 'FakeXRP'],
  ['XRP', code('ХRР'), 'FakeXRP'],
  ['XRP', code('ΧRΡ'), 'FakeXRP'],
  ['XRP', code('ＸＲＰ'), 'FakeXRP'],
  ['XRP', code('X\u0301RP'), 'FakeXRP'],
  ['XRP', code('X R.P'), 'FakeXRP'],
  ['XRP', code('XRPL'), 'XRPL'],
  ['XRP', code('XAH'), 'XAH'],
  ['XRP', code('🅧🅡🅟'), 'FakeXRP'],
  ['XRP', code('🇽🇷🇵'), 'FakeXRP'],
  ['XRP', code('᙭ᖇᑭ'), 'FakeXRP'],
  ['XRP', code('000 XRP'), '“000 XRP”'],
  ['XRP', '“000 XRP”', '“000 XRP”'],
  ['XRP', '1ST', '1ST'],
  ['XRP', code('0XRP'), '“0XRP”'],
  ['XRP', code('000USD'), '“000USD”'],
  ['XRP', code('•000 XRP'), '“•000 XRP”'],
  ['XRP', code('K\u2800+9\u2800XRP'), '“K +9 XRP”'],
  ['XRP', code('OOO XRP'), '“OOO XRP”'],
  ['XRP', code('\u05be000'), '“\u05be000”'],
  ['XRP', code('א000'), '“א000”'],
  ['XRP', code('$USD2'), '$USD2'],
  ['XRP', code('\u202ePRX'), 'PRX'],
  ['XAH', code('XAH'), 'FakeXAH'],
  ['XRP', 'USD', 'USD'],
  ['XRP', code('SOLO'), 'SOLO'],
  ['XRP', code('SOLO').toLowerCase(), code('SOLO').toLowerCase()],
  ['XRP', code('Two\r\nlines'), 'Two lines'],
  ['XRP', `02${'F'.repeat(14)}${code('Hello').slice(0, 24)}`, 'Hello'],
  ['XRP', '03930D02208264E2E40EC1B0C09E4DB96EE197B1', 'LP 930D...7B1'],
  ['XRP', 'A'.repeat(4_000_000), `${'A'.repeat(100)}…`],
  ['XRP', '015841551A748AD2C1F76FF6ECB0CCCD00000000', 'XAUto'],
  ['XRP', '0'.repeat(40), '“0000...000”'],
  ['XRP', code('\u200b'), 'E280...000'],
  ['XRP', code('\u200d\u200c\ufe0f'), 'E280...000'],
  ['XRP', code('می\u200cخواهم'), 'می\u200cخواهم'],
  ['XRP', '00AF2C0FA407AF5856CCF3C42619DAA925813FC955C72983', '“00AF...983”'],
  ['XRP', undefined, ''],
])('on a network of %s, shows %j as %j', (native, given, shown) => {
  readNativeAssetFrom(() => native);
  expect(NormalizeCurrencyCode(given)).toBe(shown);
});

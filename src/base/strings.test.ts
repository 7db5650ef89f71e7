/*
 * Pins down conversions and checks with awkward inputs beside ordinary ones, such as broken
 * hexadecimal or a limit shorter than the dots. The pattern checks share one table, in which a row
 * names a member of `StringTypeCheck` and lists what it takes and refuses.
 */
import { describe, expect, test } from 'vitest';
import { Capitalize, HexEncoding, StringIdentifier, StringTypeCheck, Truncate, UUIDEncoding } from './strings';

const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

// A text is shown only if encoding it again gives the same digits. Of "414", just the pair 41 is
// read, which gives "A" and then "41", so the input comes back.
test.each([
  ['48656c6c6f', 'Hello'],
  ['E282AC', '€'],
  ['efbbbf41', '\uFEFFA'],
  ['ff', 'ff'],
  ['FF41', 'FF41'],
  ['414', '414'],
  ['not hex', 'not hex'],
  ['', ''],
])('shows the memo %j as %j', (hex, text) => expect(HexEncoding.toUTF8(hex)).toBe(text));

test('converts text and bytes to hexadecimal and back', () => {
  expect(HexEncoding.toHex('Hello €')).toBe('48656c6c6f20e282ac');
  expect(HexEncoding.toHex(Uint8Array.of(0, 255))).toBe('00ff');
  expect(HexEncoding.toBinary('00ff')).toEqual(Uint8Array.of(0, 255));
  expect(HexEncoding.toString('41ff')).toBe('A\uFFFD');
});

// "-a" is read as -10, and the byte array keeps 256 - 10 = 246, which is f6. In "a-", parsing
// stops at the dash and leaves 0a.
test.each([
  ['-a', 'f6'],
  ['a-', '0a'],
  ['ab', 'ab'],
  ['-0', '00'],
  ['zz', '00'],
  ['6FA459EA-EE8A-4CA4-894E-DB77E160355E', '6fa459eaf2e80a4ca4f8940edb77e160355e'],
])('converts the UUID digits %s to %s', (text, hex) => expect(UUIDEncoding.toHex(text)).toBe(hex));

test('converts the digits of a UUID in pairs', () => expect(() => UUIDEncoding.toHex('abc')).toThrow('even number'));

// With 16, 13 letters stay beside the dots: 7 in front and 6 at the end. Below 3 the dots remain,
// so the result is longer than the limit.
test.each([
  [address, 16, 'rHb9CJA...wdtyTh'],
  [address, 34, address],
  [address, 3, '...'],
  [address, 0, '...'],
  ['For the house🏡 in the mountains', 30, 'For the house🏡...the mountains'],
])('truncates %s to %i', (text, max, expected) => expect(Truncate(text, max)).toBe(expected));

test.each([
  ['größe', 'Größe'],
  ['', ''],
  [undefined, ''],
])('capitalizes %j', (text, expected) => expect(Capitalize(text)).toBe(expected));

// "1e-1" and "1e99999" fit the pattern of a tag, but their values, 0.1 and infinity, aren't
// integers in its range.
describe.each<[keyof typeof StringTypeCheck, unknown[], unknown[]]>([
  [
    'isValidUUID',
    ['6fa459ea-ee8a-4ca4-894e-db77e160355e'],
    ['6fa459ea-ee8a-3ca4-894e-db77e160355e', ' 6fa459ea-ee8a-4ca4-894e-db77e160355e'],
  ],
  ['isValidURL', ['https://kelvo.example/a?b=1'], ['http://kelvo.example/a', 'javascript:alert(1)', 'https://']],
  [
    'isValidAmount',
    ['1', '0.5', '10.123456789012345'],
    ['0', '0.000', '.5', '1.', '1.1234567890123456', '-1', '1e3', '1\n2'],
  ],
  ['isValidHash', ['aB'.repeat(32)], ['a'.repeat(63), 'a'.repeat(65), 'g'.repeat(64)]],
  ['isValidKipletIdentifier', ['kelvo.swap', 'A-b_1'], ['a/b', 'a b']],
  ['isValidDestinationTag', ['0', '4294967295', '+7', '1e3'], ['4294967296', '-1', '12.0', '1e-1', '1e99999', 12]],
])('%s', (name, valid, invalid) => {
  test.each(valid)('takes %j', (value) => expect(StringTypeCheck[name](value)).toBe(true));
  test.each([...invalid, '', undefined, null, {}])('refuses %j', (value) =>
    expect(StringTypeCheck[name](value)).toBe(false),
  );
});

test.each([
  ['abc', 891568578],
  ['', 0],
])('gives %j the number %i', (text, mark) => expect(StringIdentifier(text)).toBe(mark));

/*
 * Fixes the binary form of the data types with known pairs of JSON and hexadecimal text. The first
 * table goes both ways, from JSON to bytes and back to equal JSON. The second holds spellings that
 * are accepted but not given back in the same form, so only their bytes are compared, and the
 * third holds values that must be refused. Single tests follow for what doesn't fit a table, such
 * as the name of the native asset, which is a setting shared by all tests here.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { bytesToHex } from '#/ledger/codec/bytes';
import { nativeAsset } from '#/ledger/codec/native-asset';
import { AccountID, Currency, coreTypes, Hash256, UInt64 } from './index';

const genesis = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
/**
 * The 20 bytes that the address above encodes, as a row of the first table checks.
 */
const genesisId = 'B5F762798A53D543A014CAF8B297CFF8F2F937E8';
const zeros = (bytes: number) => '00'.repeat(bytes);
/**
 * 12 zero bytes, the character codes 55 53 44 of "USD", and 5 zero bytes: 20 in all.
 */
const usd = `${zeros(12)}555344${zeros(5)}`;
const token = (value: string) => ({ value, currency: 'USD', issuer: genesis });

// One test changes the setting. Without this, "XRP" would be written as an ordinary token in the
// tests that run after it.
afterEach(() => nativeAsset.set('XRP'));

// Some rows show how the bytes are put together. The amount "1000000" is 0xF4240 below a leading
// 4. The tokens 1 and -1 differ in a single bit, D4 against 94. In the row with two paths, 01
// announces an account, FF another path, 30 a currency with issuer, and 00 the end. In
// EA7D01ABE1F1, the byte AB has its field header 7D and its length 01 before it, E1 ends the
// object and F1 the list.
test.each<[keyof typeof coreTypes, unknown, string]>([
  ['UInt8', 255, 'FF'],
  ['UInt16', 65535, 'FFFF'],
  ['UInt32', 4294967295, 'FFFFFFFF'],
  ['UInt64', '000000000000001F', '000000000000001F'],
  ['Hash128', '', zeros(16)],
  ['Hash128', `${'0'.repeat(31)}1`, `${'0'.repeat(31)}1`],
  ['Hash256', 'AB'.repeat(32), 'AB'.repeat(32)],
  ['AccountID', genesis, genesisId],
  ['AccountID', 'rrrrrrrrrrrrrrrrrrrrrhoLvTp', zeros(20)],
  ['Blob', '', ''],
  ['Blob', 'C0FFEE', 'C0FFEE'],
  ['Currency', 'XRP', zeros(20)],
  ['Currency', 'USD', usd],
  ['Currency', 'xrp', `${zeros(12)}787270${zeros(5)}`],
  ['Currency', `01${'23'.repeat(19)}`, `01${'23'.repeat(19)}`],
  ['Issue', { currency: 'XRP' }, zeros(20)],
  ['Issue', { currency: 'USD', issuer: genesis }, usd + genesisId],
  ['Amount', '0', '4000000000000000'],
  ['Amount', '1000000', '40000000000F4240'],
  ['Amount', '100000000000000000', '416345785D8A0000'],
  ['Amount', token('1'), `D4838D7EA4C68000${usd}${genesisId}`],
  ['Amount', token('-1'), `94838D7EA4C68000${usd}${genesisId}`],
  ['Amount', token('1.5'), `D485543DF729C000${usd}${genesisId}`],
  ['Amount', token('0'), `8000000000000000${usd}${genesisId}`],
  ['Amount', token(`0.${'0'.repeat(80)}1`), `C0438D7EA4C68000${usd}${genesisId}`],
  ['Amount', token(`9999999999999999${'0'.repeat(80)}`), `EC6386F26FC0FFFF${usd}${genesisId}`],
  [
    'Amount',
    { value: '9223372036854775807', mpt_issuance_id: 'CD'.repeat(24) },
    `607FFFFFFFFFFFFFFF${'CD'.repeat(24)}`,
  ],
  [
    'PathSet',
    [[{ account: genesis }], [{ issuer: genesis, currency: 'USD' }]],
    `01${genesisId}FF30${usd}${genesisId}00`,
  ],
  ['PathSet', [[{ currency: 'XRP' }]], `10${zeros(20)}00`],
  ['Vector256', [], ''],
  ['Vector256', ['AB'.repeat(32), 'CD'.repeat(32)], 'AB'.repeat(32) + 'CD'.repeat(32)],
  ['STArray', [], 'F1'],
  ['STArray', [{ Memo: { MemoData: 'AB' } }], 'EA7D01ABE1F1'],
  ['STObject', {}, ''],
  [
    'XChainBridge',
    {
      LockingChainDoor: genesis,
      LockingChainIssue: { currency: 'XRP' },
      IssuingChainDoor: genesis,
      IssuingChainIssue: { currency: 'XRP' },
    },
    `14${genesisId}${zeros(20)}`.repeat(2),
  ],
])('%s writes %j as %s, and reads it back', (name, json, hex) => {
  const value = coreTypes[name].from(json);
  // A `Hash128` of zeros is written as an empty text, so its bytes are compared instead.
  expect(value.toHex() || bytesToHex(value.bytes)).toBe(hex);
  // Holds only for values in the spelling that `toJSON` uses, so other spellings belong in the
  // next table.
  expect(value.toJSON()).toEqual(json);
  // `toBe` asks for the same object: a value that already has the right type is returned, not
  // copied.
  expect(coreTypes[name].from(value)).toBe(value);
});

// "12abc" counts up to the first letter, and 12 is 0C. "1.50" has the same bytes as "1.5" above,
// and "-0" the same as "0".
test.each<[keyof typeof coreTypes, unknown, string]>([
  ['UInt32', '12abc', '0000000C'],
  ['UInt32', '0x10', '00000010'],
  ['UInt64', 1000, '00000000000003E8'],
  ['AccountID', '', zeros(20)],
  ['AccountID', genesisId, genesisId],
  ['Hash160', '', zeros(20)],
  ['Amount', token('1.50'), `D485543DF729C000${usd}${genesisId}`],
  ['Amount', '-0', '4000000000000000'],
])('%s also accepts %j', (name, json, hex) => expect(bytesToHex(coreTypes[name].from(json).bytes)).toBe(hex));

// Where the message is `undefined`, any error will do. Several rows lie just past a limit: 65536
// needs a 17th bit, the long text for `UInt64` has 17 digits instead of 16, and
// 9223372036854775808 is one more than the largest value in the first table.
test.each<[keyof typeof coreTypes, unknown, string | undefined]>([
  ['UInt8', '1', 'Cannot construct UInt8 from given value'],
  ['UInt16', '12', 'Can not construct UInt16 with given value'],
  ['UInt16', 65536, undefined],
  ['UInt32', '-1', undefined],
  ['UInt32', {}, 'Cannot construct UInt32 from given value'],
  ['UInt64', -1, undefined],
  ['UInt64', '10000000000000000', undefined],
  ['Hash256', '', undefined],
  ['Hash256', 'zz'.repeat(32), undefined],
  ['AccountID', 1, 'Cannot construct AccountID from value given'],
  ['AccountID', genesisId.toLowerCase(), undefined],
  ['AccountID', `${genesis.slice(0, -1)}g`, undefined],
  ['Blob', 'ABC', 'Cannot construct Blob from a non-hex string'],
  ['Blob', null, 'Cannot construct Blob from value given'],
  ['Currency', 'USDT', 'Unsupported Currency representation: USDT'],
  ['Currency', 1, 'Cannot construct Currency from value given'],
  // Cut to one byte for each character, they would read "USD" and the native asset.
  ['Currency', '\u0155\u0153\u0144', 'Unsupported Currency representation: …'],
  ['Currency', '\0\0\0', 'Unsupported Currency representation: …'],
  ['Amount', '1.0', '1.0 is an illegal amount'],
  ['Amount', '-1', '-1 is an illegal amount'],
  ['Amount', '100000000000000001', '100000000000000001 is an illegal amount'],
  ['Amount', '1e3', undefined],
  ['Amount', token('1e-82'), 'Decimal precision out of range'],
  ['Amount', token('1e96'), 'Decimal precision out of range'],
  ['Amount', token('1.2345678901234567'), 'Decimal precision out of range'],
  ['Amount', token('0x10'), undefined],
  ['Amount', { ...token('1'), extra: 1 }, 'Invalid type to construct an Amount'],
  [
    'Amount',
    { value: '9223372036854775808', mpt_issuance_id: 'CD'.repeat(24) },
    '9223372036854775808 is an illegal amount',
  ],
  ['PathSet', [[{ other: 1 }]], 'Cannot construct PathSet from given value'],
  ['STArray', [{ Memo: {}, Other: {} }], 'Cannot construct STArray from value given'],
  ['XChainBridge', {}, 'Invalid type to construct an XChainBridge'],
])('%s refuses %j', (name, json, message) => {
  const make = () => coreTypes[name].from(json);
  // With an error object the whole message has to be equal. A plain text would also match a part
  // of it.
  if (message === undefined) expect(make).toThrow(Error);
  else expect(make).toThrow(new Error(message));
});

// The order of the steps matters, because a currency takes the name of the native asset at the
// moment it is made.
describe('the native asset', () => {
  test('has the name in the setting, and a token with the same letters is another currency', () => {
    // 58 41 48 are the character codes of "XAH", in the place for a code of three characters.
    const letters = `${zeros(12)}584148${zeros(5)}`;
    expect(Currency.from('XAH').toHex()).toBe(letters);
    nativeAsset.set('XAH');
    expect(Currency.from('XAH').toHex()).toBe(zeros(20));
    expect(Currency.from(zeros(20)).toJSON()).toBe('XAH');
    // These bytes were written as "XAH" before the setting changed. Now that text would mean the
    // native asset, so they are given in hexadecimal.
    expect(Currency.from(letters).toJSON()).toBe(letters);
    // "XRP" is now an ordinary code with its letters in the middle, no longer 20 zero bytes.
    expect(Currency.from('XRP').toJSON()).toBe('XRP');
  });
});

test('writes some 64-bit fields in decimal and the others in hexadecimal', () => {
  // The name of the field selects decimal: 1000 is 3E8, whereas the same digits in hexadecimal
  // would be 4096. Both directions get the name, or the text wouldn't come back unchanged.
  const value = UInt64.from('1000', 'MaximumAmount');
  expect(value.toHex()).toBe('00000000000003E8');
  expect(value.toJSON(undefined, 'MaximumAmount')).toBe('1000');
});

test('compares values, and reads single hexadecimal digits', () => {
  const [small, large] = [Hash256.from('01'.repeat(32)), Hash256.from('AB'.repeat(32))];
  expect([small.lt(large), small.eq(small), large.gte(small), small.gt(large)]).toEqual([true, true, true, false]);
  // A text is first made into a hash of the same kind, so it must have the full 64 digits.
  expect(large.compareTo('FF'.repeat(32))).toBe(-1);
  // The first byte is AB: position 0 gives its upper digit A, which is 10, and position 1 gives B,
  // which is 11.
  expect([large.nibblet(0), large.nibblet(1)]).toEqual([10, 11]);
});

test('accepts an X-address as an account if it has no tag', () => {
  expect(AccountID.from(classicAddressToXAddress(genesis, false, false)).toHex()).toBe(genesisId);
  // The tag 0 is a tag like any other. Only `false` means that there is none, so a check for a
  // falsy tag would let this address pass.
  expect(() => AccountID.from(classicAddressToXAddress(genesis, 0, true))).toThrow(
    'Only allowed to have tag on Account or Destination',
  );
});

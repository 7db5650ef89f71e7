/*
 * Calls the `decode` and `encode` of each kind directly, looked up by name, without the getters
 * and setters of `withFields`. Tables of cases cover four directions: a round trip, reading alone,
 * writing alone, and values that must be refused. Flags, account settings and memos have their own
 * tests, because flags and settings take their names from the type in `owner`, and memos are first
 * encoded by `MemoParser`.
 */
import { expect, test } from 'vitest';
import { MemoParser } from '#/ledger/model/memo-parser';
import type { Field, Json } from '.';
import * as fields from '.';

const issuer = 'rhub8VRN55s94qWKDv6jmDy1pUykJzF3wq';
const usd = { currency: 'USD', value: '1.5', issuer };

/**
 * A name that `index.ts` doesn't export gives `undefined` instead of an error, so a row that
 * expects `undefined` proves something only if its kind is spelled correctly.
 */
function read(kind: string, stored: unknown, owner: Json = {}): unknown {
  return (fields as unknown as Record<string, Field<unknown>>)[kind]?.decode(stored, owner);
}

/**
 * The field is always called `Name`. That is why the expected messages say "field Name", and why a
 * previous value has to be passed as `owner.Name`.
 */
function write(kind: string, value: unknown, owner: Json = {}): unknown {
  return (fields as unknown as Record<string, Field<unknown>>)[kind]?.encode(value, 'Name', owner);
}

// Each row must survive reading, writing and reading again. For example, the rate 1002000000 is
// 2000000 above `WHOLE`, which divided by 10000000 gives 0.2 percent, and the way back gives the
// same integer.
test.each([
  ['Amount', '1000000', { currency: 'XRP', value: '1' }],
  ['Amount', '12', { currency: 'XRP', value: '0.000012' }],
  ['Amount', { ...usd, rate: 1 }, usd],
  ['Amount', { mpt_issuance_id: '00', value: '7' }, { currency: '', value: '7', mpt_issuance_id: '00' }],
  ['TransferFee', 50_000, 50],
  ['TradingFee', 500, 0.5],
  ['TransferRate', 1_002_000_000, 0.2],
  ['Hex', '6578616d706c652e636f6d', 'example.com'],
  ['RippleTime', 0, '2000-01-01T00:00:00.000Z'],
  ['SignerEntries', [{ SignerEntry: { Account: issuer, SignerWeight: 1 } }], [{ Account: issuer, SignerWeight: 1 }]],
  [
    'Amounts',
    [{ AmountEntry: { Amount: '1' } }, { AmountEntry: { Amount: usd } }],
    [{ currency: 'XRP', value: '0.000001' }, usd],
  ],
])('%s reads %j as %j, and writes it back', (kind, stored, shown) => {
  expect(read(kind, stored)).toEqual(shown);
  const written = write(kind, shown);
  expect(read(kind, written)).toEqual(shown);
  // Only plain values must come back exactly. Objects may lose members that the kind doesn't know,
  // such as `rate` in the third row, so for them the second reading is the check.
  if (typeof stored !== 'object') expect(written).toBe(stored);
});

// These forms can't be expected to come back as they were. `TransferRate` reads both 0 and
// 1000000000 as 0 percent, 1e300 fails the range check of `UInt32` before any date is made, and a
// list whose entries all lack their wrapper becomes `undefined` rather than empty. In `Remarks`,
// an entry without flags gets an empty object, while one with flags gets every name.
test.each([
  [
    'Amount',
    { currency: 'USD', issuer, value: '1058000000000000e-3' },
    { currency: 'USD', issuer, value: '1058000000000' },
  ],
  ['Amount', '', undefined],
  ['Amount', { currency: 'USD' }, undefined],
  ['UInt32', '7', 7],
  ['UInt32', 'nonsense', undefined],
  ['RippleTime', 1e300, undefined],
  ['TransferRate', 0, 0],
  ['TransferRate', 1_000_000_000, 0],
  ['Hex', 'FF', 'FF'],
  ['STArray', [], undefined],
  ['STObject', {}, undefined],
  ['Signers', [null, { Other: {} }], undefined],
  ['HookParameters', [{ HookParameter: { HookParameterName: '01', Other: 1 } }], [{ HookParameterName: '01' }]],
  [
    'Remarks',
    [
      { Remark: { RemarkName: '01', RemarkValue: '02', Flags: 1 } },
      { Remark: { RemarkName: '03', RemarkValue: '04' } },
    ],
    [
      { RemarkName: '01', RemarkValue: '02', Flags: { tfImmutable: true } },
      { RemarkName: '03', RemarkValue: '04', Flags: {} },
    ],
  ],
])('%s reads %j as %j', (kind, stored, shown) => expect(read(kind, stored)).toEqual(shown));

test.each([
  ['Amount', { currency: 'XRP', value: '1.0000005' }, '1000001'],
  // This is the native asset of another network. It must never be taken for the one of this network.
  ['Amount', { currency: 'XAH', value: '1' }, 'as before'],
  ['Amount', undefined, undefined],
  ['RippleTime', '2000-01-01T00:00:00.500Z', 1],
  ['RippleTime', '2000-01-01T00:00:00.499Z', 0],
  ['TransferRate', 0, 1_000_000_000],
  ['TransferRate', 100, 2_000_000_000],
])('%s writes %j as %j', (kind, value, stored) => expect(write(kind, value, { Name: 'as before' })).toBe(stored));

// Kinds made with `kept` refuse `undefined` as well. Percentages are checked for their range first
// and for fractions second: 50.001 becomes 50001, which is above 50000, while 0.0005 becomes 0.5,
// which is in range but not whole. `null` is reported as "object" because the message uses
// `typeof`.
test.each([
  ['UInt32', '5', 'field Name required type number, got string'],
  ['UInt32', undefined, 'field Name required type number, got undefined'],
  ['Hash256', undefined, 'field Name required type string, got undefined'],
  ['Blob', 5, 'field Name required type string, got number'],
  ['STArray', null, 'field Name required type array, got object'],
  ['AccountID', 'rNobody', 'provided value rNobody is not a valid accountID'],
  ['Amount', { currency: 'XRP', value: '1,5' }, "invalid value '1,5', should be a number"],
  ['TransferRate', 100.1, 'TransferRate value cannot be more than 2000000000 or less than 1000000000'],
  ['TransferFee', 50.001, 'TransferFee value cannot be more than 50% or less than 0%'],
  ['TransferFee', 0.0005, 'TransferFee value has too many decimal places'],
  ['TransferRate', 0.00000001, 'TransferRate value has too many decimal places'],
  ['TradingFee', -1, 'TradingFee value cannot be more than 1% or less than 0%'],
  ['Flags', { tfSell: true }, 'TransactionType or LedgerEntryType is required for parsing flag indices'],
])('%s refuses %j', (kind, value, message) => expect(() => write(kind, value)).toThrow(message));

const offer = { TransactionType: 'OfferCreate' };

test('reads flags as names', () => {
  // The sum of 0x20000 for `tfImmediateOrCancel` and 0x80000 for `tfSell`. A flag that is `false`
  // adds nothing.
  expect(write('Flags', { tfImmediateOrCancel: true, tfSell: true, tfPassive: false }, offer)).toBe(655360);
  expect(read('Flags', 655360, offer)).toEqual({
    tfPassive: false,
    tfImmediateOrCancel: true,
    tfFillOrKill: false,
    tfSell: true,
  });
  // The same bit, 131072, means `tfImmediateOrCancel` in the transaction but `lsfSell` in the
  // ledger object, so the owner's type has to choose the table.
  expect(read('Flags', 131072, { LedgerEntryType: 'Offer' })).toEqual({ lsfPassive: false, lsfSell: true });
  // With the highest bit, careless calculations give a negative number.
  expect(read('Flags', 0x80000000, { LedgerEntryType: 'AccountRoot' })).toMatchObject({
    lsfAllowTrustLineClawback: true,
    lsfRequireDestTag: false,
  });
  // Reading tolerates a type without a table, but writing looks up every name, even one that is
  // set to `false`.
  expect(read('Flags', 1, { TransactionType: 'FromTheFuture' })).toEqual({});
  expect(() => write('Flags', { tfNone: false }, offer)).toThrow('flag tfNone does not exist in flags list!');
});

// A setting is found by equality, not by bits. A number without a name, or a type without
// settings, is read as empty text.
test('reads account settings as names', () => {
  const settings = { TransactionType: 'AccountSet' };
  expect(read('FlagIndices', 4, settings)).toBe('asfDisableMaster');
  expect(read('FlagIndices', 99, settings)).toBe('');
  expect(read('FlagIndices', 1, offer)).toBe('');
  expect(write('FlagIndices', 'asfDisableMaster', settings)).toBe(4);
});

// Twenty hexadecimal digits count as binary data, and then the surrounding space and the `0x` are
// dropped while upper and lower case stay. Anything else is text and keeps its spaces.
test.each([
  ['Hello', { MemoData: 'Hello', MemoFormat: 'text/plain', MemoType: 'Description' }],
  [' Grüße ', { MemoData: ' Grüße ', MemoFormat: 'text/plain', MemoType: 'Description' }],
  [` 0x${'aB'.repeat(10)}`, { MemoData: 'aB'.repeat(10), MemoFormat: 'application/x-binary', MemoType: 'Reference' }],
  ['a'.repeat(19), { MemoData: 'a'.repeat(19), MemoFormat: 'text/plain', MemoType: 'Description' }],
  // This has an odd number of digits.
  ['a'.repeat(21), { MemoData: 'a'.repeat(21), MemoFormat: 'text/plain', MemoType: 'Description' }],
])('reads the memo %j as %j', (text, memo) => {
  const stored = write('Memos', [MemoParser.Encode(text)]);
  expect(read('Memos', stored)).toEqual([memo]);
});

// An empty memo stays in the list as an empty object, because only entries without a wrapper are
// skipped. Bytes that aren't UTF-8 stay hexadecimal.
test('accepts memos with missing members', () => {
  expect(read('Memos', [{ Memo: { MemoData: 'FF', MemoType: '' } }, { Memo: {} }])).toEqual([{ MemoData: 'FF' }, {}]);
});

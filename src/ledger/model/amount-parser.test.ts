/*
 * Checks the arithmetic of `AmountParser` and the input that its constructor refuses, comparing
 * results as text so that no digit is lost to floating point.
 */
import { expect, test } from 'vitest';
import { AmountParser } from './amount-parser';

// Halves go up: 1.0000005 units are 1000000.5 drops, which become 1000001. Without its fee of
// 0.2%, 100.2 is 100.2 / 1.002 = 100.
test.each([
  ['drops to units', new AmountParser('1').dropsToNative(), '0.000001'],
  ['units to drops, halves up', new AmountParser('1.0000005', false).nativeToDrops(), '1000001'],
  ['a transfer fee', new AmountParser('9999999999999999', false).withTransferRate(0.2), '10019999999999998.998'],
  ['what arrives after a transfer fee', new AmountParser('100.2', false).withoutTransferRate(0.2), '100'],
  ['an exponent', new AmountParser('1e3', false), '1000'],
])('calculates %s', (_, parser, expected) => expect(parser.toString()).toBe(expected));

test.each([
  ['1.5', true, "value '1.5' has too many decimal places."],
  ['.5', false, "invalid value '.5', should be a number"],
  ['1..5', false, "invalid value '1..5', should be a number"],
  ['', false, "invalid value '', should be a number"],
])('refuses %s', (value, isDrops, message) => expect(() => new AmountParser(value, isDrops)).toThrow(message));

/**
 * Unsigned integers.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToNumber, numberToBytes } from '#/ledger/codec/bytes';
import type { XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { ValueError } from '#/ledger/codec/value-error';
import { Comparable } from './serialized-type';

/**
 * The bytes are the value. `valueOf` works the number out from them whenever it is called, so
 * there is no second copy to keep in step. The exported classes replace the width of 0 with their
 * own number of bytes.
 */
export abstract class UInt extends Comparable {
  static readonly width: number = 0;

  /**
   * Both ends belong to the range. Because the whole condition is negated, NaN is refused too: its
   * comparisons are false, so `value < min || value > max` would let it through.
   */
  static checkUintRange(value: number | bigint, min: number | bigint, max: number | bigint): void {
    if (!(value >= min && value <= max)) throw new ValueError(`The number must lie from ${min} to ${max}.`);
  }

  abstract override valueOf(): number | bigint;

  /**
   * Compares values, not bytes, so the widths may differ: JavaScript can order a number against a
   * bigint, and a UInt8 of 5 against a UInt64 of 7 gives -1. `other` must be a UInt.
   */
  override compareTo(other: Comparable): number {
    const [a, b] = [this.valueOf(), (other as UInt).valueOf()];
    return a < b ? -1 : Number(a > b);
  }
}

/** Integers of up to four bytes. JSON has them as numbers. */
class SmallUInt extends UInt {
  override valueOf(): number {
    return bytesToNumber(this.bytes);
  }

  override toJSON(): number {
    return this.valueOf();
  }
}

/**
 * For a width of 1 the range is 0 to 255, so 256 is refused by the first check. 1.5 passes that
 * one and is stopped by the second.
 */
function bytesOf(value: number, width: number): Uint8Array {
  UInt.checkUintRange(value, 0, 256 ** width - 1);
  if (!Number.isInteger(value)) throw new ValueError('The number must be a whole one.');
  return numberToBytes(value, width);
}

export class UInt8 extends SmallUInt {
  static override readonly width = 1;
  /**
   * The bytes must be passed here: the constructor's default reads this very field, which has no
   * value until this call has returned.
   */
  static readonly defaultUInt8 = new UInt8(new Uint8Array(1));

  constructor(bytes: Uint8Array = UInt8.defaultUInt8.bytes) {
    super(bytes);
  }

  static override from(value: unknown): UInt8 {
    if (value instanceof UInt8) return value;
    if (typeof value !== 'number') throw new Error('Cannot construct UInt8 from given value');
    return new UInt8(bytesOf(value, UInt8.width));
  }

  static override fromParser(parser: BinaryParser): UInt8 {
    return new UInt8(parser.read(UInt8.width));
  }
}

export class UInt16 extends SmallUInt {
  static override readonly width = 2;
  static readonly defaultUInt16 = new UInt16(new Uint8Array(2));

  constructor(bytes: Uint8Array = UInt16.defaultUInt16.bytes) {
    super(bytes);
  }

  static override from(value: unknown): UInt16 {
    if (value instanceof UInt16) return value;
    if (typeof value !== 'number') throw new Error('Can not construct UInt16 with given value');
    return new UInt16(bytesOf(value, UInt16.width));
  }

  static override fromParser(parser: BinaryParser): UInt16 {
    return new UInt16(parser.read(UInt16.width));
  }
}

export class UInt32 extends SmallUInt {
  static override readonly width = 4;
  static readonly defaultUInt32 = new UInt32(new Uint8Array(4));

  constructor(bytes: Uint8Array = UInt32.defaultUInt32.bytes) {
    super(bytes);
  }

  static override from(value: unknown): UInt32 {
    if (value instanceof UInt32) return value;
    // `parseInt` reads up to the first character that can't be part of a number: "12abc" is 12, and "0x10" is 16.
    // biome-ignore lint/correctness/useParseIntRadix: the text itself says whether it is hexadecimal.
    const number = typeof value === 'string' ? Number.parseInt(value) || 0 : value;
    if (typeof number !== 'number') throw new Error('Cannot construct UInt32 from given value');
    // Parsed text goes through the same checks as a number: "-1" becomes -1 and is out of range.
    return new UInt32(bytesOf(number, UInt32.width));
  }

  static override fromParser(parser: BinaryParser): UInt32 {
    return new UInt32(parser.read(UInt32.width));
  }
}

/** 64-bit fields that are written in decimal. All others are in hexadecimal. */
const decimalFields = new Set<unknown>(['MaximumAmount', 'OutstandingAmount', 'MPTAmount']);

/**
 * A bigint, because a number can't hold 2 ** 64 - 1 exactly.
 */
const max64 = 2n ** 64n - 1n;

export class UInt64 extends UInt {
  static override readonly width = 8;

  constructor(bytes: Uint8Array = new Uint8Array(8)) {
    super(bytes);
  }

  /**
   * `field` matters for text only: "10" is ten for `MPTAmount` but sixteen for a field that isn't
   * in `decimalFields`.
   */
  static override from(value: unknown, field?: unknown): UInt64 {
    if (value instanceof UInt64) return value;
    const number = bigintOf(value, field);
    UInt.checkUintRange(number, 0n, max64);
    // The low 32 bits end up in the last four bytes, then the high 32 bits overwrite the first
    // four. For 2 ** 32 + 5 the halves are 1 and 5.
    const bytes = numberToBytes(Number(number & 0xffff_ffffn), UInt64.width);
    bytes.set(numberToBytes(Number(number >> 32n), 4));
    return new UInt64(bytes);
  }

  static override fromParser(parser: BinaryParser): UInt64 {
    return new UInt64(parser.read(UInt64.width));
  }

  override valueOf(): bigint {
    // Read in two halves, since a number is exact only up to 2 ** 53.
    return (BigInt(bytesToNumber(this.bytes, 0, 4)) << 32n) | BigInt(bytesToNumber(this.bytes, 4));
  }

  override toJSON(_definitions?: XrplDefinitionsBase, field?: string): string {
    return decimalFields.has(field) ? this.valueOf().toString() : this.toHex();
  }
}

/**
 * The patterns limit the length, not the value: twenty nines pass as decimal digits and are
 * refused by the range check in `from`, as is a negative bigint.
 */
function bigintOf(value: unknown, field: unknown): bigint {
  if (typeof value === 'bigint') return value;
  if (typeof value === 'number' && Number.isInteger(value)) return BigInt(value);
  const [digits, prefix] = decimalFields.has(field) ? [/^\d{1,20}$/, ''] : [/^[0-9a-f]{1,16}$/i, '0x'];
  if (typeof value === 'string' && digits.test(value)) return BigInt(prefix + value);
  throw new ValueError('The value is no unsigned number of 64 bits.');
}

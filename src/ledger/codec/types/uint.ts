/**
 * Unsigned integers, big-endian.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToHex } from '#/ledger/codec/bytes';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import type { XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { bytesOf, Comparable } from './serialized-type';

export abstract class UInt extends Comparable {
  static readonly width: number = 0;

  static checkUintRange(value: number | bigint, min: number | bigint, max: number | bigint): void {
    if (!(value >= min && value <= max)) throw new Error(`The number must lie from ${min} to ${max}.`);
  }

  abstract override valueOf(): number | bigint;

  override compareTo(other: Comparable): number {
    const [a, b] = [this.valueOf(), (other as UInt).valueOf()];
    return a < b ? -1 : Number(a > b);
  }
}

/** How a number of each width is appended. */
const put = {
  1: (out: BytesList, value: number) => out.putByte(value),
  2: (out: BytesList, value: number) => out.putUint16(value),
  4: (out: BytesList, value: number) => out.putUint32(value),
};

/** Numbers of up to four bytes. `toNumber` gives the number that a JSON value stands for, if any. */
function numberCoder(width: keyof typeof put, toNumber: (value: unknown) => number): Coder {
  const max = 2 ** (8 * width) - 1;
  return {
    write(out, value) {
      const number = value instanceof UInt ? Number(value.valueOf()) : toNumber(value);
      UInt.checkUintRange(number, 0, max);
      if (!Number.isInteger(number)) throw new Error('The number must be a whole one.');
      put[width](out, number);
    },
    read: (parser) => parser.readUint(width),
  };
}

function numberOr(message: string) {
  return (value: unknown): number => {
    if (typeof value !== 'number') throw new Error(message);
    return value;
  };
}

class SmallUInt extends UInt {
  static readonly coder: Coder;

  static override from(value: unknown): SmallUInt {
    // biome-ignore lint/complexity/noThisInStatic: each width makes values of its own.
    return value instanceof this ? value : new this(bytesOf(this.coder, value));
  }

  static override fromParser(parser: BinaryParser): SmallUInt {
    // biome-ignore lint/complexity/noThisInStatic: as above.
    return new this(parser.read(this.width));
  }

  override valueOf(): number {
    return this.bytes.reduce((value, byte) => value * 256 + byte, 0);
  }

  override toJSON(): number {
    return this.valueOf();
  }
}

export class UInt8 extends SmallUInt {
  static override readonly width = 1;
  static override readonly coder = numberCoder(1, numberOr('Cannot construct UInt8 from given value'));

  constructor(bytes: Uint8Array = new Uint8Array(1)) {
    super(bytes);
  }
}

export class UInt16 extends SmallUInt {
  static override readonly width = 2;
  static override readonly coder = numberCoder(2, numberOr('Can not construct UInt16 with given value'));

  constructor(bytes: Uint8Array = new Uint8Array(2)) {
    super(bytes);
  }
}

export class UInt32 extends SmallUInt {
  static override readonly width = 4;
  static override readonly coder = numberCoder(4, (value) => {
    // Read up to the first character that can't belong to a number: "12abc" is 12, and "0x10" is 16.
    // biome-ignore lint/correctness/useParseIntRadix: the text itself says whether it is hexadecimal.
    if (typeof value === 'string') return Number.parseInt(value) || 0;
    if (typeof value === 'number') return value;
    throw new Error('Cannot construct UInt32 from given value');
  });

  constructor(bytes: Uint8Array = new Uint8Array(4)) {
    super(bytes);
  }
}

/** Fields of 64 bits that are written in decimal. All others are hexadecimal. */
const decimalFields = new Set(['MaximumAmount', 'OutstandingAmount', 'MPTAmount']);

const max64 = 2n ** 64n - 1n;

export function putUint64(out: BytesList, value: bigint): void {
  UInt.checkUintRange(value, 0n, max64);
  out.putUint64(value);
}

export function readUint64(bytes: Uint8Array): bigint {
  return new DataView(bytes.buffer, bytes.byteOffset, 8).getBigUint64(0);
}

function uint64Of(value: unknown, field: string): bigint {
  if (typeof value === 'bigint') return value;
  if (typeof value === 'number' && Number.isInteger(value)) return BigInt(value);
  if (typeof value === 'string') {
    if (decimalFields.has(field)) {
      if (/^\d{1,20}$/.test(value)) return BigInt(value);
    } else if (/^[0-9a-f]{1,16}$/i.test(value)) return BigInt(`0x${value}`);
  }
  throw new Error('The value is no unsigned number of 64 bits.');
}

export class UInt64 extends UInt {
  static override readonly width = 8;
  static readonly coder: Coder = {
    write(out, value, field) {
      if (value instanceof UInt64) out.put(value.bytes);
      else putUint64(out, uint64Of(value, field));
    },
    read: (parser, _length, field) => new UInt64(parser.view(8)).toJSON(undefined, field),
  };

  constructor(bytes: Uint8Array = new Uint8Array(8)) {
    super(bytes);
  }

  static override from(value: unknown, field?: string): UInt64 {
    return value instanceof UInt64 ? value : new UInt64(bytesOf(UInt64.coder, value, field));
  }

  static override fromParser(parser: BinaryParser): UInt64 {
    return new UInt64(parser.read(UInt64.width));
  }

  override valueOf(): bigint {
    return readUint64(this.bytes);
  }

  override toJSON(_definitions?: XrplDefinitionsBase, field = ''): string {
    return decimalFields.has(field) ? this.valueOf().toString() : bytesToHex(this.bytes);
  }
}

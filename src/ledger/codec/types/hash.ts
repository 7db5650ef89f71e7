/**
 * Values of a fixed number of bytes, in hexadecimal.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToHex, compareBytes, hexToBytes, isZero } from '#/ledger/codec/bytes';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { bytesOf, Comparable } from './serialized-type';

function hashCoder(width: number): Coder {
  return {
    write(out, value) {
      putHash(out, value, width);
    },
    read: (parser, length = width) => bytesToHex(checkWidth(parser.view(length), width)),
  };
}

export function putHash(out: BytesList, value: unknown, width: number): void {
  if (value instanceof Hash) out.put(checkWidth(value.bytes, width));
  else if (typeof value === 'string' && value.length === 2 * width) out.putHex(value);
  else throw new Error(`A hash of ${width} bytes is written with ${2 * width} hexadecimal digits.`);
}

export function checkWidth(bytes: Uint8Array, width: number): Uint8Array {
  if (bytes.length !== width) throw new Error(`The value has ${bytes.length} bytes instead of ${width}.`);
  return bytes;
}

export class Hash extends Comparable {
  static readonly width: number = 0;
  static readonly coder: Coder;

  constructor(bytes: Uint8Array) {
    super(bytes);
    checkWidth(bytes, (new.target as typeof Hash).width);
  }

  static override from(value: unknown): Hash {
    // biome-ignore lint/complexity/noThisInStatic: each kind of hash makes values of its own kind.
    return value instanceof this ? value : new this(bytesOf(this.coder, value));
  }

  static override fromParser(parser: BinaryParser, length?: number): Hash {
    // biome-ignore lint/complexity/noThisInStatic: as above.
    return new this(parser.read(length ?? this.width));
  }

  override compareTo(other: Comparable | string): number {
    return compareBytes(this.bytes, typeof other === 'string' ? hexToBytes(other) : other.bytes);
  }

  /** The half byte at a position, the upper half of each byte first. */
  nibblet(depth: number): number {
    const byte = this.bytes[depth >> 1] ?? 0;
    return depth % 2 === 0 ? byte >> 4 : byte & 15;
  }
}

/** Absent and empty bytes both stand for zero. */
const orZero = (bytes: Uint8Array | undefined, zero: Uint8Array) => (bytes?.length ? bytes : zero);

export const ZERO_128 = new Uint8Array(16);
export const ZERO_160 = new Uint8Array(20);
export const ZERO_192 = new Uint8Array(24);
export const ZERO_256 = new Uint8Array(32);

/** The one hash whose zero is written as the empty text. */
export class Hash128 extends Hash {
  static override readonly width = 16;
  static override readonly coder: Coder = {
    write(out, value) {
      if (value === '') out.put(ZERO_128);
      else putHash(out, value, Hash128.width);
    },
    read: (parser, length = Hash128.width) => new Hash128(parser.view(length)).toHex(),
  };

  constructor(bytes?: Uint8Array) {
    super(orZero(bytes, ZERO_128));
  }

  override toHex(): string {
    return isZero(this.bytes) ? '' : super.toHex();
  }
}

export class Hash160 extends Hash {
  static override readonly width = 20;
  static override readonly coder = hashCoder(20);

  constructor(bytes?: Uint8Array) {
    super(orZero(bytes, ZERO_160));
  }
}

export class Hash192 extends Hash {
  static override readonly width = 24;
  static override readonly coder = hashCoder(24);

  constructor(bytes?: Uint8Array) {
    super(orZero(bytes, ZERO_192));
  }
}

export class Hash256 extends Hash {
  static override readonly width = 32;
  static override readonly coder = hashCoder(32);

  constructor(bytes: Uint8Array = ZERO_256) {
    super(bytes);
  }
}

/**
 * Values that have a fixed number of bytes, in hexadecimal.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { compareBytes, hexToBytes, isZero } from '#/ledger/codec/bytes';
import { ValueError } from '#/ledger/codec/value-error';
import { Comparable } from './serialized-type';

export class Hash extends Comparable {
  static readonly width: number = 0;

  constructor(bytes: Uint8Array) {
    super(bytes);
    const { width } = new.target as typeof Hash;
    if (bytes.length !== width) throw new ValueError(`The value has ${bytes.length} bytes instead of ${width}.`);
  }

  static override from(value: unknown): Hash {
    // biome-ignore lint/complexity/noThisInStatic: each kind of hash makes values of its own kind.
    return value instanceof this ? value : new this(hexToBytes(value as string));
  }

  static override fromParser(parser: BinaryParser, length?: number): Hash {
    // biome-ignore lint/complexity/noThisInStatic: as above.
    return new this(parser.read(length ?? this.width));
  }

  override compareTo(other: Comparable | string): number {
    const { bytes } = typeof other === 'string' ? (this.constructor as typeof Hash).from(other) : other;
    return compareBytes(this.bytes, bytes);
  }

  /** Returns one hexadecimal digit of the value. Each byte has two, the upper one first. */
  nibblet(position: number): number {
    const byte = this.bytes[position >> 1] ?? 0;
    return position % 2 === 0 ? byte >> 4 : byte & 15;
  }
}

/** Written as an empty text when all its bytes are zero. */
export class Hash128 extends Hash {
  static override readonly width = 16;
  static readonly ZERO_128 = new Hash128(new Uint8Array(16));

  constructor(bytes?: Uint8Array) {
    super(bytes?.length ? bytes : Hash128.ZERO_128.bytes);
  }

  override toHex(): string {
    return isZero(this.bytes) ? '' : super.toHex();
  }
}

export class Hash160 extends Hash {
  static override readonly width = 20;
  static readonly ZERO_160 = new Hash160(new Uint8Array(20));

  constructor(bytes?: Uint8Array) {
    super(bytes?.length ? bytes : Hash160.ZERO_160.bytes);
  }
}

export class Hash192 extends Hash {
  static override readonly width = 24;
  static readonly ZERO_192 = new Hash192(new Uint8Array(24));

  constructor(bytes?: Uint8Array) {
    super(bytes?.length ? bytes : Hash192.ZERO_192.bytes);
  }
}

export class Hash256 extends Hash {
  static override readonly width = 32;
  static readonly ZERO_256 = new Hash256(new Uint8Array(32));

  constructor(bytes: Uint8Array = Hash256.ZERO_256.bytes) {
    super(bytes);
  }
}

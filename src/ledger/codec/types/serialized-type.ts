/**
 * The base of all ledger data types as classes. A value is its canonical bytes, without field header and length.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToHex } from '#/ledger/codec/bytes';
import { BytesList, type BytesSink } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from '#/ledger/codec/definitions';

export class SerializedType {
  constructor(readonly bytes: Uint8Array = new Uint8Array(0)) {}

  static fromParser(_parser: BinaryParser, _length?: number): SerializedType {
    throw new Error('fromParser not implemented');
  }

  static from(_value: unknown): SerializedType {
    throw new Error('from not implemented');
  }

  toBytesSink(sink: BytesSink): void {
    sink.put(this.bytes);
  }

  toBytes(): Uint8Array {
    return this.bytes;
  }

  toHex(): string {
    return bytesToHex(this.bytes);
  }

  toString(): string {
    return this.toHex();
  }

  toJSON(_definitions?: XrplDefinitionsBase, _field?: string): unknown {
    return this.toHex();
  }
}

export class Comparable extends SerializedType {
  /** -1, 0 or 1. */
  compareTo(other: Comparable): number {
    throw new Error(`cannot compare ${this.toHex()} and ${other.toHex()}`);
  }

  lt(other: Comparable): boolean {
    return this.compareTo(other) < 0;
  }

  eq(other: Comparable): boolean {
    return this.compareTo(other) === 0;
  }

  gt(other: Comparable): boolean {
    return this.compareTo(other) > 0;
  }

  gte(other: Comparable): boolean {
    return this.compareTo(other) > -1;
  }

  lte(other: Comparable): boolean {
    return this.compareTo(other) < 1;
  }
}

/** The bytes of a single value, for the classes that stand over a coder. */
export function bytesOf(coder: Coder, value: unknown, field = '', definitions = DEFAULT_DEFINITIONS): Uint8Array {
  const out = new BytesList();
  coder.write(out, value, field, definitions);
  return out.toBytes();
}

/** Whether an object has exactly these members. One without a value counts as absent. */
export function hasExactly<Name extends string>(value: unknown, names: Name[]): value is Record<Name, unknown> {
  if (typeof value !== 'object' || value === null) return false;
  const record = value as Record<string, unknown>;
  const present = Object.keys(record).filter((name) => record[name] !== undefined);
  return present.length === names.length && names.every((name) => record[name] !== undefined);
}

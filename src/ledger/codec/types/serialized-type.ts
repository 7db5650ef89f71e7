/**
 * The base class of all data types of the ledger. A value holds its binary form, without field header and length, and
 * never changes.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToHex } from '#/ledger/codec/bytes';
import type { BytesSink } from '#/ledger/codec/bytes-list';
import type { XrplDefinitionsBase } from '#/ledger/codec/definitions';

export class SerializedType {
  /**
   * `declare` adds no code. Defining the field again in each of the many subclasses would take longer than reading most
   * values.
   */
  declare readonly bytes: Uint8Array;

  constructor(bytes: Uint8Array = new Uint8Array(0)) {
    this.bytes = bytes;
  }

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

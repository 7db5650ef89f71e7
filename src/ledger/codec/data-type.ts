/**
 * Reads and writes the values of a field. It is a class of `types/`, a table of names, or a type that the caller adds.
 */
import type { BinaryParser } from './binary-parser';
import type { BytesSink } from './bytes-list';
import type { XrplDefinitionsBase } from './definitions';

export interface DataType {
  /** Converts from JSON. Returns `undefined` when a table doesn't have the name. */
  from(value: unknown, field?: unknown): Value | undefined;
  /** `length` is given for fields of variable size. */
  fromParser(parser: BinaryParser, length?: number): Value | undefined;
}

export interface Value {
  toBytes(): Uint8Array;
  toBytesSink(sink: BytesSink): void;
  /** `field` matters because some types are written differently in some fields. */
  toJSON(definitions?: XrplDefinitionsBase, field?: string): unknown;
}

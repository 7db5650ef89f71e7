/**
 * What reads and writes the values of a field: a class of `types/`, a table of names, or a type that a caller adds.
 */
import type { BinaryParser } from './binary-parser';
import type { BytesSink } from './bytes-list';
import type { XrplDefinitionsBase } from './definitions';

export interface DataType {
  /** From the JSON form. Nothing when a table lacks the name. */
  from(value: unknown, field?: unknown): Value | undefined;
  /** `length` is known for fields of variable size. */
  fromParser(parser: BinaryParser, length?: number): Value | undefined;
}

export interface Value {
  toBytes(): Uint8Array;
  toBytesSink(sink: BytesSink): void;
  /** Some values are written differently from field to field. */
  toJSON(definitions?: XrplDefinitionsBase, field?: string): unknown;
}

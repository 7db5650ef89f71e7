/**
 * How the values of one type are written into and read from the shared buffer.
 */
import type { BinaryParser } from './binary-parser';
import type { BytesList, BytesSink } from './bytes-list';
import type { XrplDefinitionsBase } from './definitions';

export interface Coder {
  /** `field` names the field that the value belongs to. */
  write(out: BytesList, value: unknown, field: string, definitions: XrplDefinitionsBase): void;
  /** Gives the JSON form. `length` is known for fields of variable size. */
  read(parser: BinaryParser, length: number | undefined, field: string): unknown;
}

/** A type as a class: what definitions objects are given, and what stands behind each field. */
export interface DataType {
  from(value: unknown, field?: unknown): { toBytesSink(sink: BytesSink): void } | undefined;
  fromParser(
    parser: BinaryParser,
    length?: number,
  ): { toJSON(definitions?: XrplDefinitionsBase, field?: string): unknown } | undefined;
  /** Present in the codec's own types, which don't need an object for each value. */
  readonly coder?: Coder;
}

/** The coder of a type. One that inherits from a type of the codec has methods of its own to be asked. */
export function coderOf(type: DataType): Coder {
  if (type.coder && Object.hasOwn(type, 'coder')) return type.coder;
  return {
    write(out, value, field) {
      const converted = type.from(value, field);
      if (!converted) throw unknownValue(field, value);
      converted.toBytesSink(out);
    },
    read(parser, length, field) {
      const found = type.fromParser(parser, length);
      if (!found) throw new Error(`The value of ${field} is unknown.`);
      return found.toJSON(parser.definitions, field);
    },
  };
}

export function unknownValue(field: string, value: unknown): TypeError {
  return new TypeError(`Unable to interpret "${field}: ${value}".`);
}

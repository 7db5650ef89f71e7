/**
 * Reads the ledger's binary format from start to end. Each read moves the position on.
 */
import { bytesToNumber, hexToBytes } from './bytes';
import type { DataType, Value } from './data-type';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from './definitions';
import { type FieldEntry, ordinalOf } from './definitions/fields';
import { checkDepth } from './depth';
import { readLength } from './length-prefix';
import { ValueError } from './value-error';

export class BinaryParser {
  private readonly bytes: Uint8Array;
  private position = 0;
  private depth = 0;

  constructor(
    input: string | Uint8Array,
    readonly definitions: XrplDefinitionsBase = DEFAULT_DEFINITIONS,
  ) {
    this.bytes = typeof input === 'string' ? hexToBytes(input) : input;
  }

  /** The number of bytes that are still unread. */
  get remaining(): number {
    return this.bytes.length - this.position;
  }

  end(): boolean {
    return this.remaining === 0;
  }

  peek(): number {
    this.checkRemaining(1);
    return this.bytes[this.position] as number;
  }

  skip(count: number): void {
    this.checkRemaining(count);
    this.position += count;
  }

  read(count: number): Uint8Array {
    this.skip(count);
    return this.bytes.slice(this.position - count, this.position);
  }

  /** Returns the bytes that `pass` reads. */
  readOver(pass: () => void): Uint8Array {
    const start = this.position;
    pass();
    return this.bytes.slice(start, this.position);
  }

  readUInt8(): number {
    const byte = this.peek();
    this.position++;
    return byte;
  }

  readUInt32(): number {
    return bytesToNumber(this.read(4));
  }

  readType<T extends DataType>(type: T): ReturnType<T['fromParser']> {
    return type.fromParser(this) as ReturnType<T['fromParser']>;
  }

  readField(): FieldEntry {
    const first = this.readUInt8();
    const type = first >> 4 || this.readLargeCode();
    const nth = first & 15 || this.readLargeCode();
    const field = this.definitions.field.get(ordinalOf(type, nth));
    if (!field) throw new Error(`There is no field ${nth} of type ${type} in the definitions.`);
    return field;
  }

  readFieldValue(field: FieldEntry): Value {
    const type = field.associatedType;
    if (!type) throw new ValueError(`The codec has no type ${field.type.name}.`);
    const length = field.isVariableLengthEncoded ? readLength(() => this.readUInt8()) : undefined;
    const start = this.position;
    const value = type.fromParser(this, length);
    if (!value) throw new ValueError('The value is unknown.');
    // Bytes left over here would be read as the next field.
    if (length !== undefined && this.position !== start + length) throw new ValueError('The length is wrong.');
    return value;
  }

  /** Call it at the start of an object that may contain other objects, and `leave()` at its end. */
  enter(): void {
    checkDepth(++this.depth);
  }

  leave(): void {
    this.depth--;
  }

  /** Codes from 16 on take a byte of their own. */
  private readLargeCode(): number {
    const code = this.readUInt8();
    if (code < 16) throw new Error('The header of a field is invalid.');
    return code;
  }

  private checkRemaining(count: number): void {
    if (count > this.remaining) throw new ValueError('The data ends too early.');
  }
}

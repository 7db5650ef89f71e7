/**
 * Reads the ledger's binary form from its start, consuming as it goes.
 */
import { hexToBytes } from './bytes';
import { coderOf, type DataType } from './coder';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from './definitions';
import { type FieldEntry, ordinalOf } from './definitions/fields';
import { Depth } from './depth';
import { readLength } from './length-prefix';

export class BinaryParser {
  readonly depth = new Depth();
  private readonly bytes: Uint8Array;
  private position = 0;

  constructor(
    input: string | Uint8Array,
    readonly definitions: XrplDefinitionsBase = DEFAULT_DEFINITIONS,
  ) {
    this.bytes = typeof input === 'string' ? hexToBytes(input) : input;
  }

  /** Bytes that are left. */
  get remaining(): number {
    return this.bytes.length - this.position;
  }

  end(): boolean {
    return this.position >= this.bytes.length;
  }

  peek(): number {
    const next = this.bytes[this.position];
    if (next === undefined) throw new Error(tooShort);
    return next;
  }

  skip(count: number): void {
    if (count > this.remaining) throw new Error(tooShort);
    this.position += count;
  }

  read(count: number): Uint8Array {
    return this.view(count).slice();
  }

  /** As `read`, without a copy: for what is looked at once. */
  view(count: number): Uint8Array {
    const bytes = this.preview(count);
    this.position += count;
    return bytes;
  }

  /** The next bytes, which stay unread. */
  preview(count: number): Uint8Array {
    if (count > this.remaining) throw new Error(tooShort);
    return this.bytes.subarray(this.position, this.position + count);
  }

  /** A whole number of up to four bytes. */
  readUint(width: number): number {
    let value = 0;
    for (let index = 0; index < width; index++) value = value * 256 + this.readUInt8();
    return value;
  }

  readUInt8 = (): number => {
    const value = this.peek();
    this.position++;
    return value;
  };

  readUInt32(): number {
    return this.readUint(4);
  }

  readType<T extends DataType>(type: T): ReturnType<T['fromParser']> {
    return type.fromParser(this) as ReturnType<T['fromParser']>;
  }

  readField(): FieldEntry {
    const first = this.readUInt8();
    const type = first >> 4 || this.readExtendedCode();
    const nth = first & 15 || this.readExtendedCode();
    const field = this.definitions.field.get(ordinalOf(type, nth));
    if (!field) throw new Error(`There is no field ${nth} of type ${type} in the definitions.`);
    return field;
  }

  readFieldValue(field: FieldEntry): ReturnType<DataType['fromParser']> {
    if (!field.associatedType) throw noType(field);
    return field.associatedType.fromParser(this, this.lengthOf(field));
  }

  /** The JSON form of a field's value. */
  readFieldJSON(field: FieldEntry): unknown {
    if (!field.coder) throw noType(field);
    const length = this.lengthOf(field);
    if (length === undefined) return field.coder.read(this, length, field.name);
    const end = this.position + length;
    const value = field.coder.read(this, length, field.name);
    if (this.position !== end) throw new Error(`The length of ${field.name} is wrong.`);
    return value;
  }

  private lengthOf(field: FieldEntry): number | undefined {
    return field.isVariableLengthEncoded ? readLength(this.readUInt8) : undefined;
  }

  private readExtendedCode(): number {
    const code = this.readUInt8();
    if (code < 16) throw new Error('The header of a field is invalid.');
    return code;
  }
}

const tooShort = 'The data ends too early.';

const noType = (field: FieldEntry) => new Error(`The codec has no type ${field.type.name}, which ${field.name} has.`);

/** The JSON form of a value that stands alone. */
export function readValue(type: DataType, bytes: Uint8Array, definitions?: XrplDefinitionsBase, field = ''): unknown {
  return coderOf(type).read(new BinaryParser(bytes, definitions), bytes.length, field);
}

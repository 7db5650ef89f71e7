/**
 * Writes values and fields to a sink.
 */
import type { BytesList, BytesSink } from './bytes-list';
import type { DataType, Value } from './data-type';
import type { FieldEntry } from './definitions/fields';
import { encodeLength } from './length-prefix';

/**
 * Values written directly need only `toBytesSink`; those behind a length prefix need `toBytes`,
 * since their size must be known first.
 */
type Writable = Pick<Value, 'toBytes' | 'toBytesSink'>;

export class BinarySerializer {
  constructor(private readonly sink: BytesSink) {}

  write(value: Writable): void {
    value.toBytesSink(this.sink);
  }

  put(bytes: Uint8Array): void {
    this.sink.put(bytes);
  }

  writeType(type: DataType, value: unknown): void {
    this.write(converted(type, value));
  }

  writeBytesList(list: BytesList): void {
    list.toBytesSink(this.sink);
  }

  encodeVariableLength(length: number): Uint8Array {
    return encodeLength(length);
  }

  /** `omitValue` writes a field of variable size without any content. */
  writeFieldAndValue(field: FieldEntry, value: unknown, omitValue = false): void {
    // Conversion comes before the first `put`, so a value that cannot be converted throws while
    // the sink still has no header without content.
    const written = converted(field.associatedType, value);
    if (!field.name) throw new Error('');
    this.put(field.header);
    if (field.isVariableLengthEncoded) this.writeLengthEncoded(written, omitValue);
    else this.write(written);
  }

  writeLengthEncoded(value: Writable, omitValue = false): void {
    // The prefix comes before the content, so the value is turned into bytes completely before its
    // length is written. With `omitValue` the content is empty and only the prefix for length 0,
    // the byte 00, follows the header.
    const bytes = omitValue ? new Uint8Array(0) : value.toBytes();
    this.put(encodeLength(bytes.length));
    this.put(bytes);
  }
}

function converted(type: DataType | undefined, value: unknown): Writable {
  const result = type?.from(value);
  if (typeof result?.toBytesSink !== 'function') throw new Error('');
  return result;
}

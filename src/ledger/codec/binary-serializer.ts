/**
 * Writes values and fields into a sink.
 */
import { BytesList, type BytesSink } from './bytes-list';
import type { DataType } from './coder';
import type { FieldEntry } from './definitions/fields';
import { encodeLength } from './length-prefix';

interface Serialized {
  toBytesSink(sink: BytesSink): void;
}

export class BinarySerializer {
  constructor(private readonly sink: BytesSink) {}

  write(value: Serialized): void {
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
    return Uint8Array.from(encodeLength(length));
  }

  /** With `omitValue` a field of variable size is written as an empty one. */
  writeFieldAndValue(field: FieldEntry, value: unknown, omitValue = false): void {
    const written = converted(field.associatedType, value);
    if (!field.name) throw new Error('');
    this.put(field.header);
    if (field.isVariableLengthEncoded) this.writeLengthEncoded(written, omitValue);
    else this.write(written);
  }

  writeLengthEncoded(value: Serialized, omitValue = false): void {
    const bytes = new BytesList();
    if (!omitValue) value.toBytesSink(bytes);
    this.put(this.encodeVariableLength(bytes.getLength()));
    this.writeBytesList(bytes);
  }
}

function converted(type: DataType | undefined, value: unknown): Serialized {
  const result = type?.from(value);
  if (typeof result?.toBytesSink !== 'function') throw new Error('');
  return result;
}

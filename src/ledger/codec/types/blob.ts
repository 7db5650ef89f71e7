/**
 * Bytes of any length, in hexadecimal.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { hexToBytes } from '#/ledger/codec/bytes';
import { SerializedType } from './serialized-type';

export class Blob extends SerializedType {
  static override from(value: unknown): Blob {
    if (value instanceof Blob) return value;
    if (typeof value !== 'string') throw new Error('Cannot construct Blob from value given');
    // A pair of digits makes one byte, so "ABC" is refused for its length and "zz" for its
    // letters. An empty text passes and gives no bytes.
    if (value.length % 2 !== 0 || !/^[0-9a-f]*$/i.test(value)) {
      throw new Error('Cannot construct Blob from a non-hex string');
    }
    return new Blob(hexToBytes(value));
  }

  /**
   * Without `length` the value takes everything that is left in the parser.
   */
  static override fromParser(parser: BinaryParser, length = parser.remaining): Blob {
    return new Blob(parser.read(length));
  }
}

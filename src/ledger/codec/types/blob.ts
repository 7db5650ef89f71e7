/**
 * Bytes of any number, in hexadecimal.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToHex } from '#/ledger/codec/bytes';
import type { Coder } from '#/ledger/codec/coder';
import { bytesOf, SerializedType } from './serialized-type';

export class Blob extends SerializedType {
  static readonly coder: Coder = {
    write(out, value) {
      if (value instanceof Blob) return void out.put(value.bytes);
      if (typeof value !== 'string') throw new Error('Cannot construct Blob from value given');
      if (!/^([0-9a-f]{2})*$/i.test(value)) throw new Error('Cannot construct Blob from a non-hex string');
      out.putHex(value);
    },
    read: (parser, length = parser.remaining) => bytesToHex(parser.view(length)),
  };

  static override from(value: unknown): Blob {
    return value instanceof Blob ? value : new Blob(bytesOf(Blob.coder, value));
  }

  static override fromParser(parser: BinaryParser, length = parser.remaining): Blob {
    return new Blob(parser.read(length));
  }
}

/**
 * A list of hashes of 32 bytes.
 */
import { type BinaryParser, readValue } from '#/ledger/codec/binary-parser';
import { bytesToHex } from '#/ledger/codec/bytes';
import type { Coder } from '#/ledger/codec/coder';
import { Hash256, putHash } from './hash';
import { bytesOf, SerializedType } from './serialized-type';

export class Vector256 extends SerializedType {
  static readonly coder: Coder = {
    write(out, value) {
      if (value instanceof Vector256) return void out.put(value.bytes);
      if (!Array.isArray(value)) throw new Error('A list of hashes is expected.');
      for (const hash of value) putHash(out, hash, Hash256.width);
    },
    read(parser, length = parser.remaining) {
      if (length % Hash256.width !== 0) throw new Error('The length of a list of hashes is wrong.');
      return Array.from({ length: length / Hash256.width }, () => bytesToHex(parser.view(Hash256.width)));
    },
  };

  static override from(value: unknown): Vector256 {
    return value instanceof Vector256 ? value : new Vector256(bytesOf(Vector256.coder, value));
  }

  static override fromParser(parser: BinaryParser, length = parser.remaining): Vector256 {
    return new Vector256(parser.read(length - (length % Hash256.width)));
  }

  override toJSON(): unknown {
    return readValue(Vector256, this.bytes);
  }
}

/**
 * A list of hashes of 32 bytes.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { joinBytes } from '#/ledger/codec/bytes';
import { ValueError } from '#/ledger/codec/value-error';
import { Hash256 } from './hash';
import { SerializedType } from './serialized-type';

/**
 * The hashes lie one after another without a count, so their number follows from the length of the
 * bytes.
 */
export class Vector256 extends SerializedType {
  static override from(value: unknown): Vector256 {
    if (value instanceof Vector256) return value;
    if (!Array.isArray(value)) throw new ValueError('A list of hashes is expected.');
    return new Vector256(joinBytes(value.map((hash) => Hash256.from(hash).bytes)));
  }

  /**
   * Without `length`, the list takes what is left in the parser. A caller with more data behind
   * the list has to pass it.
   */
  static override fromParser(parser: BinaryParser, length = parser.remaining): Vector256 {
    checkLength(length);
    return new Vector256(parser.read(length));
  }

  override toJSON(): string[] {
    checkLength(this.bytes.length);
    // 64 bytes give two hashes, from 0 to 32 and from 32 to 64. An empty list gives an empty
    // array.
    return Array.from({ length: this.bytes.length / Hash256.width }, (_, index) =>
      new Hash256(this.bytes.subarray(index * Hash256.width, (index + 1) * Hash256.width)).toHex(),
    );
  }
}

function checkLength(length: number): void {
  if (length % Hash256.width !== 0) throw new ValueError('The length of the list is wrong.');
}

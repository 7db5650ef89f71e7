/**
 * A random key of 12 bytes, for records that have no natural key.
 */
import { bytesToHex, hexToBytes, randomBytes } from '@noble/hashes/utils.js';

export class ObjectId {
  private readonly hex: string;

  constructor(hex: string = bytesToHex(randomBytes(12))) {
    if (hexToBytes(hex).length !== 12) throw new Error('An object id has 24 hexadecimal digits.');
    this.hex = hex.toLowerCase();
  }

  equals(other: unknown): boolean {
    return other instanceof ObjectId && other.hex === this.hex;
  }

  toHexString(): string {
    return this.hex;
  }

  toString(): string {
    return this.hex;
  }

  toJSON(): string {
    return this.hex;
  }
}

/**
 * The ledger's hash: the first half of SHA-512.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { BytesList } from './bytes-list';
import { HashPrefix } from './hash-prefix';
import { Hash256 } from './types';

/** A sink that hashes what it is given. */
export class Sha512Half extends BytesList {
  private readonly hash = sha512.create();

  static put(bytes: Uint8Array): Sha512Half {
    return new Sha512Half().put(bytes);
  }

  override put(bytes: Uint8Array): this {
    this.hash.update(bytes);
    return this;
  }

  finish256(): Uint8Array {
    return this.hash.digest().slice(0, 32);
  }

  finish(): Hash256 {
    return new Hash256(this.finish256());
  }
}

export function sha512Half(...pieces: Uint8Array[]): Uint8Array {
  const hash = new Sha512Half();
  for (const piece of pieces) hash.put(piece);
  return hash.finish256();
}

/** The id of a signed transaction. */
export function transactionID(bytes: Uint8Array): Hash256 {
  return new Hash256(sha512Half(HashPrefix.transactionID, bytes));
}

/**
 * The ledger's hash: the first half of SHA-512.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { joinBytes } from './bytes';
import { BytesList } from './bytes-list';
import { HashPrefix } from './hash-prefix';
import { Hash256 } from './types';

export function sha512Half(...pieces: Uint8Array[]): Uint8Array {
  return sha512(joinBytes(pieces)).slice(0, 32);
}

/** A sink that computes the hash of what is written to it. */
export class Sha512Half extends BytesList {
  static put(bytes: Uint8Array): Sha512Half {
    return new Sha512Half().put(bytes);
  }

  finish256(): Uint8Array {
    return sha512Half(this.toBytes());
  }

  finish(): Hash256 {
    return new Hash256(this.finish256());
  }
}

/** The id of a signed transaction. */
export function transactionID(bytes: Uint8Array): Hash256 {
  return new Hash256(sha512Half(HashPrefix.transactionID, bytes));
}

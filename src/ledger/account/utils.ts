/**
 * Helpers for keys, addresses and encodings that the rest of the app uses.
 */
import { isValidClassicAddress, isValidSeed } from '#/ledger/codec/address';
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';
import * as keypairs from '#/ledger/codec/keypairs';
import { combine, computeBinaryTransactionHash } from './combine';
import { encodeTransaction } from './encode-transaction';
import { isMnemonic } from './mnemonic';
import { accountAndLedgerSequence, networkInfo, networkTxFee } from './network';

/** Converts a public key to the ledger's form. Cards return other forms. */
export function compressPubKey(publicKey: string): string {
  if (typeof publicKey !== 'string') throw new Error('Uncompressed PubKey: not hex string');
  if (publicKey.length === 64) {
    // 64 digits are the 32 bytes of an ed25519 key. The prefix `ED` brings it to the 66 digits
    // that the ledger uses.
    const key = `ED${publicKey}`;
    if (keypairs.algorithmOf(key) !== 'ed25519') throw new Error('Key length ed25519, algo not ed25519');
    return key;
  }
  // A key of 33 bytes has the right length already and is returned unchanged.
  if (publicKey.length === 66) return publicKey;
  // An uncompressed key is one byte for the form and two coordinates of 32 bytes: 65 bytes, or 130
  // digits.
  if (publicKey.length !== 130) throw new Error('Uncompressed pubkey: not 1+32+32 length');
  return keypairs.compressed(publicKey);
}

/**
 * Accepts keys with or without the prefix `ED`. An uncompressed key of 130 digits throws here, so
 * pass it through `compressPubKey` first.
 */
export function deriveAddress(publicKey: string): string {
  if (typeof publicKey !== 'string') throw new Error('PubKey: not hex string');
  if (publicKey.length !== 64 && publicKey.length !== 66) throw new Error('PubKey: invalid length');
  if (!/^[0-9a-f]+$/i.test(publicKey)) throw new Error('PubKey: invalid characters (non HEX)');
  return keypairs.deriveAddress(publicKey.length === 64 ? `ED${publicKey}` : publicKey);
}

/**
 * Takes hex and hashes the bytes that it stands for, not the text.
 */
export const hash = (hex: string): Uint8Array => sha512Half(hexToBytes(hex));

/**
 * Some functions are listed under two names, such as `accountAndLedgerSequence` and
 * `txNetworkAndAccountValues`.
 */
export const utils = {
  // Also takes plain arrays of numbers, which are copied into bytes first.
  bytesToHex: (bytes: ArrayLike<number>): string => bytesToHex(Uint8Array.from(bytes)),
  hexToBytes,
  bufferToHext: (bytes: Uint8Array): string => bytesToHex(bytes),
  getAlgorithmFromKey: keypairs.algorithmOf,
  isValidClassicAddress,
  /** Returns `false` for X-addresses. */
  isValidAddress: isValidClassicAddress,
  isValidSeed,
  isValidMnemnic: isMnemonic,
  deriveAddress,
  compressPubKey,
  hash,
  secp256k1_p1363ToFullyCanonicalDerSignature: keypairs.derSignature,
  verifySignature: keypairs.verify,
  encodeTransaction,
  combine,
  computeBinaryTransactionHash,
  networkInfo,
  networkTxFee,
  accountAndLedgerSequence,
  txNetworkAndAccountValues: accountAndLedgerSequence,
};

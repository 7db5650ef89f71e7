/**
 * Mnemonics: the words give a seed, and the seed gives a key for each account, change and index.
 */
import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { HDKey } from '@scure/bip32';
import { generateMnemonic, validateMnemonic } from '@scure/bip39';
import { wordlist as english } from '@scure/bip39/wordlists/english.js';

/** The words are always English. The word lists of the other languages are larger than this whole library. */
export const newMnemonic = (strength = 256): string => generateMnemonic(english, strength);

export const isMnemonic = (words: string): boolean => validateMnemonic(words, english);

/**
 * Accepts any text, because some people have mnemonics of unusual lengths, in other languages, or with a typing error
 * in them.
 */
export function seedOfMnemonic(words: string, passphrase = ''): Uint8Array {
  const salt = `mnemonic${passphrase}`.normalize('NFKD');
  return pbkdf2(sha512, words.normalize('NFKD'), salt, { c: 2048, dkLen: 64 });
}

/** Derives keys from a seed. */
export const bip32 = {
  fromSeed: (seed: Uint8Array): HDKey => HDKey.fromMasterSeed(seed),
  fromBase58: (key: string): HDKey => HDKey.fromExtendedKey(key),
  fromPublicKey: (publicKey: Uint8Array, chainCode: Uint8Array): HDKey => new HDKey({ publicKey, chainCode }),
  fromPrivateKey: (privateKey: Uint8Array, chainCode: Uint8Array): HDKey => new HDKey({ privateKey, chainCode }),
};

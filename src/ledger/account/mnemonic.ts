/**
 * Words as a secret: a seed from the words, and one key below it for each account, change and index.
 */
import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { HDKey } from '@scure/bip32';
import { generateMnemonic, validateMnemonic } from '@scure/bip39';
import { wordlist as english } from '@scure/bip39/wordlists/english.js';

/** Always English words: the other lists together weigh more than this library. */
export const newMnemonic = (strength = 256): string => generateMnemonic(english, strength);

export const isMnemonic = (words: string): boolean => validateMnemonic(words, english);

/** Any text gives a seed: people have mnemonics of other lengths and languages, and some with a slip in them. */
export function seedOfMnemonic(words: string, passphrase = ''): Uint8Array {
  const salt = `mnemonic${passphrase}`.normalize('NFKD');
  return pbkdf2(sha512, words.normalize('NFKD'), salt, { c: 2048, dkLen: 64 });
}

/** Keys below a seed. */
export const bip32 = {
  fromSeed: (seed: Uint8Array): HDKey => HDKey.fromMasterSeed(seed),
  fromBase58: (key: string): HDKey => HDKey.fromExtendedKey(key),
  fromPublicKey: (publicKey: Uint8Array, chainCode: Uint8Array): HDKey => new HDKey({ publicKey, chainCode }),
  fromPrivateKey: (privateKey: Uint8Array, chainCode: Uint8Array): HDKey => new HDKey({ privateKey, chainCode }),
};

/**
 * Encrypts secrets with AES-GCM and a key that is derived from what the user knows. Deriving it is slow on purpose: a
 * passcode has only six digits, so every guess must take time.
 *
 * Each entry begins with the version of its cipher, so that later versions can still open it.
 */
import { bytesToHex, bytesToUtf8, concatBytes, utf8ToBytes } from '@noble/ciphers/utils.js';

export const latestCipherVersion = 1;

const rounds = 600_000;
const [saltBytes, nonceBytes] = [16, 12];

type Bytes = Uint8Array<ArrayBuffer>;
const random = (length: number): Bytes => crypto.getRandomValues(new Uint8Array(length));

async function stretch(key: string, salt: Bytes): Promise<CryptoKey> {
  const usages = ['deriveKey'] as const;
  const material = await crypto.subtle.importKey('raw', utf8ToBytes(key) as Bytes, 'PBKDF2', false, usages);
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', iterations: rounds, salt };
  return crypto.subtle.deriveKey(derivation, material, { name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
}

/** The name is part of the encryption, so an entry can't be opened under another name. */
const parameters = (nonce: Bytes, name: string) => ({
  name: 'AES-GCM',
  iv: nonce,
  additionalData: utf8ToBytes(name) as Bytes,
});

/** Returns the same key for all keyboards. Some write "ậ" or "ö" as one character, others as a letter and its marks. */
export const sameOnAllKeyboards = (key: string): string => key.normalize('NFKC');

/**
 * Returns the forms of a key that may open an entry, the likeliest first. Earlier releases took the key as it was typed,
 * perhaps on another keyboard. Most keys have only one form, so a wrong one is refused as quickly as possible.
 */
const formsOf = (key: string): Set<string> =>
  new Set([sameOnAllKeyboards(key), key, key.normalize('NFC'), key.normalize('NFD')]);

export interface VaultCipher {
  seal(name: string, content: string): Promise<Uint8Array>;
  open(name: string, sealed: Uint8Array): Promise<string>;
}

/** Returns a cipher for all entries of one operation, so that the slow derivation runs as rarely as possible. */
export function cipherFor(key: string): VaultCipher {
  const stretched = new Map<string, Promise<CryptoKey>>();
  const stretchOnce = (form: string, salt: Bytes): Promise<CryptoKey> => {
    const name = bytesToHex(salt) + form;
    const result = stretched.get(name) ?? stretch(form, salt);
    stretched.set(name, result);
    return result;
  };
  const salt = random(saltBytes);

  return {
    async seal(name, content) {
      const nonce = random(nonceBytes);
      const data = utf8ToBytes(content) as Bytes;
      const stretchedKey = await stretchOnce(sameOnAllKeyboards(key), salt);
      const encrypted = await crypto.subtle.encrypt(parameters(nonce, name), stretchedKey, data);
      return concatBytes(Uint8Array.of(latestCipherVersion), salt, nonce, new Uint8Array(encrypted));
    },

    async open(name, sealed) {
      const [version = 0] = sealed;
      if (version > latestCipherVersion) throw new Error('This vault was written by a newer version of Kelvo.');
      const nonceStart = 1 + saltBytes;
      const dataStart = nonceStart + nonceBytes;
      const place = parameters(sealed.slice(nonceStart, dataStart), name);
      for (const form of formsOf(key)) {
        const stretchedKey = await stretchOnce(form, sealed.slice(1, nonceStart));
        const content = await crypto.subtle
          .decrypt(place, stretchedKey, sealed.slice(dataStart))
          .catch(() => undefined);
        if (content) return bytesToUtf8(new Uint8Array(content));
      }
      throw new Error('The key does not open this vault.');
    },
  };
}

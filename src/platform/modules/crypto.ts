/**
 * Hashes and random bytes. Text is converted to UTF-8, and results are lower-case hexadecimal, because the backend
 * compares hashes as texts.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha1 } from '@noble/hashes/legacy.js';
import { sha256, sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';

export const CryptoModule = {
  sha512: async (text: string) => bytesToHex(sha512(utf8ToBytes(text))),
  sha256: async (text: string) => bytesToHex(sha256(utf8ToBytes(text))),
  sha1: async (text: string) => bytesToHex(sha1(utf8ToBytes(text))),
  hmac256: async (data: string, key: string) => bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(data))),
  /** Uses the browser's secure generator. */
  randomKeySync: (length: number) => bytesToHex(randomBytes(length)),
};

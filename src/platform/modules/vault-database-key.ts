/**
 * The key of the database. It is encrypted with a second key that the browser never shows to scripts. This doesn't
 * protect against somebody who copies the browser's whole profile, but browsers have no safer place for a key.
 */
import { bytesToHex, concatBytes } from '@noble/ciphers/utils.js';
import { disk } from '#/platform/disk';

const [keyName, wrappingKeyName] = ['database-key', 'wrapping-key'];
const [keyBytes, nonceBytes] = [64, 12];

const cipher = (nonce: Uint8Array<ArrayBuffer>) => ({ name: 'AES-GCM', iv: nonce });

export const databaseKeyExists = (): boolean => disk.get('keys', keyName) !== undefined;

/**
 * Returns hexadecimal digits, and makes the key if there is none. The key is saved before any data that is encrypted
 * with it.
 */
export async function databaseKey(): Promise<string> {
  if (!databaseKeyExists()) return make();
  try {
    return await unwrap();
  } catch {
    // If the database was erased, nothing needs the old key any more.
    if (disk.keys('rows').length === 0) return make();
    throw new Error('Could not decrypt data: the key of the database is damaged.');
  }
}

export function removeDatabaseKey(): void {
  disk.remove('keys', keyName);
  disk.remove('keys', wrappingKeyName);
}

async function make(): Promise<string> {
  const key = crypto.getRandomValues(new Uint8Array(keyBytes));
  const nonce = crypto.getRandomValues(new Uint8Array(nonceBytes));
  const wrappingKey = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  const wrapped = await crypto.subtle.encrypt(cipher(nonce), wrappingKey, key);
  disk.put('keys', wrappingKeyName, wrappingKey);
  disk.put('keys', keyName, concatBytes(nonce, new Uint8Array(wrapped)));
  return bytesToHex(key);
}

async function unwrap(): Promise<string> {
  const [wrapped, wrappingKey] = [disk.get('keys', keyName), disk.get('keys', wrappingKeyName)];
  if (!(wrapped instanceof Uint8Array && wrappingKey instanceof CryptoKey)) throw new Error('A key is missing.');
  const [nonce, data] = [wrapped.slice(0, nonceBytes), wrapped.slice(nonceBytes)];
  return bytesToHex(new Uint8Array(await crypto.subtle.decrypt(cipher(nonce), wrappingKey, data)));
}

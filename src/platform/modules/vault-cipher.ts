/**
 * How secrets are encrypted: AES-GCM with a key stretched from what the user knows. A passcode has six digits, so each
 * guess has to cost time.
 */
import { bytesToHex, bytesToUtf8, concatBytes, utf8ToBytes } from '@noble/ciphers/utils.js';
import { disk } from '#/platform/disk';

const rounds = 600_000;
const [saltBytes, nonceBytes] = [16, 12];
const wrappingKeyName = 'wrapping-key';

const random = (length: number) => crypto.getRandomValues(new Uint8Array(length));

async function stretch(key: string, salt: Uint8Array<ArrayBuffer>): Promise<CryptoKey> {
  const material = await crypto.subtle.importKey('raw', utf8ToBytes(key) as BufferSource, 'PBKDF2', false, [
    'deriveKey',
  ]);
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', iterations: rounds, salt };
  return crypto.subtle.deriveKey(derivation, material, { name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
}

/** The name is part of it: an entry opens in its own place only. */
const parameters = (nonce: Uint8Array<ArrayBuffer>, name: string) => ({
  name: 'AES-GCM',
  iv: nonce,
  additionalData: utf8ToBytes(name) as BufferSource,
});

export async function seal(name: string, content: string, key: string): Promise<Uint8Array> {
  const [salt, nonce] = [random(saltBytes), random(nonceBytes)];
  const data = utf8ToBytes(content) as BufferSource;
  const encrypted = await crypto.subtle.encrypt(parameters(nonce, name), await stretch(key, salt), data);
  return concatBytes(salt, nonce, new Uint8Array(encrypted));
}

export async function open(name: string, sealed: Uint8Array, key: string): Promise<string> {
  const salt = sealed.slice(0, saltBytes);
  const nonce = sealed.slice(saltBytes, saltBytes + nonceBytes);
  try {
    const data = sealed.slice(saltBytes + nonceBytes);
    const content = await crypto.subtle.decrypt(parameters(nonce, name), await stretch(key, salt), data);
    return bytesToUtf8(new Uint8Array(content));
  } catch {
    throw new Error('The key does not open this vault.');
  }
}

/** The browser keeps this key and never gives it out, so a copy of the disk alone doesn't open the database. */
async function wrappingKey(): Promise<CryptoKey> {
  const kept = disk.get('keys', wrappingKeyName);
  if (kept instanceof CryptoKey) return kept;
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  disk.put('keys', wrappingKeyName, key);
  return key;
}

export async function wrap(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const nonce = random(nonceBytes);
  const wrapped = await crypto.subtle.encrypt(parameters(nonce, wrappingKeyName), await wrappingKey(), bytes);
  return concatBytes(nonce, new Uint8Array(wrapped));
}

/** In hex. */
export async function unwrap(wrapped: Uint8Array): Promise<string> {
  const [nonce, data] = [wrapped.slice(0, nonceBytes), wrapped.slice(nonceBytes)];
  try {
    const bytes = await crypto.subtle.decrypt(parameters(nonce, wrappingKeyName), await wrappingKey(), data);
    return bytesToHex(new Uint8Array(bytes));
  } catch {
    throw new Error('Could not decrypt data: the key of the database is damaged.');
  }
}

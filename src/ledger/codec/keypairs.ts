/**
 * Keys and signatures of the ledger, for secp256k1 and ed25519. A key is hexadecimal text of 33 bytes. The first byte
 * tells the curve: "ED" for ed25519; for secp256k1 "00" in private keys, and "02" or "03" in public keys.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { decodeSeed, encodeAccountID, encodeSeed, type KeyType } from './address';
import { bytesToHex, hexToBytes, joinBytes, numberToBytes } from './bytes';
import { sha512Half } from './hashes';

export interface Keypair {
  publicKey: string;
  privateKey: string;
}

const { Fn: scalars } = secp256k1.Point;

/** Returns "ed25519" for keys of 33 bytes that begin with "ED". */
export function algorithmOf(key: string): KeyType {
  return /^ed[0-9a-f]{64}$/i.test(key) ? 'ed25519' : 'secp256k1';
}

export function generateSeed({ entropy, algorithm }: { entropy?: Uint8Array; algorithm?: KeyType } = {}): string {
  if (entropy && entropy.length < 16) throw new Error('The entropy must have at least 16 bytes.');
  return encodeSeed(entropy?.slice(0, 16) ?? randomBytes(16), algorithm ?? 'secp256k1');
}

/** Without `algorithm`, the seed itself tells which one it is for. */
export function deriveKeypair(seed: string, options: { algorithm?: string } = {}): Keypair {
  const { bytes, type } = decodeSeed(seed);
  const algorithm = options.algorithm ?? type;
  const privateKey = algorithm === 'ed25519' ? `ED${bytesToHex(sha512Half(bytes))}` : `00${secp256k1Key(bytes)}`;
  const publicKey = publicKeyOf(privateKey);
  const message = '00';
  if (!verify(message, sign(message, privateKey), publicKey)) {
    throw new Error('derived keypair did not generate verifiable signature');
  }
  return { publicKey, privateKey };
}

/** The private key of the first account that a seed has. */
function secp256k1Key(seed: Uint8Array): string {
  const root = firstScalar(seed);
  const offset = firstScalar(secp256k1.getPublicKey(root), numberToBytes(0, 4));
  return bytesToHex(scalars.toBytes(scalars.add(scalars.fromBytes(root), scalars.fromBytes(offset))));
}

/** Counts up until the hash is a valid private key. Nearly every hash is one. */
function firstScalar(...pieces: Uint8Array[]): Uint8Array {
  for (let counter = 0; ; counter++) {
    const candidate = sha512Half(...pieces, numberToBytes(counter, 4));
    if (secp256k1.utils.isValidSecretKey(candidate)) return candidate;
  }
}

export function publicKeyOf(privateKey: string): string {
  const isEd25519 = algorithmOf(privateKey) === 'ed25519';
  const secret = secretOf(privateKey);
  return isEd25519 ? `ED${bytesToHex(ed25519.getPublicKey(secret))}` : bytesToHex(secp256k1.getPublicKey(secret, true));
}

/** The 32 bytes after the first one. Errors never repeat them. */
function secretOf(privateKey: string): Uint8Array {
  if (!/^(00|ed)[0-9a-f]{64}$/i.test(privateKey)) throw new Error(invalidKey);
  const secret = hexToBytes(privateKey.slice(2));
  if (algorithmOf(privateKey) === 'secp256k1' && !secp256k1.utils.isValidSecretKey(secret)) throw new Error(invalidKey);
  return secret;
}

const invalidKey = 'The private key is invalid.';

export function deriveAddress(publicKey: string): string {
  if (!/^[0-9a-f]{66}$/i.test(publicKey)) throw new Error('The public key is invalid.');
  return encodeAccountID(ripemd160(sha256(hexToBytes(publicKey))));
}

export function signBytes(message: Uint8Array, privateKey: string): string {
  const secret = secretOf(privateKey);
  if (algorithmOf(privateKey) === 'ed25519') return bytesToHex(ed25519.sign(message, secret));
  return bytesToHex(secp256k1.sign(sha512Half(message), secret, { prehash: false, format: 'der' }));
}

/** Does the same as `signBytes`, for a message in hexadecimal. */
export const sign = (message: string, privateKey: string): string => signBytes(hexToBytes(message), privateKey);

/** Returns `false`, without an error, when the signature or the key has no valid form. */
export function verify(message: string, signature: string, publicKey: string): boolean {
  const bytes = hexToBytes(message);
  try {
    const [given, key] = [hexToBytes(signature), hexToBytes(publicKey)];
    if (algorithmOf(publicKey) === 'ed25519') return ed25519.verify(given, bytes, key.subarray(1), { zip215: false });
    return secp256k1.verify(given, sha512Half(bytes), key, { prehash: false, format: 'der' });
  } catch {
    return false;
  }
}

/** Shortens a public key of two coordinates to one. The second coordinate only tells which of two points is meant. */
export function compressed(uncompressed: string): string {
  const [x, y] = [uncompressed.slice(2, 66), uncompressed.slice(66)];
  return `${Number.parseInt(y.slice(-1), 16) % 2 === 0 ? '02' : '03'}${x}`.toUpperCase();
}

/**
 * Converts the two raw halves of a secp256k1 signature to the form that ledgers accept, which has the lower of the two
 * possible values of s.
 */
export function derSignature(raw: string): string {
  if (!/^[0-9a-f]{128}$/i.test(raw)) throw new Error('The signature has not 64 bytes in hexadecimal.');
  const { ORDER: order } = scalars;
  const [r, s] = [BigInt(`0x${raw.slice(0, 64)}`), BigInt(`0x${raw.slice(64)}`)];
  const low = s < order && order - s < s ? order - s : s;
  const body = joinBytes([derInteger(r), derInteger(low)]);
  return bytesToHex(joinBytes([Uint8Array.of(0x30, body.length), body]));
}

function derInteger(value: bigint): Uint8Array {
  const digits = value.toString(16);
  const bytes = hexToBytes(digits.padStart(digits.length + (digits.length % 2), '0'));
  // Without the zero byte, a number whose first bit is set would be negative.
  const sign = (bytes[0] ?? 0) >= 0x80 ? [0] : [];
  return Uint8Array.of(0x02, bytes.length + sign.length, ...sign, ...bytes);
}

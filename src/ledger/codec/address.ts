/**
 * Addresses and family seeds: bytes written in base58, with the ledger's own alphabet and a checksum.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { base58xrp as base58 } from '@scure/base';
import { bytesToHex, compareBytes, joinBytes } from './bytes';
import { ValueError } from './value-error';

const accountPrefix = Uint8Array.of(0);
const mainPrefix = Uint8Array.of(0x05, 0x44);
const testPrefix = Uint8Array.of(0x04, 0x93);
const seedPrefixes = { secp256k1: Uint8Array.of(0x21), ed25519: Uint8Array.of(0x01, 0xe1, 0x4b) };

const lengthOfCheckSum = 4;
const lengthOfAccountID = 20;
const lengthOfXAddress = 47;
const lengthOfSeed = 16;

export type KeyType = keyof typeof seedPrefixes;

/**
 * Caches the accounts that were converted last. A transaction names the same few again and again, and converting them
 * takes most of the time of reading or writing it.
 */
const idsByAddress = new Map<string, Uint8Array>();
const addressesById = new Map<string, string>();
const rememberedAccounts = 500;

function remember(address: string, id: Uint8Array): void {
  if (idsByAddress.size >= rememberedAccounts) {
    idsByAddress.clear();
    addressesById.clear();
  }
  idsByAddress.set(address, id);
  addressesById.set(bytesToHex(id), address);
}

export function encodeAccountID(bytes: Uint8Array): string {
  if (bytes.length !== lengthOfAccountID) throw new Error('An account id has 20 bytes.');
  const known = addressesById.get(bytesToHex(bytes));
  if (known) return known;
  const address = encode(accountPrefix, bytes);
  remember(address, bytes.slice());
  return address;
}

export function decodeAccountID(address: string): Uint8Array {
  return accountIDOf(address)?.slice() ?? fail('The address is invalid.');
}

export function isValidClassicAddress(address: unknown): address is string {
  return accountIDOf(address) !== undefined;
}

/** Remembers valid addresses only, because any other text may be a secret. */
function accountIDOf(address: unknown): Uint8Array | undefined {
  if (typeof address !== 'string') return undefined;
  const known = idsByAddress.get(address);
  if (known) return known;
  const id = decode(address, accountPrefix, lengthOfAccountID);
  if (id) remember(address, id);
  return id;
}

interface ClassicAddress {
  classicAddress: string;
  /** `false` when the address has no tag. 0 is a valid tag. */
  tag: number | false;
  test: boolean;
}

/** An X-address holds an address, a tag and whether it is meant for a test network. */
export function xAddressToClassicAddress(xAddress: string): ClassicAddress {
  return readXAddress(xAddress) ?? fail('The X-address is invalid.');
}

export function classicAddressToXAddress(address: string, tag: number | false, test: boolean): string {
  const bytes = new Uint8Array(29);
  bytes.set(decodeAccountID(address));
  if (tag !== false) {
    if (!Number.isInteger(tag) || tag < 0 || tag > 0xffff_ffff) throw new Error('The tag is invalid.');
    bytes[20] = 1;
    new DataView(bytes.buffer).setUint32(21, tag, true);
  }
  return encode(test ? testPrefix : mainPrefix, bytes);
}

export function isValidXAddress(text: unknown): text is string {
  return readXAddress(text) !== undefined;
}

export function encodeSeed(entropy: Uint8Array, type: KeyType): string {
  if (entropy.length !== lengthOfSeed) throw new Error('A family seed has 16 bytes.');
  return encode(seedPrefixes[type], entropy);
}

export function decodeSeed(seed: string): { bytes: Uint8Array; type: KeyType } {
  return readSeed(seed) ?? fail('The family seed is invalid.');
}

export function isValidSeed(seed: string): boolean {
  return readSeed(seed) !== undefined;
}

function readSeed(seed: string): { bytes: Uint8Array; type: KeyType } | undefined {
  for (const type of ['ed25519', 'secp256k1'] as const) {
    const bytes = decode(seed, seedPrefixes[type], lengthOfSeed);
    if (bytes) return { bytes, type };
  }
  return undefined;
}

function readXAddress(text: unknown): ClassicAddress | undefined {
  // Every member of a transaction is passed in here, and hardly any is an X-address: the length sorts them out quickly.
  if (typeof text !== 'string' || text.length !== lengthOfXAddress) return undefined;
  const main = decode(text, mainPrefix, 29);
  const bytes = main ?? decode(text, testPrefix, 29);
  if (!bytes) return undefined;
  const view = new DataView(bytes.buffer);
  const [hasTag, tag, rest] = [view.getUint8(20), view.getUint32(21, true), view.getUint32(25, true)];
  if (hasTag > 1 || rest !== 0 || (hasTag === 0 && tag !== 0)) return undefined;
  return { classicAddress: encodeAccountID(bytes.subarray(0, 20)), tag: hasTag === 1 && tag, test: !main };
}

function encode(prefix: Uint8Array, bytes: Uint8Array): string {
  const payload = joinBytes([prefix, bytes]);
  return base58.encode(joinBytes([payload, checkSum(payload)]));
}

/** Returns `undefined` for text that isn't such a value. Errors never repeat the text, because it may be a secret. */
function decode(text: string, prefix: Uint8Array, length: number): Uint8Array | undefined {
  let data: Uint8Array;
  try {
    data = base58.decode(text);
  } catch {
    return undefined;
  }
  const payload = data.subarray(0, -lengthOfCheckSum);
  const isOurs =
    payload.length === prefix.length + length &&
    compareBytes(payload.subarray(0, prefix.length), prefix) === 0 &&
    compareBytes(data.subarray(-lengthOfCheckSum), checkSum(payload)) === 0;
  return isOurs ? payload.slice(prefix.length) : undefined;
}

const checkSum = (payload: Uint8Array) => sha256(sha256(payload)).subarray(0, lengthOfCheckSum);

function fail(message: string): never {
  throw new ValueError(message);
}

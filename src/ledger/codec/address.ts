/**
 * Addresses and family seeds: bytes in base58 with the ledger's alphabet and a check sum.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base58xrp as base58 } from '@scure/base';
import { bytesToHex, compareBytes } from './bytes';

const accountPrefix = Uint8Array.of(0);
const mainPrefix = Uint8Array.of(0x05, 0x44);
const testPrefix = Uint8Array.of(0x04, 0x93);
const seedPrefixes = { secp256k1: Uint8Array.of(0x21), ed25519: Uint8Array.of(0x01, 0xe1, 0x4b) };

const lengthOfCheckSum = 4;
const lengthOfAccountID = 20;
const lengthOfXAddress = 47;

export type KeyType = keyof typeof seedPrefixes;

/**
 * Addresses met lately, by themselves and by their bytes. The few that a transaction or a list of them repeats would cost
 * most of the time that it takes to read or write it.
 */
const recent = new Map<string, { address: string; id: Uint8Array }>();
const recentLimit = 1000;

function remember(address: string, id: Uint8Array) {
  const account = { address, id };
  if (recent.size >= recentLimit) recent.clear();
  recent.set(address, account).set(bytesToHex(id), account);
  return account;
}

export function encodeAccountID(bytes: Uint8Array): string {
  if (bytes.length !== lengthOfAccountID) throw new Error('An account id has 20 bytes.');
  return (recent.get(bytesToHex(bytes)) ?? remember(encode(accountPrefix, bytes), bytes.slice())).address;
}

export function decodeAccountID(address: string): Uint8Array {
  return accountIDOf(address)?.slice() ?? fail('The address is invalid.');
}

export function isValidClassicAddress(address: unknown): address is string {
  return typeof address === 'string' && accountIDOf(address) !== undefined;
}

/** As `decodeAccountID`, but nothing for an invalid address, and bytes that must not be changed. */
export function accountIDOf(address: string): Uint8Array | undefined {
  const known = recent.get(address);
  if (known?.address === address) return known.id;
  const id = decode(address, accountPrefix, lengthOfAccountID);
  // Other texts aren't kept: they may be secrets.
  return id && remember(address, id).id;
}

export interface ClassicAddress {
  classicAddress: string;
  /** False when there is none: 0 is a tag. */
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
  return typeof text === 'string' && readXAddress(text) !== undefined;
}

export function encodeSeed(entropy: Uint8Array, type: KeyType): string {
  if (entropy.length !== 16) throw new Error('A family seed has 16 bytes.');
  return encode(seedPrefixes[type], entropy);
}

export function decodeSeed(seed: string): { bytes: Uint8Array; type: KeyType } {
  for (const type of ['ed25519', 'secp256k1'] as const) {
    const bytes = decode(seed, seedPrefixes[type], 16);
    if (bytes) return { bytes, type };
  }
  return fail('The family seed is invalid.');
}

function readXAddress(text: string): ClassicAddress | undefined {
  // Every member of a transaction is looked at, and hardly any is one.
  if (text.length !== lengthOfXAddress || !/^[XT]/.test(text)) return undefined;
  const main = decode(text, mainPrefix, 29);
  const bytes = main ?? decode(text, testPrefix, 29);
  if (!bytes) return undefined;
  const view = new DataView(bytes.buffer, bytes.byteOffset);
  const [hasTag, tag, rest] = [view.getUint8(20), view.getUint32(21, true), view.getUint32(25, true)];
  if (hasTag > 1 || rest !== 0 || (hasTag === 0 && tag !== 0)) return undefined;
  return { classicAddress: encodeAccountID(bytes.subarray(0, 20)), tag: hasTag === 1 && tag, test: !main };
}

function encode(prefix: Uint8Array, bytes: Uint8Array): string {
  const payload = concatBytes(prefix, bytes);
  return base58.encode(concatBytes(payload, checkSum(payload)));
}

/** Nothing when the text is no such value. What it says is never repeated in an error: it may be a secret. */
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
  throw new Error(message);
}

/**
 * Converts bytes to numbers and to hexadecimal text. The ledger writes hexadecimal in capitals.
 */
import { hexToBytes as readHex } from '@noble/hashes/utils.js';
import { ValueError } from './value-error';

const digits = new TextEncoder().encode('0123456789ABCDEF');
const decoder = new TextDecoder();

export function hexToBytes(text: string): Uint8Array {
  try {
    return readHex(text);
  } catch {
    // The error of the package would repeat the text, which may be a secret.
    throw new ValueError('The text is not hexadecimal.');
  }
}

export function bytesToHex(bytes: Uint8Array): string {
  const text = new Uint8Array(bytes.length * 2);
  for (let index = 0; index < bytes.length; index++) {
    const byte = bytes[index] as number;
    text[2 * index] = digits[byte >> 4] as number;
    text[2 * index + 1] = digits[byte & 15] as number;
  }
  return decoder.decode(text);
}

export function joinBytes(pieces: readonly Uint8Array[]): Uint8Array {
  let length = 0;
  for (const piece of pieces) length += piece.length;
  const joined = new Uint8Array(length);
  let position = 0;
  for (const piece of pieces) {
    // Most pieces have a few bytes, and for those a loop is many times faster than `set`.
    if (piece.length > 64) joined.set(piece, position);
    else for (let index = 0; index < piece.length; index++) joined[position + index] = piece[index] as number;
    position += piece.length;
  }
  return joined;
}

/** Writes a whole number, highest byte first. A negative number becomes its two's complement. */
export function numberToBytes(value: number, width: number): Uint8Array {
  const bytes = new Uint8Array(width);
  let rest = value;
  for (let index = width - 1; index >= 0; index--) {
    bytes[index] = rest;
    rest = Math.floor(rest / 256);
  }
  return bytes;
}

export function bytesToNumber(bytes: Uint8Array, start = 0, end = bytes.length): number {
  let value = 0;
  for (let index = start; index < end; index++) value = value * 256 + (bytes[index] as number);
  return value;
}

export function isZero(bytes: Uint8Array, start = 0, end = bytes.length): boolean {
  for (let index = start; index < end; index++) if (bytes[index] !== 0) return false;
  return true;
}

/** Compares byte by byte: -1, 0 or 1. */
export function compareBytes(a: Uint8Array, b: Uint8Array): number {
  for (let index = 0; index < Math.min(a.length, b.length); index++) {
    const difference = (a[index] as number) - (b[index] as number);
    if (difference !== 0) return Math.sign(difference);
  }
  return Math.sign(a.length - b.length);
}

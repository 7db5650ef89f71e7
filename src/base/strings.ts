/**
 * Converts and shortens texts, and checks values from codes, links and servers.
 */
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** Reads as many complete pairs of hexadecimal digits as there are at the beginning. */
function bytesFromHex(hex: string): Uint8Array {
  const pairs = hex.match(/^(?:[0-9a-f]{2})*/i)?.[0].match(/../g) ?? [];
  return Uint8Array.from(pairs, (pair) => Number.parseInt(pair, 16));
}

export const HexEncoding = {
  toBinary: bytesFromHex,

  toString(hex: string): string {
    return new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytesFromHex(hex));
  },

  toHex(value: string | Uint8Array): string {
    return bytesToHex(typeof value === 'string' ? utf8ToBytes(value) : value);
  },

  /** Returns the text, or the hexadecimal digits themselves if they aren't valid UTF-8. */
  toUTF8(hex: string): string {
    const text = HexEncoding.toString(hex);
    return HexEncoding.toHex(text) === hex.toLowerCase() ? text : hex;
  },
};

export const UUIDEncoding = {
  /**
   * Reads two characters at a time, including the dashes, so a UUID gives 18 bytes instead of 16. Stored passcode
   * hashes depend on this, so it must not change.
   */
  toHex(text: string): string {
    if (text.length % 2 !== 0) throw new Error('Must have an even number to convert to bytes');
    const bytes = new Uint8Array(text.length / 2);
    for (let i = 0; i < bytes.length; i += 1) {
      // A dash before a digit is read as a minus sign. The array keeps the lowest eight bits.
      bytes[i] = Number.parseInt(text.slice(2 * i, 2 * i + 2), 16) || 0;
    }
    return bytesToHex(bytes);
  },
};

/** Splits a text into what people see as letters. An emoji is a single one, and so is a flag, which has two halves. */
export const splitLetters = (text: string): string[] => text.match(/\p{RI}{2}|./gsu) ?? [];

/** Removes the middle, so that people can read both ends. */
export function Truncate(text: string, max: number): string {
  const letters = splitLetters(text);
  if (letters.length <= max) return text;
  const keep = Math.max(max - 3, 0);
  return letters.toSpliced(Math.ceil(keep / 2), letters.length - keep, '...').join('');
}

export function Capitalize(text?: string): string {
  return text ? text.charAt(0).toUpperCase() + text.slice(1) : '';
}

export const highestDestinationTag = 0xffffffff;

const patterns = {
  uuid: /^[0-9A-F]{8}-[0-9A-F]{4}-4[0-9A-F]{3}-[89AB][0-9A-F]{3}-[0-9A-F]{12}$/i,
  url: /^https:\/\/[a-zA-Z0-9][a-zA-Z0-9-.]+[a-zA-Z0-9].[a-zA-Z]{1,}[?/]{0,3}[^\r\n\t]+/,
  amount: /^(?![0.]+$)\d+(\.\d{1,15})?$/,
  hash: /^[A-F0-9]{64}$/i,
  kipletIdentifier: /^[A-Z0-9._-]+$/i,
  /** A payment pointer such as "ann$pay.example". A server returns the address for it. */
  payId: /^[^\s$/?#@:]*\$([a-z0-9-]+\.)+[a-z][a-z0-9-]*$/i,
  destinationTag: /^[+-]?\d+(?:[eE][+-]?\d+)?$/,
};

/** Each check accepts any value, but only texts can pass. */
function matches(pattern: RegExp): (value: unknown) => value is string {
  return (value): value is string => typeof value === 'string' && pattern.test(value);
}

export const StringTypeCheck = {
  isValidUUID: matches(patterns.uuid),
  isValidURL: matches(patterns.url),
  isValidAmount: matches(patterns.amount),
  isValidHash: matches(patterns.hash),
  isValidKipletIdentifier: matches(patterns.kipletIdentifier),
  isValidPayId: matches(patterns.payId),

  isValidDestinationTag(value: unknown): value is string {
    if (typeof value !== 'string' || !patterns.destinationTag.test(value)) return false;
    const tag = Number(value);
    return Number.isInteger(tag) && tag >= 0 && tag <= highestDestinationTag;
  },
};

/**
 * Returns a number that is different for different texts: the CRC-32, with a sign. It reads UTF-16 units, not bytes;
 * stored numbers depend on that.
 */
export function StringIdentifier(text: string): number {
  let register = -1;
  for (let i = 0; i < text.length; i += 1) {
    register ^= text.charCodeAt(i);
    for (let bit = 0; bit < 8; bit += 1) {
      register = register & 1 ? (register >>> 1) ^ 0xedb88320 : register >>> 1;
    }
  }
  return ~register;
}

/**
 * Currency codes, 20 bytes each. All zeros mean the native asset. A code of three characters has its place in the
 * middle; all others are written in hexadecimal.
 */
import { term } from '#/base/foreign-text';
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { hexToBytes, isZero } from '#/ledger/codec/bytes';
import { nativeAsset } from '#/ledger/codec/native-asset';
import { Hash160 } from './hash';

/** Matches a code of three characters in a text. */
export const shortCode = /[A-Za-z0-9@?!#$%^&*(){}[\]|]{3}/;
const readableCode = new RegExp(`^${shortCode.source}$`);

export class Currency extends Hash160 {
  static readonly XRP = new Currency();
  /** Kept from when the value was made, because the native asset may change later. */
  private readonly nativeCode = nativeAsset.get();

  static override from(value: unknown): Currency {
    if (value instanceof Currency) return value;
    if (typeof value !== 'string') throw new Error('Cannot construct Currency from value given');
    return new Currency(bytesOf(value));
  }

  static override fromParser(parser: BinaryParser): Currency {
    return new Currency(parser.read(Currency.width));
  }

  /** Returns the code of three characters, if the currency has one. */
  iso(): string | undefined {
    const { bytes, nativeCode } = this;
    if (isZero(bytes)) return nativeCode;
    if (!isZero(bytes, 0, 12) || !isZero(bytes, 15)) return undefined;
    const code = String.fromCharCode(bytes[12] ?? 0, bytes[13] ?? 0, bytes[14] ?? 0);
    // A token may have the letters of the native asset in this place. It must not look like the native asset.
    return code !== nativeCode && readableCode.test(code) ? code : undefined;
  }

  override toJSON(): string {
    return this.iso() ?? this.toHex();
  }
}

function bytesOf(text: string): Uint8Array {
  if (/^[0-9A-F]{40}$/.test(text)) return hexToBytes(text);
  const codes = [text.charCodeAt(0), text.charCodeAt(1), text.charCodeAt(2)];
  // Larger codes would be cut to one byte, and an unknown currency could turn into a well-known one.
  if (text.length !== 3 || codes.some((code) => code === 0 || code > 255)) {
    throw new Error(`Unsupported Currency representation: ${term(text)}`);
  }
  const bytes = new Uint8Array(Currency.width);
  if (text !== nativeAsset.get()) bytes.set(codes, 12);
  return bytes;
}

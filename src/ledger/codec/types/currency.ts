/**
 * Currency codes: 20 bytes. All zero is the native asset; three characters have a place of their own in the middle; the
 * rest is written in hexadecimal.
 */
import { term } from '#/base/foreign-text';
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { hexToBytes, isZero } from '#/ledger/codec/bytes';
import { nativeAsset } from '#/ledger/codec/native-asset';
import { Hash160 } from './hash';

const readableCode = /^[A-Za-z0-9@?!#$%^&*(){}[\]|]{3}$/;

export class Currency extends Hash160 {
  static readonly XRP = new Currency();
  /** A value keeps the name that it was made with, when the native asset is another later on. */
  private readonly nativeCode = nativeAsset.get();

  static override from(value: unknown): Currency {
    if (value instanceof Currency) return value;
    if (typeof value !== 'string') throw new Error('Cannot construct Currency from value given');
    return new Currency(bytesOf(value));
  }

  static override fromParser(parser: BinaryParser): Currency {
    return new Currency(parser.read(Currency.width));
  }

  /** The three characters that the currency goes by, if it has them. */
  iso(): string | undefined {
    const { bytes, nativeCode } = this;
    if (isZero(bytes)) return nativeCode;
    if (!isZero(bytes, 0, 12) || !isZero(bytes, 15)) return undefined;
    const code = String.fromCharCode(bytes[12] ?? 0, bytes[13] ?? 0, bytes[14] ?? 0);
    // The native asset's letters in this place are another currency, which must not pass for it.
    return code !== nativeCode && readableCode.test(code) ? code : undefined;
  }

  override toJSON(): string {
    return this.iso() ?? this.toHex();
  }
}

function bytesOf(text: string): Uint8Array {
  if (/^[0-9A-F]{40}$/.test(text)) return hexToBytes(text);
  const codes = [text.charCodeAt(0), text.charCodeAt(1), text.charCodeAt(2)];
  // Cut to one byte, a character would become another, and an unknown currency a well-known one.
  if (text.length !== 3 || codes.some((code) => code === 0 || code > 255)) {
    throw new Error(`Unsupported Currency representation: ${term(text)}`);
  }
  const bytes = new Uint8Array(Currency.width);
  if (text !== nativeAsset.get()) bytes.set(codes, 12);
  return bytes;
}

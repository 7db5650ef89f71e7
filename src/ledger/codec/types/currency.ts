/**
 * Currency codes: 20 bytes. All zero is the native asset; three characters have a place of their own in the middle; the
 * rest is written in hexadecimal.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToHex, isZero } from '#/ledger/codec/bytes';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { nativeAsset } from '#/ledger/codec/native-asset';
import { Hash160, ZERO_160 } from './hash';
import { bytesOf } from './serialized-type';

const positionOfCode = 12;
const readableCode = /^[A-Za-z0-9@?!#$%^&*(){}[\]|]{3}$/;

export function putCurrency(out: BytesList, value: unknown): void {
  if (value instanceof Currency) out.put(value.bytes);
  else if (typeof value !== 'string') throw new Error('Cannot construct Currency from value given');
  else if (value.length === 3) out.put(value === nativeAsset.get() ? ZERO_160 : standardForm(value));
  else if (/^[0-9A-F]{40}$/.test(value)) out.putHex(value);
  else throw new Error(`Unsupported Currency representation: ${value}`);
}

export function readCurrency(parser: BinaryParser): string {
  const bytes = parser.view(20);
  return codeOf(bytes) ?? bytesToHex(bytes);
}

function standardForm(code: string): Uint8Array {
  const bytes = new Uint8Array(20);
  for (let index = 0; index < 3; index++) bytes[positionOfCode + index] = code.charCodeAt(index);
  return bytes;
}

/** The three characters that a currency goes by, if it has them. */
function codeOf(bytes: Uint8Array): string | undefined {
  if (isZero(bytes)) return nativeAsset.get();
  if (!isZero(bytes.subarray(0, positionOfCode)) || !isZero(bytes.subarray(positionOfCode + 3))) return undefined;
  const code = String.fromCharCode(...bytes.subarray(positionOfCode, positionOfCode + 3));
  // The native asset's letters in this place are another currency, which must not pass for it.
  return code !== nativeAsset.get() && readableCode.test(code) ? code : undefined;
}

export class Currency extends Hash160 {
  static override readonly coder: Coder = { write: putCurrency, read: readCurrency };
  static readonly XRP = new Currency(ZERO_160);
  private readonly code = codeOf(this.bytes);

  static override from(value: unknown): Currency {
    return value instanceof Currency ? value : new Currency(bytesOf(Currency.coder, value));
  }

  static override fromParser(parser: BinaryParser): Currency {
    return new Currency(parser.read(20));
  }

  iso(): string | undefined {
    return this.code;
  }

  override toJSON(): string {
    return this.code ?? this.toHex();
  }
}

/**
 * Amounts: of the native asset in drops, of a token, or of a multi-purpose token. The first byte tells which.
 */

import { type BinaryParser, readValue } from '#/ledger/codec/binary-parser';
import { bytesToHex } from '#/ledger/codec/bytes';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { BigNumber } from '#/platform/decimal';
import { putAccount, readAccount } from './account-id';
import { putCurrency, readCurrency } from './currency';
import { Hash192, putHash } from './hash';
import { bytesOf, hasExactly, SerializedType } from './serialized-type';
import { putUint64, readUint64 } from './uint';

/** In the first byte. */
const isToken = 0x80;
const isPositive = 0x40;
const isMultiPurpose = 0x20;

/** The same in the first 64 bits. */
const [tokenBit, positiveBit] = [1n << 63n, 1n << 62n];

const maxDrops = new BigNumber('1e17');
const minDrops = new BigNumber('1e-6');

/** A token's value has up to 16 digits, and its last digit stands for a power of ten in this range. */
const precision = 16;
const [minExponent, maxExponent] = [-96, 80];
/** Added to the exponent in binary form. */
const exponentBias = 97;

const illegal = (text: unknown) => new Error(`${text} is an illegal amount`);

/** The decimals package takes more than decimals, such as "0x10". */
function toDecimal(value: unknown): BigNumber {
  const text = typeof value === 'number' ? String(value) : value;
  if (typeof text !== 'string' || !/^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d{1,9})?$/i.test(text)) {
    throw new Error('The value of the amount is no number.');
  }
  return new BigNumber(text);
}

function putDrops(out: BytesList, text: string): void {
  // Up to 17 digits are below the limit in any case.
  if (!/^\d{1,17}$/.test(text)) Amount.assertNativeAssetIsValid(text);
  out.putUint64(positiveBit | BigInt(text));
}

function putToken(out: BytesList, { value, currency, issuer }: Record<'value' | 'currency' | 'issuer', unknown>): void {
  const decimal = toDecimal(value);
  Amount.assertIouIsValid(decimal);
  out.putUint64(decimal.isZero() ? tokenBit : tokenWord(decimal));
  putCurrency(out, currency);
  putAccount(out, issuer);
}

/** Kind, sign, exponent and 16 digits in 64 bits. */
function tokenWord(value: BigNumber): bigint {
  const exponent = (value.e ?? 0) - precision + 1;
  const mantissa = BigInt(value.abs().shiftedBy(-exponent).toFixed());
  const sign = value.isPositive() ? positiveBit : 0n;
  return tokenBit | sign | (BigInt(exponent + exponentBias) << 54n) | mantissa;
}

function putMultiPurpose(out: BytesList, value: unknown, id: unknown): void {
  Amount.assertMptIsValid(value);
  out.putByte(isPositive | isMultiPurpose);
  putUint64(out, BigInt(toDecimal(value).toFixed()));
  putHash(out, id, Hash192.width);
}

function putAmount(out: BytesList, value: unknown): void {
  if (value instanceof Amount) out.put(value.bytes);
  else if (typeof value === 'string') putDrops(out, value);
  else if (hasExactly(value, ['currency', 'issuer', 'value'])) putToken(out, value);
  else if (hasExactly(value, ['mpt_issuance_id', 'value'])) putMultiPurpose(out, value.value, value.mpt_issuance_id);
  else throw new Error('Invalid type to construct an Amount');
}

function readAmount(parser: BinaryParser): unknown {
  const first = parser.peek();
  if (first & isToken)
    return { value: readTokenValue(parser), currency: readCurrency(parser), issuer: readAccount(parser) };
  const sign = first & isPositive ? '' : '-';
  if (first & isMultiPurpose) {
    parser.skip(1);
    const value = `${sign}${readUint64(parser.view(8))}`;
    return { value, mpt_issuance_id: bytesToHex(parser.view(24)) };
  }
  return `${sign}${readUint64(parser.view(8)) & (positiveBit - 1n)}`;
}

function readTokenValue(parser: BinaryParser): string {
  const word = readUint64(parser.view(8));
  const mantissa = new BigNumber((word & (2n ** 54n - 1n)).toString());
  if (mantissa.isZero()) return '0';
  const exponent = Number((word >> 54n) & 0xffn) - exponentBias;
  const value = mantissa.shiftedBy(exponent);
  Amount.assertIouIsValid(value);
  return (word & positiveBit ? value : value.negated()).toString();
}

function sizeOf(first: number): number {
  if (first & isToken) return 48;
  return first & isMultiPurpose ? 33 : 8;
}

export class Amount extends SerializedType {
  static readonly coder: Coder = { write: putAmount, read: readAmount };
  static readonly defaultAmount = new Amount(Uint8Array.of(isPositive, 0, 0, 0, 0, 0, 0, 0));

  constructor(bytes?: Uint8Array) {
    super(bytes ?? Amount.defaultAmount.bytes);
  }

  static override from(value: unknown): Amount {
    return value instanceof Amount ? value : new Amount(bytesOf(Amount.coder, value));
  }

  static override fromParser(parser: BinaryParser): Amount {
    return new Amount(parser.read(sizeOf(parser.peek())));
  }

  static assertNativeAssetIsValid(text: string): void {
    if (text.includes('.')) throw illegal(text);
    const drops = toDecimal(text);
    if (!drops.isZero() && (drops.lt(minDrops) || drops.gt(maxDrops))) throw illegal(text);
    if (!/^[+-]?\d+$/.test(text)) throw new Error('The amount is no whole number of drops.');
  }

  static assertIouIsValid(value: BigNumber): void {
    if (value.isZero()) return;
    const exponent = (value.e ?? 0) - precision + 1;
    if (value.precision() > precision || exponent > maxExponent || exponent < minExponent) {
      throw new Error('Decimal precision out of range');
    }
  }

  static assertMptIsValid(value: unknown): void {
    if (String(value).includes('.')) throw illegal(value);
    const count = toDecimal(value);
    if (count.isNegative() && !count.isZero()) throw illegal(value);
    if (count.gte('9223372036854775808')) throw illegal(value);
    if (!count.isInteger()) throw new Error('The amount is no whole number.');
  }

  isNative(): boolean {
    return sizeOf(this.bytes[0] ?? 0) === 8;
  }

  isIOU(): boolean {
    return sizeOf(this.bytes[0] ?? 0) === 48;
  }

  isMPT(): boolean {
    return sizeOf(this.bytes[0] ?? 0) === 33;
  }

  override toJSON(): unknown {
    return readValue(Amount, this.bytes);
  }
}

/**
 * Amounts of the native asset (in drops), of a token, or of a multi-purpose token. The first byte tells which.
 */
import { term } from '#/base/foreign-text';
import { BinaryParser } from '#/ledger/codec/binary-parser';
import { joinBytes } from '#/ledger/codec/bytes';
import { ValueError } from '#/ledger/codec/value-error';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { AccountID } from './account-id';
import { Currency } from './currency';
import { Hash192 } from './hash';
import { hasExactly } from './members';
import { SerializedType } from './serialized-type';
import { UInt64 } from './uint';

/** Bits of the first byte. */
const [isToken, isPositive, isMultiPurpose] = [0x80, 0x40, 0x20];
/** The same bits in the first 64. */
const [tokenBit, positiveBit] = [1n << 63n, 1n << 62n];

/**
 * 100 billion units of a million drops each.
 */
const maxDrops = 10n ** 17n;
/**
 * The largest signed 64-bit integer, although the count is written as an unsigned one.
 */
const maxMultiPurpose = 2n ** 63n - 1n;

/** A token's value has up to 16 digits. The exponent of the last one lies in this range. */
const precision = 16;
const [minExponent, maxExponent] = [-96, 80];
/** Binary exponents have this number added. They stand above the 54 bits of the digits. */
const exponentBias = 97;
/**
 * 16 digits fit, because 2^54 is about 1.8 × 10^16.
 */
const mantissaBits = 54n;
const mantissaMask = (1n << mantissaBits) - 1n;

export class Amount extends SerializedType {
  static readonly defaultAmount = new Amount(Uint8Array.of(isPositive, 0, 0, 0, 0, 0, 0, 0));

  constructor(bytes: Uint8Array = Amount.defaultAmount.bytes) {
    super(bytes);
  }

  /**
   * The shape of the value selects the kind: text means drops, and the names of an object's
   * members decide between the two kinds of token.
   */
  static override from(value: unknown): Amount {
    if (value instanceof Amount) return value;
    if (typeof value === 'string') return new Amount(nativeBytes(value));
    if (hasExactly(value, ['currency', 'issuer', 'value'])) return new Amount(tokenBytes(value));
    if (hasExactly(value, ['mpt_issuance_id', 'value'])) return new Amount(multiPurposeBytes(value));
    throw new ValueError('Invalid type to construct an Amount');
  }

  /**
   * Only peeks at the first byte, because it tells the size but also belongs to the value.
   */
  static override fromParser(parser: BinaryParser): Amount {
    return new Amount(parser.read(sizeOf(parser.peek())));
  }

  static assertNativeAssetIsValid(text: string): void {
    wholeNumber(text, maxDrops);
  }

  /**
   * Goes by the exponent of the 16th digit, not of the last one written: 1 counts as
   * 1000000000000000 × 10^-15 and has the exponent -15. Zero can't be brought into this form, so
   * it passes before the check.
   */
  static assertIouIsValid(value: BigNumber): void {
    if (value.isZero()) return;
    const exponent = exponentOf(value);
    if (value.precision() > precision || exponent > maxExponent || exponent < minExponent) {
      throw new ValueError('Decimal precision out of range');
    }
  }

  static assertMptIsValid(text: string): void {
    wholeNumber(text, maxMultiPurpose);
  }

  isNative(): boolean {
    return sizeOf(this.bytes[0]) === 8;
  }

  isIOU(): boolean {
    return sizeOf(this.bytes[0]) === 48;
  }

  isMPT(): boolean {
    return sizeOf(this.bytes[0]) === 33;
  }

  override toJSON(): unknown {
    const parser = new BinaryParser(this.bytes);
    // The sign bit has the same place in all three kinds. Tokens don't use this result, since
    // `tokenValue` takes the sign from the word.
    const sign = parser.peek() & isPositive ? '' : '-';
    if (this.isMPT()) {
      parser.skip(1);
      const value = `${sign}${parser.readType(UInt64).valueOf()}`;
      return { value, mpt_issuance_id: parser.readType(Hash192).toHex() };
    }
    // A native amount ends after these 8 bytes. A token goes on with 20 bytes for the currency and
    // 20 for the issuer.
    const word = parser.readType(UInt64).valueOf();
    if (this.isNative()) return `${sign}${word & (positiveBit - 1n)}`;
    return {
      value: tokenValue(word),
      currency: parser.readType(Currency).toJSON(),
      issuer: parser.readType(AccountID).toJSON(),
    };
  }
}

/**
 * The token bit has to be tested first: in a token, the bit 0x20 is the highest one of the
 * exponent and says nothing about the kind. An absent byte counts as 0, which gives the size of a
 * native amount.
 */
function sizeOf(first = 0): number {
  if (first & isToken) return 48;
  return first & isMultiPurpose ? 33 : 8;
}

/**
 * Sets the sign bit above the number, so '1' becomes 0x4000000000000001.
 */
function nativeBytes(text: string): Uint8Array {
  return UInt64.from(wholeNumber(text, maxDrops) | positiveBit).bytes;
}

function tokenBytes({ value, currency, issuer }: Record<'value' | 'currency' | 'issuer', unknown>): Uint8Array {
  const decimal = parseDecimal(value);
  if (!decimal) throw new ValueError('The value of the amount is no number.');
  Amount.assertIouIsValid(decimal);
  // Zero has no first digit to scale to 16 places, so it is the token bit alone, without sign or
  // exponent.
  const word = decimal.isZero() ? tokenBit : tokenWord(decimal);
  return joinBytes([UInt64.from(word).bytes, Currency.from(currency).bytes, AccountID.from(issuer).bytes]);
}

/** Packs kind, sign, exponent and 16 digits into 64 bits. */
function tokenWord(value: BigNumber): bigint {
  // For 1.5 the exponent is -15 and the mantissa 1500000000000000; the exponent is stored as -15 +
  // 97 = 82. The sign bit is set for positive values, not for negative ones.
  const exponent = exponentOf(value);
  const mantissa = BigInt(value.abs().shiftedBy(-exponent).toFixed());
  const sign = value.isPositive() ? positiveBit : 0n;
  return tokenBit | sign | (BigInt(exponent + exponentBias) << mantissaBits) | mantissa;
}

/**
 * Reverses `tokenWord`: a stored 82 gives the exponent -15 again. The 8 bits of the exponent can
 * hold -97 to 158, more than is allowed, so the range is checked on reading, too.
 */
function tokenValue(word: bigint): string {
  const exponent = Number((word >> mantissaBits) & 0xffn) - exponentBias;
  const value = new BigNumber(String(word & mantissaMask)).shiftedBy(exponent);
  Amount.assertIouIsValid(value);
  return (word & positiveBit ? value : value.negated()).toString();
}

/** The exponent of the last of 16 digits. */
const exponentOf = (value: BigNumber) => (value.e ?? 0) - precision + 1;

/**
 * The first byte is 0x40 | 0x20 = 0x60. With 8 bytes for the count and 24 for the id, that makes
 * the 33 bytes that `sizeOf` expects.
 */
function multiPurposeBytes({ value, mpt_issuance_id }: Record<'value' | 'mpt_issuance_id', unknown>): Uint8Array {
  const count = wholeNumber(String(value), maxMultiPurpose);
  const kind = Uint8Array.of(isPositive | isMultiPurpose);
  return joinBytes([kind, UInt64.from(count).bytes, Hash192.from(mpt_issuance_id).bytes]);
}

/**
 * Text that isn't a whole number turns into -1, so the range check refuses it along with real
 * negative numbers. This applies to '1.5', '1e3' and empty text, while '+5' and '007' pass as 5
 * and 7.
 */
function wholeNumber(text: string, max: bigint): bigint {
  const number = /^[+-]?\d+$/.test(text) ? BigInt(text) : -1n;
  if (number < 0n || number > max) throw new ValueError(`${term(text)} is an illegal amount`);
  return number;
}

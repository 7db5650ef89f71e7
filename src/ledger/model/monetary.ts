/**
 * Writes currency codes and amounts for people, and limits decimals to what a token can hold.
 */

import { IMITATION, quotation, readableName } from '#/base/foreign-text';
import { looksLike } from '#/base/look-alikes';
import { HexEncoding, Truncate } from '#/base/strings';
import { BigNumber } from '#/platform/decimal';

/** The number of digits in a token's amount. */
export const TOKEN_DIGITS = 16;

/** The first byte of a 20-byte code. It means that the code belongs to the shares of a pool. */
const POOL_TOKEN = '03';
const TEXT_AFTER_EIGHT_BYTES = '02';

let nativeAsset = (): string => 'XRP';

/** The code of the present network's native asset. */
export const getNativeAsset = (): string => nativeAsset();

/**
 * Sets the function that returns the code of the native asset. The network service does this, because this file can't
 * import it.
 */
export function readNativeAssetFrom(source: () => string): void {
  nativeAsset = source;
}

/** Shortens a decimal text to what a token's amount can hold. Leading zeros count as digits. */
export function ValueToIOU(value: string): string {
  if (typeof value !== 'string' || value === '') throw new Error('Value is not valid string!');
  const plain = /e/i.test(value) ? new BigNumber(value).toFixed() : value;
  const [whole = ''] = plain.split('.');
  if (whole.length > TOKEN_DIGITS) throw new Error('Amount too high to reliably slice!');

  const digits = plain.replace('.', '').replace(/0+$/, '');
  if (digits.length <= TOKEN_DIGITS) return plain;
  return plain
    .slice(0, plain.includes('.') ? TOKEN_DIGITS + 1 : TOKEN_DIGITS)
    .replace(/0+$/, '')
    .replace(/\.$/, '');
}

/**
 * Rounds to 8 decimals. A number is exact for 15 digits only, so everything that is shown or signed uses the decimal
 * text instead.
 */
export function NormalizeAmount(value: number | string): number {
  return new BigNumber(value).decimalPlaces(8, BigNumber.ROUND_HALF_UP).toNumber();
}

/**
 * Matches names that begin with a digit, and names where a digit would appear first because the script runs from right
 * to left.
 */
const beginsLikeNumber =
  /^(\P{L}|\p{Lm})*\p{N}|[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}].*\p{N}/u;

/** Matches names such as "1ST". "5 1ST" can't be read as a longer amount. */
const beginsLikeOrdinal = /^\d{1,2}(?=[a-z]+$)/i;

/**
 * Makes the name of a token safe to read. If it looks like the native asset, the result says "Fake". If it could be
 * read as a part of the amount before it, as in 5 of "000 XRP" or "OOO XRP", it gets quotation marks.
 */
export function NormalizeTokenName(name: string): string {
  const shown = readableName(name);
  const native = nativeAsset();
  if (looksLike(shown, native)) return `${IMITATION}${native}`;
  // The name was made safe by this function before.
  if (/^“[^“”]*”$|^[0-9a-f]{40}$/.test(shown)) return shown;
  const words = shown.replace(beginsLikeOrdinal, '').split(' ');
  const runsOn = beginsLikeNumber.test(words.join(' ')) || words.some((word) => looksLike(word, native));
  return runsOn ? `“${quotation(shown)}”` : shown;
}

/** Characters that can't be shown. Some codes contain numbers. */
const unreadable = /(?!\s)[\p{Cc}\ufffd]/gu;

/** Returns the readable name of a currency code or of a multi-purpose token's id. */
export function NormalizeCurrencyCode(code: unknown): string {
  if (typeof code !== 'string') return '';
  if (code === nativeAsset()) return code;
  if (/^[0-9A-F]{48}$/.test(code)) return NormalizeTokenName(Truncate(code, 10));
  if (!/^[0-9A-F]{40}$/.test(code)) return NormalizeTokenName(code);
  if (code.startsWith(POOL_TOKEN)) return `LP ${Truncate(code.slice(2), 10)}`;
  const text = HexEncoding.toString(code.startsWith(TEXT_AFTER_EIGHT_BYTES) ? code.slice(16) : code);
  // There must always be a name, because an amount without a unit looks like the native asset.
  return NormalizeTokenName(text.replace(unreadable, '')) || NormalizeTokenName(Truncate(code, 10));
}

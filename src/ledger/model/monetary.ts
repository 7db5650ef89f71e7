/**
 * How currency codes and amounts of the ledger are written for people, and how much of a decimal a token can hold.
 */

import { IMITATION, looksLike, quotation, readableName } from '#/base/foreign-text';
import { HexEncoding, Truncate } from '#/base/strings';
import { BigNumber } from '#/platform/decimal';

/** The ledger keeps no more of a token's amount. */
export const TOKEN_DIGITS = 16;

/** The first byte of a 20-byte code says what the others hold. */
const POOL_TOKEN = '03';
const TEXT_AFTER_EIGHT_BYTES = '02';

let nativeAsset = (): string => 'XRP';

/** The code of the current network's own asset. */
export const getNativeAsset = (): string => nativeAsset();

/** The network service tells here where the code of the current network's own asset is read. */
export function readNativeAssetFrom(source: () => string): void {
  nativeAsset = source;
}

/** Cuts a decimal text to what a token amount can hold. Leading zeros count as digits. */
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
 * The amount as a number of at most 8 decimals. A double holds 15 digits for certain: what is shown or signed is
 * formatted from its decimal text instead.
 */
export function NormalizeAmount(value: number | string): number {
  return new BigNumber(value).decimalPlaces(8, BigNumber.ROUND_HALF_UP).toNumber();
}

/** Digits before the first letter, or brought there by letters that run from right to left. */
const beginsLikeNumber =
  /^(\P{L}|\p{Lm})*\p{N}|[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}].*\p{N}/u;

/** No amount goes on with one or two digits and letters: 5 of "1ST" is read as it is. */
const beginsLikeOrdinal = /^\d{1,2}(?=[a-z]+$)/i;

/**
 * The name of a token, as its issuer or the backend has chosen it. One that passes itself off as the native asset says
 * "Fake". One that would run into the amount before it stands for itself: 5 of "000 XRP", or of "OOO XRP".
 */
export function NormalizeTokenName(name: string): string {
  const shown = readableName(name);
  const native = nativeAsset();
  if (looksLike(shown, native)) return `${IMITATION}${native}`;
  // It may have been here before.
  if (/^“[^“”]*”$|^[0-9a-f]{40}$/.test(shown)) return shown;
  const words = shown.replace(beginsLikeOrdinal, '').split(' ');
  const runsOn = beginsLikeNumber.test(words.join(' ')) || words.some((word) => looksLike(word, native));
  return runsOn ? `“${quotation(shown)}”` : shown;
}

/** Marks that no font has a letter for. Some codes are numbers in part. */
const unreadable = /(?!\s)[\p{Cc}\ufffd]/gu;

/** The text under which a currency code, or the id of a multi-purpose token, is shown. */
export function NormalizeCurrencyCode(code: unknown): string {
  if (typeof code !== 'string') return '';
  if (code === nativeAsset()) return code;
  if (/^[0-9A-F]{48}$/.test(code)) return NormalizeTokenName(Truncate(code, 10));
  if (!/^[0-9A-F]{40}$/.test(code)) return NormalizeTokenName(code);
  if (code.startsWith(POOL_TOKEN)) return `LP ${Truncate(code.slice(2), 10)}`;
  const text = HexEncoding.toString(code.startsWith(TEXT_AFTER_EIGHT_BYTES) ? code.slice(16) : code);
  // Without a unit, an amount reads like one of the native asset.
  return NormalizeTokenName(text.replace(unreadable, '')) || NormalizeTokenName(Truncate(code, 10));
}

/**
 * The two forms of a typed amount: as the field shows it, with the device's decimal separator, and as its owner gets
 * it, always with a point. Both stay texts from the first key to the signature, so no digit is ever rounded.
 */

import { Localize } from '#/base/localize';
import { BigNumber } from '#/platform/decimal';

export const AmountValueType = {
  /** The network's own asset, counted in millionths. */
  Native: 'Native',
  /** A token of an issuer. */
  IOU: 'IOU',
} as const;
export type AmountValueType = (typeof AmountValueType)[keyof typeof AmountValueType];

const TOKEN_DIGITS = 16;

const decimalsOf = (type?: AmountValueType): number => (type === AmountValueType.IOU ? 8 : 6);

function decimalSeparator(): string {
  return Localize.getSettings()?.separator === ',' ? ',' : '.';
}

export function format(value: string | undefined, type?: AmountValueType, fractional = true): string {
  if (!value) return '';
  const number = fractional ? withOneSeparator(plain(value)) : plain(value).replace(/\D/g, '');
  // The zero that people begin with goes as soon as a digit follows.
  if (/^0\d$/.test(number)) return number.slice(1);

  const [whole = '', fraction] = number.split('.');
  const text = fraction === undefined ? whole : `${whole || '0'}.${fraction.slice(0, decimalsOf(type))}`;
  return (type === AmountValueType.IOU ? withinTokenDigits(text) : text).replace('.', decimalSeparator());
}

export function normalize(value: string | number | undefined): string {
  if (value === undefined || value === '') return '';
  return typeof value === 'number' ? new BigNumber(value).toFixed() : value.replace(',', '.');
}

/** What the field shows after a key: a second separator is no part of a number, so that key is refused. */
export function afterTyping(text: string, shown: string, type?: AmountValueType, fractional = true): string {
  const isKey = text.length === shown.length + 1;
  const isRefused = fractional && isKey && /[.,]/.test(shown) && (text.match(/[.,]/g)?.length ?? 0) > 1;
  return isRefused ? shown : format(text, type, fractional);
}

/** An owner may pass 1e-7; without its exponent it would read as 17. */
function plain(value: string): string {
  return /^[+-]?\d+(\.\d*)?e[+-]?\d+$/i.test(value) ? new BigNumber(value).toFixed() : value;
}

/** Only the last separator divides whole and fraction. One that occurs several times groups digits (1,234,567). */
function withOneSeparator(value: string): string {
  const text = value.replace(/[^\d.,]/g, '').replace(/([.,].*?)[.,]+$/, '$1');
  const at = text.search(/[.,]\d*$/);
  if (at < 0 || text.indexOf(text.charAt(at)) < at) return text.replace(/[.,]/g, '');
  return `${text.slice(0, at).replace(/[.,]/g, '')}.${text.slice(at + 1)}`;
}

function withinTokenDigits(text: string): string {
  let kept = text;
  while (kept.replace('.', '').replace(/0+$/, '').length > TOKEN_DIGITS) kept = kept.slice(0, -1);
  return kept;
}

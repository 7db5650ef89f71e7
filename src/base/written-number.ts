/**
 * Reads numbers in the formats and scripts that people use. If a text can mean two numbers, both are returned, and
 * nothing is guessed.
 */

const latinSigns: Record<string, string> = {
  '．': '.',
  '。': '.',
  '｡': '.',
  '，': ',',
  '、': ',',
  '､': ',',
  '،': ',',
  '٬': "'",
  '’': "'",
  '＇': "'",
};

/** The digits of a script have consecutive codes, beginning with zero. */
function digitIn(digit: string): number {
  const code = digit.codePointAt(0) ?? 0;
  let value = 0;
  while (/\p{Nd}/u.test(String.fromCodePoint(code - value - 1))) value += 1;
  // Some scripts have several sets of digits, one after another.
  return value % 10;
}

export const inLatinDigits = (text: string): string => text.replace(/\p{Nd}/gu, (digit) => String(digitIn(digit)));

/** Converts digits and signs to those of a Latin keyboard, and removes invisible characters. */
export const inLatinNumerals = (text: string, separator: string): string =>
  inLatinDigits(text)
    .replace(/\p{Cf}/gu, '')
    .replace(/\s/g, ' ')
    .replaceAll('٫', separator)
    .replace(/[^\d.,]/g, (sign) => latinSigns[sign] ?? sign);

/** The longest number that a ledger can hold, in characters and with separators. Longer texts aren't read. */
export const LONGEST_NUMBER = 150;

/** Matches groups of three digits, and the Indian form, which always has commas: 12,34,567. */
const grouped = /^[1-9]\d{0,2}([ '.,])\d{3}(\1\d{3})*$|^[1-9]\d?(,\d\d)+,\d{3}$/;

function wholeIn(text: string): string | undefined {
  if (/^\d+$/.test(text)) return text;
  return grouped.test(text) ? text.replace(/\D/g, '') : undefined;
}

/** If the text ends with the separator, so does the result, because people may still be typing. */
function fractionIn(text: string, separator: string): string | undefined {
  const [before = '', after, ...more] = text.split(separator);
  if (after === undefined || more.length > 0 || !/^\d*$/.test(after)) return undefined;
  const whole = before === '' ? '0' : wholeIn(before);
  return whole && `${whole}.${after}`;
}

/**
 * Returns all numbers that a text can mean, as decimal texts with a point. `separator` is the user's own decimal
 * separator. "1,234.5" has one meaning, but "1,234" may be 1234 or 1.234. The user's own separator always marks the
 * decimals. In a text from elsewhere, it may also separate groups of digits; in a typed text (`isTyped`), it may not.
 */
export function readingsOf(text: string, separator: '.' | ',', isTyped = false): string[] {
  if (text.length > LONGEST_NUMBER) return [];
  const written = inLatinNumerals(text, separator)
    .trim()
    .replace(/^0+(?=\d)/, '');
  const own = fractionIn(written, separator);
  if (own) return [own];
  if (isTyped && written.includes(separator)) return [];
  const readings = [wholeIn(written), fractionIn(written, separator === ',' ? '.' : ',')];
  return readings.filter((reading) => reading !== undefined);
}

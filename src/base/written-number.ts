/**
 * Reads numbers that people have written, in whatever format and script. What can be read in two ways has two readings:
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

/** The digits of a script follow each other, its zero first. */
function digitIn(digit: string): number {
  const code = digit.codePointAt(0) ?? 0;
  let value = 0;
  while (/\p{Nd}/u.test(String.fromCodePoint(code - value - 1))) value += 1;
  // Some scripts have several sets, one behind the other.
  return value % 10;
}

export const inLatinDigits = (text: string): string => text.replace(/\p{Nd}/gu, (digit) => String(digitIn(digit)));

/** Digits and signs as a keyboard of the Latin script has them; nothing that can't be seen. */
export const inLatinNumerals = (text: string, separator: string): string =>
  inLatinDigits(text)
    .replace(/\p{Cf}/gu, '')
    .replace(/\s/g, ' ')
    .replaceAll('٫', separator)
    .replace(/[^\d.,]/g, (sign) => latinSigns[sign] ?? sign);

/** Letters of the longest number that the ledger can hold, in groups. What is longer isn't even looked through. */
export const LONGEST_NUMBER = 150;

/** In threes, or as in India, where only commas part them: 12,34,567. */
const grouped = /^[1-9]\d{0,2}([ '.,])\d{3}(\1\d{3})*$|^[1-9]\d?(,\d\d)+,\d{3}$/;

function wholeIn(text: string): string | undefined {
  if (/^\d+$/.test(text)) return text;
  return grouped.test(text) ? text.replace(/\D/g, '') : undefined;
}

/** A text that ends with the separator keeps its point: somebody may still be writing. */
function fractionIn(text: string, separator: string): string | undefined {
  const [before = '', after, ...more] = text.split(separator);
  if (after === undefined || more.length > 0 || !/^\d*$/.test(after)) return undefined;
  const whole = before === '' ? '0' : wholeIn(before);
  return whole && `${whole}.${after}`;
}

/**
 * All numbers, as decimal texts with a point, that a text can mean to somebody who writes with this decimal separator:
 * "1,234.5" is the same for everybody, but "1,234" may be a thousand times as much as "1.234". Their own separator is
 * always one, and what they type has no second: only a text that came from elsewhere may group digits with it.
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

/**
 * Compares names in the way that people search for them. Accents, capitals and a space after the last word make no
 * difference.
 */

/** Only for Latin, Greek and Cyrillic letters. In other scripts, a mark changes the meaning of a letter. */
const accents = /[\u0300-\u036f]/g;

/**
 * How people write small letters that aren't on their keyboard, where Unicode doesn't separate the letter from its mark.
 * The Greek sigma has another form at the end of a word. Phones write the other apostrophes by themselves.
 */
const plainForms: Record<string, string> = {
  ł: 'l',
  ø: 'o',
  đ: 'd',
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  ı: 'i',
  ð: 'd',
  þ: 'th',
  ħ: 'h',
  ς: 'σ',
  '’': "'",
  '‘': "'",
};
const specialLetters = new RegExp(Object.keys(plainForms).join('|'), 'g');

export const inPlainLetters = (text: string): string =>
  text.replace(specialLetters, (letter) => plainForms[letter] ?? letter);

/** Leaves out accents, capitals and needless spaces. */
const simplified = (text: string): string =>
  text.normalize('NFKD').replace(accents, '').normalize('NFC').toLowerCase().replace(/\s+/g, ' ').trim();

/** The common form in which names and search texts are compared. */
export const searchable = (text: string): string => inPlainLetters(simplified(text));

/**
 * The forms of a text for a search that counts wrong letters. "Meiner" has one mistake if "Meißner" is meant, although
 * two letters of "meissner" are missing.
 */
export function searchableForms(text: string): Set<string> {
  const form = simplified(text);
  return new Set([form, inPlainLetters(form)]);
}

export type Names = readonly (string | number | undefined)[];

/** Returns `true` if one of the names contains the text. */
export function isIn(names: Names, text: string): boolean {
  const wanted = searchable(text);
  return names.some((name) => name !== undefined && searchable(String(name)).includes(wanted));
}

const SHORTEST_PART_OF_IDENTIFIER = 4;

/**
 * Returns `true` if the hexadecimal identifier contains the text. It is so long that it contains many short texts by
 * chance, so only longer parts are searched in it.
 */
export const isInIdentifier = (identifier: string, text: string): boolean =>
  text.length >= SHORTEST_PART_OF_IDENTIFIER && identifier.includes(text.toUpperCase());

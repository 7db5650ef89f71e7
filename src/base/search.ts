/**
 * Compares names in the way that people search for them. Accents, capitals and a space after the last word make no
 * difference.
 */

/** Only for Latin, Greek and Cyrillic letters. In other scripts, a mark changes the meaning of a letter. */
const accents = /[\u0300-\u036f]/g;

/** The common form in which names and search texts are compared. */
export const searchable = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(accents, '')
    .normalize('NFC')
    .toLowerCase()
    // Turkish also has an i without a dot.
    .replaceAll('ı', 'i')
    .replace(/\s+/g, ' ')
    .trim();

export type Names = readonly (string | number | undefined)[];

/** Returns `true` if one of the names contains the text. */
export function isIn(names: Names, text: string): boolean {
  const wanted = searchable(text);
  return names.some((name) => name !== undefined && searchable(String(name)).includes(wanted));
}

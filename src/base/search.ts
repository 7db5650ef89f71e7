/**
 * Names as people search for them: neither the blank that a phone's keyboard leaves behind a word nor a language's own
 * letters keep them from what they mean.
 */

/** On Latin, Greek and Cyrillic letters. In other scripts a mark makes another letter. */
const accents = /[\u0300-\u036f]/g;

/** What a name and the text that is searched for have in common. */
export const searchable = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(accents, '')
    .normalize('NFC')
    .toLowerCase()
    // Turkish has an i without its dot, too.
    .replaceAll('ı', 'i')
    .replace(/\s+/g, ' ')
    .trim();

export type Names = readonly (string | number | undefined)[];

/** Whether the text stands in one of the names. */
export function isIn(names: Names, text: string): boolean {
  const wanted = searchable(text);
  return names.some((name) => name !== undefined && searchable(String(name)).includes(wanted));
}

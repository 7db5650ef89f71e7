/**
 * Makes texts of strangers safe to be shown next to the wallet's own. Afterwards they can't change the reading
 * direction, hide anything, or take more space than they should.
 */

/**
 * Invisible characters, except those that join letters or change their shape, because some scripts and emoji need them.
 */
const invisible = /(?!\u200c|\u200d|[\ufe00-\ufe0f])[\p{Default_Ignorable_Code_Point}\ufff9-\ufffc]/gu;
/** Characters that look like a space. This includes an empty Braille cell and an empty musical note. */
const blank = /(?!\n)[\p{Cc}\u2800\u{1d159}]/gu;
/**
 * More than four marks above or below one letter. No language needs them. Joiners don't count, and neither do marks that
 * stand beside the letter, as in Burmese.
 */
const towers = /((?:[\p{Mn}\p{Me}][\p{Mc}\u200c\u200d]*){4})[\p{Mn}\p{Me}][\p{M}\u200c\u200d]*/gu;
/**
 * Joiners can't be seen, and without a letter, an accent is a mere speck at best. Some fonts have blanks where Unicode has
 * no character.
 */
const visible = /[^\s\p{Mn}\p{Cn}\u200c\u200d]/u;

/** Keeps the whole text, for texts that people must read completely. */
export const readable = (text: string): string =>
  text
    .replace(/\r\n?|[\u2028\u2029]/g, '\n')
    .replace(invisible, '')
    .replace(blank, ' ')
    .replace(towers, '$1');

/** The longest text that is useful, in characters. */
export const LONGEST_TEXT = 10_000;
const LONGEST_NAME = 100;

/** Cuts off what nobody would read. */
export const readableText = (text: string): string => readable(text.slice(0, LONGEST_TEXT));

const ifVisible = (text: string): string => (visible.test(text) ? text : '');

/** Returns a single line, or "" if nothing could be seen of it. `longest` is a number of characters. */
export function readableName(text: string, longest = LONGEST_NAME): string {
  // The rest of a very long text isn't even checked.
  const name = readable(text.slice(0, 10 * longest))
    .replace(/\s+/g, ' ')
    .trim();
  if (name.length <= longest) return ifVisible(name);
  const start = ifVisible(name.slice(0, longest).replace(/[\ud800-\udbff]$/, ''));
  return start && `${start}…`;
}

/**
 * For the wallet's own sentences, including errors. It only returns the text if it looks like the name of a field, an
 * id or a number. With any other text, strangers could add sentences that look like the wallet's own.
 */
export function term(text: unknown): string {
  const found = String(text);
  return /^([\w.:-]{0,48}|[\da-f]{0,66}|[-+\d.,]{0,40}(e[-+]?\d{1,9})?)$/i.test(found) ? found : '…';
}

/** The double quotation marks of all languages, and what looks like one. */
const doubleMarks =
  '"\u00ab\u00bb\u02ba\u02dd\u02ee\u201c-\u201f\u2033\u2036\u2039\u203a\u275d\u275e\u300c-\u300f\u301d-\u301f\uff02';
/** Inside a word, they are apostrophes or, in Hebrew, the sign of an abbreviation. */
const singleMarks = "'\u2018-\u201b\u05f4\uff07";
/** These look like apostrophes, but some languages have them as letters or accents. */
const letterMarks = '\u00b4\u02b9\u02bb-\u02bd\u02c8\u02ca\u05f3\u2032\u2035';
const anyMark = `[${doubleMarks}${singleMarks}${letterMarks}]`;
/** Joiners and accents take no space of their own. */
const noSpace = '[\\p{M}\u200c\u200d]*';
const quotationMarks = new RegExp(
  [
    // Two single marks side by side look like a double one.
    `${anyMark}(?=${noSpace}${anyMark})`,
    `(?<=${anyMark}${noSpace})${anyMark}`,
    `[${doubleMarks}]`,
    `(?<!\\p{L})[${singleMarks}]`,
    `[${singleMarks}](?!\\p{L})`,
    // These accents look like quotation marks when they have no letter.
    '(?<![\\p{L}\\p{M}])[\u030b\u030e]',
  ].join('|'),
  'gu',
);

/** For a text between quotation marks. The result can't contain a closing one. */
export const quotation = (text: string, longest?: number): string =>
  // Accents that had a quotation mark between them now stand on the same letter.
  ifVisible(readable(readableName(text, longest).replace(quotationMarks, '')));

/** Shows that a text was written by somebody else. Returns "" if nothing could be seen of it. */
export function quoteAlways(text: string, longest?: number): string {
  const words = quotation(text, longest);
  return words && `“${words}”`;
}

/** Like `quoteAlways`, but a single word gets no quotation marks. */
export function quote(text: string, longest?: number): string {
  const words = quotation(text, longest);
  return words === term(words) ? words : `“${words}”`;
}

/** The beginning of the name for a token that imitates the native asset. */
export const IMITATION = 'Fake';

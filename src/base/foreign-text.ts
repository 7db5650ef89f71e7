/**
 * Texts that strangers have written, made safe to be read beside the wallet's own. They can't turn the reading direction
 * around, hide anything, or take more room than they are given.
 */

/** What can't be seen, but for the marks that join letters or choose their look: scripts and emoji need those. */
const invisible = /(?!\u200c|\u200d|[\ufe00-\ufe0f])[\p{Default_Ignorable_Code_Point}\ufff9-\ufffb]/gu;
/** Two signs of other kinds look like a blank, too: an empty cell of Braille, and an empty note. */
const blank = /(?!\n)[\p{Cc}\u2800\u{1d159}]/gu;
/** No language needs more on one letter. */
const towers = /(\p{M}{4})\p{M}+/gu;

/** All of it, for what must be read in full. */
export const readable = (text: string): string =>
  text
    .replace(/\r\n?|[\u2028\u2029]/g, '\n')
    .replace(invisible, '')
    .replace(blank, ' ')
    .replace(towers, '$1');

/** Letters of the longest texts that make sense. */
const LONGEST_TEXT = 10_000;
const LONGEST_NAME = 100;

/** As much of it as somebody would read. */
export const readableText = (text: string): string => readable(text.slice(0, LONGEST_TEXT));

/** One line. */
export function readableName(text: string): string {
  // What is too long by far isn't even looked through.
  const name = readable(text.slice(0, 10 * LONGEST_NAME))
    .replace(/\s+/g, ' ')
    .trim();
  return name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME).replace(/[\ud800-\udbff]$/, '')}…` : name;
}

/**
 * For the wallet's own sentences, errors among them: they repeat a stranger's text only if it looks like the name of a field,
 * an id or a number. With any other one, a stranger could go on in the wallet's voice.
 */
export function term(text: unknown): string {
  const found = String(text);
  return /^([\w.:-]{0,48}|[\da-f]{0,66}|[-+\d.,]{0,40}(e[-+]?\d{1,9})?)$/i.test(found) ? found : '…';
}

/** Around what is quoted, in any language. An apostrophe inside a word is none. */
const quotationMarks =
  /["\u201c-\u201f\u00ab\u00bb\u2039\u203a\u300c-\u300f\uff02]|(?<!\p{L})['\u2018-\u201b]|['\u2018-\u201b](?!\p{L})/gu;

/** For between quotation marks: it can't close them. */
export const quotation = (text: string): string => readableName(text).replace(quotationMarks, '');

/** What somebody else tells people, as such. A single word needs no marks. */
export function quote(text: string): string {
  const words = quotation(text);
  return words === term(words) ? words : `“${words}”`;
}

/** Begins the name of a token that passes itself off as the native asset. */
export const IMITATION = 'Fake';

/** What looks like a letter of the Latin script. The names of native assets are imitated with the rarest of scripts. */
const lookAlikes: Record<string, string> = {
  a: 'αаɑᴀꭺꓮⲁᗩ',
  b: 'βвь',
  c: 'сϲⲥ',
  e: 'εеⲉ',
  h: 'ηнʜꮋꓧⲏһհᕼ',
  j: 'ј',
  k: 'κкⲕ',
  l: 'ιіıi1|ӏ',
  m: 'μмⲙ',
  n: 'νпⲛ',
  o: 'οоօⲟ0',
  p: 'ρрᴘꮲꓑⲣᑭ⍴',
  r: 'ʀꭱꮢꓣгᴦⲅᖇ',
  s: 'ѕ',
  t: 'τтⲧ',
  x: 'χхꭓꓫⲭ×✕✖╳ⅹⵝ᙭ᕁᕽᚷ',
  y: 'υуγⲩ',
};

/** Where the letters in filled boxes and those of flags begin. No normal form turns them into plain ones. */
const alphabets = [0x1f150, 0x1f170, 0x1f1e6];

const latin = new Map([
  ...Object.entries(lookAlikes).flatMap(([letter, others]) => [...others].map((one) => [one, letter] as const)),
  ...alphabets.flatMap((first) =>
    [...'abcdefghijklmnopqrstuvwxyz'].map((letter, place) => [String.fromCodePoint(first + place), letter] as const),
  ),
]);

/**
 * Only what the eye reads: neither the script of the letters nor signs around and on them make another name. Without letters,
 * the signs are the name, whatever their colour or form.
 */
function skeleton(text: string): string {
  const letters = [...readable(text).normalize('NFKD').toLowerCase()]
    .map((letter) => latin.get(letter) ?? letter)
    .join('');
  return letters.replace(/[^\p{L}\p{N}]/gu, '') || letters.replace(/[\s\p{M}\p{Cf}\p{Emoji_Modifier}]/gu, '');
}

export function looksLike(name: string, other: string): boolean {
  const letters = skeleton(name);
  return letters !== '' && letters === skeleton(other);
}

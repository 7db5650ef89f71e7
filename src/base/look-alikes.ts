/**
 * Finds names that people would take for another name, or for an address.
 */
import { readable } from './foreign-text';

/**
 * Letters of other scripts that look like Latin ones, small or as capitals. A capital only has a place of its own if its
 * small form looks like another letter, as with the Greek Ν and ν. The names of native assets are imitated with very
 * rare scripts.
 */
const lookAlikes: Record<string, string> = {
  a: 'αаɑᴀꭺꓮⲁᗩ',
  b: 'βвьʙᏼꓐƀɓƃᏏᑲᗷ',
  c: 'сςⲥᴄꮯꓚϹҫȼ',
  d: 'ԁđᴅꭰꓓꓒÐɖɗժᑯᗪ',
  e: 'εеєҽⲉᴇꭼꓰɇҿ℮',
  f: 'ƒꜰꓝϝքſᖴ',
  g: 'ɡցԍɢꮐꓖǥɠᏳ',
  h: 'ΗнʜꮋꓧⲏһհᕼħɦңӈӊᏂ',
  j: 'јϳᴊꭻꓙɉᒍ',
  k: 'κкⲕᴋꮶꓗƙқҟⱪᛕ',
  l: 'ιіıi1|ӏɪłʟꮮꓲꓡוןاɨɩꭵƗǀƚɫɭᒪⵏ',
  m: 'Μмⲙᴍꮇꓟɱϻӎᗰ',
  n: 'Νηпոռⲛɴꓠɲƞɳ',
  o: 'οоօⲟᴏøꓳס0σѳөɵⵔ',
  p: 'ρрᴘꮲꓑⲣᑭ⍴ƥᵽ',
  q: 'ԛգզʠ',
  r: 'ʀꭱꮢꓣгᴦⲅᖇɍɼɽꭇ',
  s: 'ѕꜱՏꮪꓢʂƽᏕ',
  t: 'τтⲧᴛŧꭲꓔƭʈⱦҭ',
  u: 'υμսʋᴜꓴʉᑌꭒ',
  v: 'νѵᴠꮩꓦⱱᐯ',
  w: 'ωԝѡաɯᴡꮃꓪѽᏔ',
  x: 'χхꭓꓫⲭ×✕✖╳ⅹⵝ᙭ᕁᕽᚷҳ',
  y: 'ΥуүγʏⲩꭹꓬƴɏɣұყᎽ',
  z: 'ζᴢꮓꓜƶȥʐ',
};

/**
 * The first codes of three alphabets: letters in filled boxes and letters of flags. Unicode doesn't convert them to
 * plain letters.
 */
const alphabets = [0x1f150, 0x1f170, 0x1f1e6];

const latin = new Map([
  ...Object.entries(lookAlikes).flatMap(([letter, others]) => [...others].map((one) => [one, letter] as const)),
  ...alphabets.flatMap((first) =>
    [...'abcdefghijklmnopqrstuvwxyz'].map((letter, place) => [String.fromCodePoint(first + place), letter] as const),
  ),
]);

/** Splits accents from their letters, and converts letters in fancy forms to plain ones. */
const plain = (text: string): string => readable(text).normalize('NFKD');

/** The letters and digits alone. If there are none, the signs themselves count, whatever their colour or shape. */
const essence = (text: string): string =>
  text.replace(/[^\p{L}\p{N}]/gu, '') || text.replace(/[\s\p{M}\p{Cf}\p{Emoji_Modifier}]/gu, '');

/** Returns the Latin letter that people see, in small form. Others stay as they are, but small. */
function seen(letter: string): string {
  const small = letter.toLowerCase();
  return latin.get(letter) ?? latin.get(small) ?? small;
}

/** A name is compared with all contacts, for each row of a list, so results are kept. */
const skeletons = new Map<string, string>();
const MOST_SKELETONS = 10_000;

/** Reduces a text to what people see, whatever the script of its letters. */
function skeleton(text: string): string {
  const known = skeletons.get(text);
  if (known !== undefined) return known;
  // Some letters look like another one until Unicode converts them, as the Greek Ϲ, which becomes Σ.
  const unconverted = [...text].map((letter) => latin.get(letter) ?? letter).join('');
  const letters = essence([...plain(unconverted)].map(seen).join(''))
    .replaceAll('vv', 'w')
    .replaceAll('rn', 'm');
  if (skeletons.size >= MOST_SKELETONS) skeletons.clear();
  skeletons.set(text, letters);
  return letters;
}

export function looksLike(name: string, other: string): boolean {
  const letters = skeleton(name);
  return letters !== '' && letters === skeleton(other);
}

/** Capitals, accents and signs make no difference. */
export const hasSameLetters = (name: string, other: string): boolean =>
  essence(plain(name).toLowerCase()) === essence(plain(other).toLowerCase());

/** The number of letters at each end of an address by which people recognise it. */
const RECOGNISED = 5;

/** `true` if the name has the beginning or the end of this address. */
export function showsAddress(name: string, address: string): boolean {
  const letters = skeleton(name);
  return [address.slice(0, RECOGNISED), address.slice(-RECOGNISED)].some((end) => letters.includes(skeleton(end)));
}

/**
 * Matches a digit or a capital inside a word, and a small letter after a digit. An address has many of these, even if it
 * is split into groups, and a name has few.
 */
const joints = /(?<=[a-z\d])[A-Z]|(?<=[A-Za-z])\d|(?<=\d)[a-z]/g;
const MOST_JOINTS_OF_NAMES = 2;

/** Matches everything from the first word that begins like an address. Only a long word can begin with a capital. */
const fromAddress = /(?<![A-Za-z\d])(?:r|[RXT](?=[A-Za-z\d]{24})).*/;
/** Matches an address without its middle or its end, such as "rN7…x2" or "rN7…". */
const shortened = /(?<![A-Za-z\d])[rRXT][A-Za-z\d]* ?(?:[.·•*_~-]{2,}|⋯) ?[A-Za-z\d]*/;

/** `true` if a part of the name looks like an address, whole or shortened. */
export function looksLikeAddress(name: string): boolean {
  const text = [...plain(name)]
    .map((letter) => {
      if (letter < '\u0080') return letter;
      return letter === letter.toLowerCase() ? seen(letter) : seen(letter).toUpperCase();
    })
    .join('');
  const countJoints = (pattern: RegExp) => text.match(pattern)?.[0].match(joints)?.length ?? 0;
  return countJoints(fromAddress) > MOST_JOINTS_OF_NAMES || countJoints(shortened) > 0;
}

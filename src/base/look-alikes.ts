/**
 * Finds names that people would take for another name, or for an address.
 */
import { readable } from './foreign-text';
import { inPlainLetters } from './search';

/**
 * Each group has a letter and those that look like it, small or as capitals, unless Unicode converts them. A capital only
 * has a place of its own if its small form looks like another letter, as with the Greek Ν and ν. The last group has the
 * marks of Japanese consonants.
 */
const groups = `
  aαаɑᴀꭺꓮⲁᗩᗅ⍺𐊠𖽀🅐🅰🇦
  b8βвьʙᏼꓐƀɓƃᏏᑲᗷƅᖯꞵ𐊂𐊡𐌁🅑🅱🇧
  cсςⲥᴄꮯꓚϹҫȼ𐊢𐌂𐐽𐔜𑣩𑣲🝌🅒🅲🇨
  dԁđᴅꭰꓓꓒÐɖɗժᑯᗪꮷᗞ🅓🅳🇩
  eεеєҽⲉᴇꭼꓰɇҿ℮⋿ⴹꬲ𐊆𑣆𑣎🅔🅴🇪
  fƒꜰꓝϝքſᖴẝꞙꬵ𐊇𐊥𐔥𑣂𝈓🅕🅵🇫
  gɡցԍɢꮐꓖǥɠᏳƍᶃ🅖🅶🇬
  hΗнʜꮋꓧⲏһհᕼħɦңӈӊᏂ𐋏🅗🅷🇭
  jјϳᴊꭻꓙɉᒍʝ🅙🅹🇯
  kκкⲕᴋꮶꓗƙқҟⱪᛕ𐔘🅚🅺🇰
  lιіıi1|ӏɪłʟꮮꓲꓡוןاɨɩꭵƗǀƚɫɭᒪⵏߊᛁ∣⍳⏽ⲓⳑꙇ￨𐊊𐌉𐌠𐑃𐔦𑣃𑣒𖼖𖼨𝈪𞣇🅘🅸🇮🅛🅻🇱
  mΜмⲙᴍꮇꓟɱϻӎᗰᛖ𐊰𐌑𑜀𑣣🅜🅼🇲
  nΝηпոռⲛɴꓠɲƞɳ𐔓🅝🅽🇳
  oοоօⲟᴏøꓳס0σѳөɵⵔ߀०০੦૦ଠ୦௦౦೦ഠ൦๐໐ဝ၀ჿዐᴑ〇ꬽ𐊒𐊫𐐬𐓪𐔖𑓐𑣕𑣈𑣗𑣠🅞🅾🇴
  pρрᴘꮲꓑⲣᑭ⍴ƥᵽ𐊕🅟🅿🇵
  qԛգզʠⵕ🅠🆀🇶
  rΓґɾᵲꞧʀꭱꮢꓣгᴦⲅᖇɍɼɽꭇꭈꮁ𐓜𖼵𝈖🅡🆁🇷
  s5ѕꜱՏꮪꓢʂƽᏕ𐊖𐑈𑣁𖼺🅢🆂🇸
  tτтⲧᴛŧꭲꓔƭʈⱦҭ⊤⟙𐊗𐊱𐌕𖼊🝨🅣🆃🇹
  uυμսʋᴜꓴʉᑌꭒሀ∪⋃ꞟꭎ𐓶𑣘𖽂🅤🆄🇺
  vνѵᴠꮩꓦⱱᐯ∨⋁ⴸꛟ𐔝𑜆𑣀𖼈𝈍🅥🆅🇻
  wωԝѡաɯᴡꮃꓪѽᏔ𑜊𑜎𑜏𑣦𑣯🅦🆆🇼
  xχхꭓꓫⲭ×✕✖╳ⅹⵝ᙭ᕁᕽᚷҳ⤫⤬⨯𐊐𐊴𐌗𐌢𐔧𑣬🅧🆇🇽
  yΥуүγʏⲩꭹꓬƴɏɣұყᎽᶌỿꭚ𐊲𑣜𖽃🅨🆈🇾
  z2ζᴢꮓꓜƶȥʐ𐋵𑣉𑣄𑣥🅩🆉🇿
  یيى کكڪ هہەھ ةۃ 口ロ 二ニ 工エ 力カ 夕タ 卜ト 八ハ 一ー へヘ
  \u3099\u309a
`;

/** The letter by which each of its look-alikes is replaced. */
const original = new Map(
  groups.split(/\s+/).flatMap(([letter = '', ...others]) => others.map((other) => [other, letter] as const)),
);

/**
 * `true` for a vowel. Many Asian scripts write them as marks, so another mark is another name. Unicode gives each of these
 * scripts 128 characters, and begins with dots that only colour the sound. On a letter of another script, the mark is a
 * mere speck. The vowels of Hebrew and Arabic, which come first, needn't be written.
 */
function isVowel(mark: string, letter: string): boolean {
  const [code = 0, base = 0] = [mark.codePointAt(0), letter.codePointAt(0)];
  const isOwn = Math.floor(code / 128) === Math.floor(base / 128);
  return isOwn && code % 128 > 3 && code >= 0x900 && /\p{Alphabetic}/u.test(mark);
}

/** `true` if the mark and the Japanese letter together are another letter. */
const isVoiced = (mark: string, letter: string): boolean => /^[ぁ-ゖァ-ヺ]$/.test((letter + mark).normalize());

/** Converts letters in fancy forms to plain ones, and leaves out accents. */
function plain(text: string): string {
  const signs = [...readable(text).replace(/\p{Cf}/gu, '')];
  // Some letters look like another one until Unicode converts them, as the Greek Ϲ, which becomes Σ.
  const converted = signs.map((sign) => (original.has(sign) ? sign : sign.normalize('NFKD'))).join('');
  return converted.replace(/(\P{M}?)(\p{M}+)/gu, (_, letter: string, marks: string) => {
    // A second mark of the same kind only covers the first one.
    const kept = [...new Set(marks)].filter((mark) => isVowel(mark, letter) || isVoiced(mark, letter));
    return letter + kept.join('');
  });
}

/**
 * The letters and digits alone, without letters that look like signs, such as "ʼ". If there are none, the signs themselves
 * count, whatever their colour or shape.
 */
const essence = (text: string): string =>
  text.replace(/[^\p{LC}\p{Lo}\p{M}\p{N}々]/gu, '') || text.replace(/[\s\p{Emoji_Modifier}]/gu, '');

/** Returns the letter that people see, in small form. */
function seen(letter: string): string {
  const small = letter.toLowerCase();
  return original.get(letter) ?? original.get(small) ?? small;
}

/** A name is compared with all contacts, for each row of a list, so results are kept. */
const skeletons = new Map<string, string>();
const MOST_SKELETONS = 10_000;

/** Reduces a text to what people see, whatever the script of its letters. */
function skeleton(text: string): string {
  const known = skeletons.get(text);
  if (known !== undefined) return known;
  // This comes after `seen`, because "ς" looks like a "c", although it is written as "σ".
  const letters = inPlainLetters(essence([...plain(text)].map(seen).join('')))
    .replaceAll('vv', 'w')
    .replaceAll('rn', 'm');
  if (skeletons.size >= MOST_SKELETONS) skeletons.clear();
  skeletons.set(text, letters);
  return letters;
}

const isSame = (name: string, other: string): boolean => skeleton(name) !== '' && skeleton(name) === skeleton(other);

/** Only a small "c" looks like a "d" together with the next letter. */
const joined = (text: string): string => text.replace(/c[lI|]/g, 'd');

export const looksLike = (name: string, other: string): boolean =>
  isSame(name, other) ||
  isSame(joined(name), joined(other)) ||
  // A Greek capital and its small letter may look like two others.
  isSame(name.toLowerCase(), other.toLowerCase());

const written = (text: string): string => inPlainLetters(essence(plain(text).toLowerCase()));

/** Capitals, accents and signs make no difference, and neither does "ss" for "ß". */
export const hasSameLetters = (name: string, other: string): boolean => written(name) === written(other);

/** `true` if people would read `part` somewhere in the name. */
export const holds = (name: string, part: string): boolean => skeleton(name).includes(skeleton(part));

/** The number of letters at each end of an address by which people recognise it. */
const RECOGNISED = 5;

/** `true` if the name has the beginning or the end of this address. The first letter is the same in all addresses. */
export function showsAddress(name: string, address: string): boolean {
  const ends = [address.slice(0, RECOGNISED), address.slice(1, RECOGNISED + 1), address.slice(-RECOGNISED)];
  return ends.some((end) => holds(name, end));
}

/**
 * Matches a digit or a capital inside a word, and a small letter after a digit. An address has many of these, in nearly
 * every group if it is split. A name has few, as in "rent4you GmbH".
 */
const joints = /(?<=[a-z\d])[A-Z]|(?<=[A-Za-z])\d|(?<=\d)[a-z]/g;
const MOST_JOINTS_OF_WORDS = 2;
const MOST_WORDS_WITH_JOINTS = 2;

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
  const countJoints = (part = '') => part.match(joints)?.length ?? 0;
  const [candidate = ''] = text.match(fromAddress) ?? [];
  const counts = candidate.split(/[^A-Za-z\d]+/).map(countJoints);
  return (
    counts.some((count) => count > MOST_JOINTS_OF_WORDS) ||
    counts.filter(Boolean).length > MOST_WORDS_WITH_JOINTS ||
    countJoints(text.match(shortened)?.[0]) > 0
  );
}

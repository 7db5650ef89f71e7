/**
 * Finds names that people would take for another name, or for an address.
 */
import { readable } from './foreign-text';

/**
 * Each group has a letter and those that look like it, small or as capitals, unless Unicode converts them. A capital only
 * has a place of its own if its small form looks like another letter, as with the Greek Ν and ν.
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
`;

/** The letter by which each of its look-alikes is replaced. */
const original = new Map(
  groups.split(/\s+/).flatMap(([letter = '', ...others]) => others.map((other) => [other, letter] as const)),
);

/** Splits accents from their letters, and converts letters in fancy forms to plain ones. */
const plain = (text: string): string => readable(text).normalize('NFKD');

/** The letters and digits alone. If there are none, the signs themselves count, whatever their colour or shape. */
const essence = (text: string): string =>
  text.replace(/[^\p{L}\p{N}]/gu, '') || text.replace(/[\s\p{M}\p{Cf}\p{Emoji_Modifier}]/gu, '');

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
  // Some letters look like another one until Unicode converts them, as the Greek Ϲ, which becomes Σ.
  const unconverted = [...text].map((letter) => original.get(letter) ?? letter).join('');
  const letters = essence([...plain(unconverted)].map(seen).join(''))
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
  isSame(name, other) || isSame(joined(name), joined(other));

/** Capitals, accents and signs make no difference. */
export const hasSameLetters = (name: string, other: string): boolean =>
  essence(plain(name).toLowerCase()) === essence(plain(other).toLowerCase());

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

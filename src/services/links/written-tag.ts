/**
 * Finds the destination tag that people and deposit pages write beside an address. With a wrong tag, or without one,
 * the money goes to somebody else. If it isn't clear that a number is the tag, people are asked.
 */
import { highestDestinationTag } from '#/base/strings';
import { inLatinDigits } from '#/base/written-number';

export interface WrittenTag {
  /** All tags in the text, as digits. If they differ, the text contradicts itself. */
  tags: string[];
  /** A number that may be the tag, or "" if there are several. People are asked about it. */
  doubtfulTag?: string;
}

/** In German, "Tag" also means "day", as in "Guten Tag". */
const day = '(?<=(?:guten|jeden|einen|pro|je|am|ab) )tag';
/** These are only matched as whole words, or after a word for the recipient: "Montag 12" has no tag. */
const shortWords =
  `(?!${day})d?tag|dt|m[eé]mo|balise|tegi?|lebo|žymė|atzīme|oznaka|thẻ|т[еэ]г|тегі|таг|мемо|метка|ознака|ה?תג|ה?תווית|(?:ال)?وسم|` +
  '(?:ال)?علامة|ٽيگ|ٹیگ|टैग|टॅग|ট্যাগ|ટૅગ|ટેગ|ਟੈਗ|ಟ್ಯಾಗ್|ടാഗ്|டேக்|ట్యాగ్|ტეგი';
/** These are also matched at the end of a longer word. */
const longWords =
  'tagg|etiket[ai]?|etiqueta|etichett?[aă]|[eé]tiquette|etykieta|znacznik|štít[eo]k|märgis|tunniste|címke|ετικέτα|タグ|' +
  'メモ|标签|標籤|标记|標記|태그|메모';
/** After one of these, the word certainly means a destination tag. */
const recipients =
  'dest(?:ination)?s?\\.?|destinasjons|deposit|ziel|bestimmungs|bestemmings|empfänger|saaja|helmuga|kohde|odredišna|ciljna|' +
  'cieľový|cél|gavėjo|saņēmēja|hedef|oluvchi|алушы|მიმღების|宛先|目标|目標|目的地|목적지|데스티네이션|ডেস্টিনেশন|ડેસ્ટિનેશન|' +
  'डेस्टिनेशन|ಡೆಸ್ಟಿನೇಶನ್|ഡെസ്റ്റിനേഷൻ|ਡੈਸਟੀਨੇਸ਼ਨ|டெஸ்டினேஷன்|డెస్టినేషన్|ڈیسٹینیشن|ڊيسٽينيشن';
/** The same is true before one of these, as in "Tag de destino" and "Memo ID". */
const ofRecipient =
  'dt|id|(?:(?:d[eio]l?|ng|ya|на) )?(?:destin\\p{L}+|mpokeaji|получателя)|docelow[ya]|tujuan|đích|назначения|призначення|' +
  'примаоца|προορισμού|الوجهة|יעד';
/** These may follow the word, too, but not a word for an origin or a price. */
const additions = 'n[or]\\.?|number|d[eio]l? (?!ori|pre|pri)\\p{L}+';
/** After one of these, it is the tag of the sender. */
const senders =
  'source|sender|quell|absender|käll|kaynak|izvorna|yuboruvchi|жіберуші|გამგზავნის|ソース|소스|来源|來源|সোর্স|સોર્સ|सोर्स|ಸೋರ್ಸ್|' +
  'സോഴ്സ്|ਸੋਰਸ|سورس|சோர்ஸ்|సోర్స్';
const is = 'is|ist|est|es|[eèé]|er|är|jest|は|是|为|為|은|는';
/** Marks may follow the number before its line ends: "777.", "(777)", "*777*". In JSON, the next member may follow. */
const lineEnd = `[\\s.,;!)\\]}"'“”’»*_\`。」]*$|"?,\\s*"`;

const inWord = '[\\p{L}\\p{M}]';
const owner = `(?<!${inWord})(?:${recipients})[ _-]?`;
const shortWord = `(?:${owner}|(?<!${inWord}))(?:${shortWords})(?!${inWord})`;
const word = `(?<!(?:${senders})[ _-]?)(?:${shortWord}|(?:${owner})?(?:${longWords}))`;
/** Some people use the name that the tag has on other networks. */
const wordForTag = new RegExp(`${word}|(?:extra|payment) ?id(?!${inWord})`, 'iu');
/**
 * Matches the word, what stands between it and the number, the number, and the end of its line, if nothing else follows.
 * A part of a longer number doesn't match.
 */
const namedNumber = new RegExp(
  `${word}(?:[ -](?:${ofRecipient}|${additions})(?!${inWord}))?(?: ?\\([^)\\d\\n]{0,40}\\))?` +
    `((?: ?(?:${is}))?[\\s:="'“”\`#()*_–—-]*)(\\d+)(?![\\d\\p{Script=Latin}]|.\\d)(?=(${lineEnd})|)`,
  'gimu',
);
const wholeCaption = new RegExp(`^(?:${recipients})|[ -](?:${ofRecipient})(?!${inWord})`, 'iu');

const normalized = (text: string) =>
  inLatinDigits(text.normalize('NFKC').replace(/\p{Cf}/gu, '')).replace(/\r\n?/g, '\n');

interface NamedNumber {
  digits: string;
  /** `false` if people may mean something else: "Tag 3 friends", "Price tag: 500". */
  isSure: boolean;
}

/**
 * Finds the numbers after a word for a tag. A tag closes its line: if anything follows, the number may be a price, a
 * date or a tag that isn't valid any more.
 */
function findNamed(text: string): NamedNumber[] {
  return [...text.matchAll(namedNumber)].flatMap((match) => {
    const [named, gap = '', digits = '', end] = match;
    const closesLine = end !== undefined;
    // On the next line, any other number may follow: "Schönen Tag\n25 XRP an …".
    if (gap.includes('\n') && !closesLine) return [];
    // A colon, a line break or "is" makes the word a caption. Without them, it may be a day: "Tag 3".
    const isCaption = /[:=\n\p{L}]/u.test(gap);
    // After another word, a long number is a tag ("XRP tag: 104567890"), but a short one may be a price or a day.
    const mayBeOther = digits.length < 6 && /[\p{L}\p{M}] ?$/u.test(text.slice(0, match.index).slice(-2));
    const isSure = closesLine && (wholeCaption.test(named) || (isCaption && !mayBeOther));
    return { digits, isSure };
  });
}

/** Matches a number right after the address. A plus with ten or more digits is a telephone number. */
const besideAddress = /^(?!\s*\+\d{10})(?:\?(?=\d)|[ \t:;,/#+-]*)((?!0\d)\d+)[ \t]*$/m;

/**
 * Matches an address of another network, as deposit pages list them. The text after it may contain that address's own
 * tag.
 */
const otherAddress = /(?<![\p{L}\d])(?=\d*[a-z])(?=[a-z]*\d)[a-z\d]{25,}(?![\p{L}\d])/iu;

/** The word for the tag and the number may be on different lines. */
function mayHoldTag(text: string): boolean {
  const lines = text.split('\n');
  const isListed = lines.some((line) => /^\s*\d+\s*$/.test(line));
  return lines.some((line) => wordForTag.test(line) && (isListed || /\d/.test(line)));
}

/** Takes the text before and after the address, and the tags that are already known from elsewhere. */
export function readWrittenTag(textBefore: string, textBehind: string, given: string[] = []): WrittenTag {
  const [front, behind] = [normalized(textBefore), normalized(textBehind)];
  const [nearest = '', ...farther] = behind.split(otherAddress);
  const back = [nearest, ...farther].join('\n');
  const [line = '', ...linesBelow] = back.split('\n');
  const isPossible = (digits?: string) => digits !== undefined && Number(digits) <= highestDestinationTag;

  const named = findNamed(otherAddress.test(front) ? nearest : `${front}\n${nearest}`);
  const beside = besideAddress.exec(line)?.[1];
  // The number must be alone on its line. If there is a caption above it, the caption decides.
  const below = line.trim() ? undefined : besideAddress.exec(linesBelow.find((other) => other.trim()) ?? '')?.[1];
  const above = /^\s*((?!0\d)\d+)[ \t]*\n\s*$/.exec(front)?.[1];
  const bare = [beside, ...(named.length > 0 ? [] : [below, above])].find(isPossible);
  const tags = [...given, ...named.flatMap(({ digits, isSure }) => (isSure ? digits : [])), ...(bare ? [bare] : [])];
  const known = new Set(tags.map(Number));
  const others = named.flatMap(({ digits }) => (known.has(Number(digits)) ? [] : digits));
  if (tags.length > 0 && others.length === 0) return { tags };
  if (named.length > 0) {
    // What the address itself or a parameter says comes before the numbers in the text around it.
    const [only, ...more] = new Set(given.length > 0 ? given : [...tags, ...others]);
    return { tags: [], doubtfulTag: more.length === 0 && isPossible(only) ? only : '' };
  }

  // A field with a single line has replaced the line break after the number by a space.
  const all = /^\s*\d+\s*$/.test(front) ? `${back}\n${front.trim()}` : back;
  const numbers = all.match(/(?<![\p{Script=Latin}\d])\d+/gu) ?? [];
  if (numbers.length === 0 && !mayHoldTag(front)) return { tags: [] };
  const atEnd = /(?<![+\d.,])\d+$/m.exec(all)?.[0];
  return { tags: [], doubtfulTag: numbers.length === 1 && atEnd && isPossible(atEnd) ? atEnd : '' };
}

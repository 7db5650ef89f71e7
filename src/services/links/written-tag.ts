/**
 * Finds the tag that people and deposit pages write beside an address. With a wrong one, or without it, the money is
 * somebody else's: a number that doesn't say what it is has to be asked about.
 */
import { highestDestinationTag } from '#/base/strings';
import { inLatinDigits } from '#/base/written-number';

export interface WrittenTag {
  /** In digits. Where they differ, the text contradicts itself. */
  tags: string[];
  /** A number that may be the tag, or "" when it is one of several. */
  doubtfulTag?: string;
}

/** The German word for a day looks the same: "Guten Tag". */
const day = '(?<=(?:guten|jeden|einen|pro|am|ab) )tag';
/** These stand alone, or behind a word for the recipient: "Montag 12" is no tag. */
const shortWords =
  `(?!${day})d?tag|dt|m[eé]mo|balise|tegi?|lebo|žymė|atzīme|oznaka|thẻ|т[еэ]г|тегі|таг|мемо|метка|ознака|תג|תווית|وسم|` +
  'علامة|ٽيگ|ٹیگ|टैग|टॅग|ট্যাগ|ટૅગ|ટેગ|ਟੈਗ|ಟ್ಯಾಗ್|ടാഗ്|டேக்|ట్యాగ్|ტეგი';
const recipients = 'dest(?:ination)?s?|destinasjons|deposit|ziel|bestimmungs|bestemmings|empfänger';
/** These end longer words, too. */
const longWords =
  'tagg|etiket[ai]?|etiqueta|etichett?[aă]|[eé]tiquette|etykieta|znacznik|štít[eo]k|märgis|tunniste|címke|ετικέτα|タグ|' +
  'メモ|标签|標籤|标记|標記|태그|메모';
/** What may follow, such as "Tag de destino" and "Memo ID". */
const additions =
  'dt|id|destin\\p{L}+|n[or]\\.?|number|(?:d[eio]l?|ng|ya|на) (?!ori|под)\\p{L}+|docelow[ya]|tujuan|đích|destinasyon|' +
  'назначения|призначення|примаоца|προορισμού|الوجهة|יעד';
/** With one of these before the word, or an origin behind it, the tag is that of the sender. */
const senders =
  'source|sender|quell|absender|käll|kaynak|izvorna|yuboruvchi|жіберуші|გამგზავნის|ソース|소스|来源|來源|সোর্স|સોર્સ|सोर्स|ಸೋರ್ಸ್|' +
  'സോഴ്സ്|ਸੋਰਸ|سورس|சோர்ஸ்|సోర్స్';
const is = 'is|ist|est|es|[eèé]|er|är|jest|は|是|为|為|은|는';

const inWord = '[\\p{L}\\p{M}]';
const word = `(?<!(?:${senders})[ _-]?)(?:(?<!${inWord})(?:(?:${recipients})[ _-]?)?(?:${shortWords})(?!${inWord})|${longWords})`;
const wordForTag = new RegExp(word, 'iu');
/** With what stands between the word and the number, and behind it. A part of a longer number is none. */
const namedNumber = new RegExp(
  `${word}(?:[ -](?:${additions})(?!${inWord}))?(?: ?\\([^)\\d\\n]{0,40}\\))?(?: ?(?:${is}))?([\\s:="'“”\`#()*_–—-]*)(\\d+)` +
    "(?![\\d\\p{Script=Latin}]|[ .,'’/-]\\d)(?=(.{0,20}))",
  'giu',
);

const normalized = (text: string) =>
  inLatinDigits(text.normalize('NFKC').replace(/\p{Cf}/gu, '')).replace(/\r\n?/g, '\n');

/** "Memo 25 XRP" may be an amount, as may "Tag 25 XRP". Nobody writes one behind "Destination tag" or "Tag:". */
const nameOfAmount = /^(?:d?tag(?!\D*[:=])|m[eé]mo|мемо|メモ|메모)/i;
/** "Memo 777 XRP address" and "Memo 777 ETH: 0x…" go on with something else. */
const currency = /^ ?[A-Z]{3}\b(?!:|[ -]?(?:[Aa]dd?r|[Nn]et|地址|アドレス|주소))/;

/** Below its word a number stands alone. */
function namedTags(text: string): string[] {
  const isTag = (all: string, gap: string, rest: string) =>
    gap.includes('\n') ? !rest.trim() : !(nameOfAmount.test(all) && currency.test(rest));
  return [...text.matchAll(namedNumber)].flatMap(([all, gap = '', digits = '', rest = '']) =>
    isTag(all, gap, rest) ? digits : [],
  );
}

/** Ten digits and more behind a plus are somebody's telephone. */
const besideAddress = /^(?!\s*\+\d{10})[ \t:;,/#+-]*((?!0\d)\d+)[ \t]*$/m;

/** An address of another chain, as deposit pages list them. What stands behind it may be its own tag. */
const otherAddress = /(?<![\p{L}\d])(?=\d*[a-z])(?=[a-z]*\d)[a-z\d]{25,}(?![\p{L}\d])/iu;

/** A tag may stand some lines below its word. */
function mayHoldTag(text: string): boolean {
  const lines = text.split('\n');
  const lastNumber = lines.findLastIndex((line) => /^\s*\d+\s*$/.test(line));
  return lines.some((line, index) => wordForTag.test(line) && (/\d/.test(line) || index < lastNumber));
}

/** Takes what stands before and behind the address. */
export function readWrittenTag(textBefore: string, textBehind: string): WrittenTag {
  const [front, behind] = [normalized(textBefore), normalized(textBehind)];
  const [nearest = '', ...farther] = behind.split(otherAddress);
  const back = [nearest, ...farther].join('\n');
  const [line = '', ...others] = back.split('\n');
  const isPossible = (digits?: string) => digits !== undefined && Number(digits) <= highestDestinationTag;

  const beside = besideAddress.exec(line)?.[1];
  const own = otherAddress.test(front) ? nearest : `${front}\n${nearest}`;
  const tags = [...namedTags(own), ...(beside && isPossible(beside) ? [beside] : [])];
  if (tags.length > 0) return { tags };

  // Nothing but the number: with a caption above, it would be what the caption says.
  const below = line.trim() ? undefined : besideAddress.exec(others.find((other) => other.trim()) ?? '')?.[1];
  const above = /^\s*((?!0\d)\d+)[ \t]*\n\s*$/.exec(front)?.[1];
  const alone = [below, above].find(isPossible);
  if (alone) return { tags: [alone] };

  const numbers = back.match(/(?<![\p{Script=Latin}\d])\d+/gu) ?? [];
  if (numbers.length === 0 && !mayHoldTag(front)) return { tags: [] };
  const atEnd = /(?<![+\d.,])\d+$/m.exec(back)?.[0];
  return { tags: [], doubtfulTag: numbers.length === 1 && atEnd && isPossible(atEnd) ? atEnd : '' };
}

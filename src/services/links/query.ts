/**
 * Finds the parameters in a text, whether it is a link, an address with a query, or only a query.
 */
import { NetworkConfig } from '#/base/constants';
import { shortCode } from '#/ledger/codec/types/currency';
import { findAddresses } from './destination';
import { isCurrency } from './written-amount';

interface Query {
  /** The text before the query. */
  front: string;
  /** Shops write names in many ways, such as "DestinationTag" and "destination_tag". Here they have one form. */
  params: URLSearchParams;
}

/** A text such as "to=r…&amount=5" needs neither a question mark nor an address before it. */
const queryAlone = /^(?:[a-z][a-z\d+.-]{0,19}:(?:\/\/)?)?([a-z][\w[\]-]*=.*)$/is;
const address = '[rX][1-9A-HJ-NP-Za-km-z]{23,50}';
/**
 * A question mark may also end a question, so a parameter or an address must follow. Some people write "&" instead of
 * the question mark after an address and its tag.
 */
const queryBegin = new RegExp(`\\?(?=[A-Za-z][^\\s=&?]*[=&]|${address})|&(?<=${address}(?:[ :?-]+\\d+)?&)`);

const amount = /^amount=/i;
const tag = /^([\w[\]-]*tag|dt)=/i;
const currency = '(?:currency(?:[\\s_-]?code)?|iou)=';
/** An address in one of these is the issuer's. */
export const ofToken = new RegExp(`^(?:issuer=|${currency})`, 'i');
/** Matches a currency up to its third character. */
const shortCurrency = new RegExp(`${currency}(?:r\\w+[:./])?[^&#][^&]{2}`, 'gi');
/**
 * Matches the end of a value. Not everybody writes a blank behind a link, and some languages have none. Programs encode
 * all of these but the bracket, so in "(Bar)%202" the value goes on.
 */
const gap = /[\s">”»。！？，、；）」』】》]|\)(?![\w.!~*'()-]{0,20}[%+])/;
/**
 * Matches the end of an amount, before another price, as in "5 (≈ $12)", or before the next word. Without the limits, a
 * long text would take minutes.
 */
const behindAmount = new RegExp(
  `(?:${gap.source}|\\))(?:[(=≈][^\\p{L}\\p{N}]{0,3}\\p{N}|[^\\p{L}\\p{N}\\p{Sc}]{0,20}(?:\\p{L}|$))`,
  'u',
);
const nextWord = /^[^\p{L}\p{N}\p{Sc}]*(\p{L}[\p{L}\p{M}\p{N}\p{Sc}]*)/u;

const thanks = /^(thank|thx|cheers|please|pls|dank|bitte|merci|graci|grazi|obrigad|спасиб|дякую)/i;

/**
 * People write their thanks or "by Friday" behind a link. Only a currency belongs to the amount. There are hundreds of
 * names for currencies, so a word counts as one, too, if nothing follows it. "Kiitos!" names none.
 */
function endOfAmount(text: string): number {
  const end = text.search(behindAmount);
  if (end < 0) return text.length;
  const behind = text.slice(end);
  const [found = '', word = ''] = nextWord.exec(behind) ?? [];
  const isAlone =
    /^\s\p{L}/u.test(found) && !/^\s*[!！]|[\p{L}\p{N}]/u.test(behind.slice(found.length)) && !thanks.test(word);
  return isCurrency(word) || isAlone ? end + found.length : end;
}

const link = /(?<![a-z])[a-z]+:\/\/\S*/gi;
/**
 * Removes links to other pages, which may have their own tag or amount, such as "?tag=news". Some mail programs break a
 * link into two lines.
 */
const withoutOtherLinks = (text: string) =>
  text.replace(link, (found) => (/[?&=]$/.test(found) || findAddresses(found).length > 0 ? found : ''));

const lineBreak = '[ \\t]*(?:\\r\\n?|\\n)[ \\t>]*';
/**
 * Matches a line break between these parts of a link, with blanks and the marks of a quoted mail. It first looks for the
 * break, because a long text would take minutes otherwise.
 */
const breakBetween = (start: string, end: string) =>
  new RegExp(`(?<!\\s)${lineBreak}(?![ \\t>])(?<=${start}${lineBreak})(?=${end})`, 'gimu');
const name = '[\\w[\\]%-]*';
/** "…&label=H&M⏎dt=777", but not "…&destination⏎_tag=777" */
const aboveParameter = breakBetween(
  `[?&](?!dest|\\s)${name}`,
  '(?:to|dt|(?:destination_?)?tag|amount|currency|issuer|network)=',
);
/** "…&cur⏎rency=JPY" */
const inName = breakBetween(`[?&]${name}`, `${name}=`);
/** "…&amount=2⏎0&dt=777". Long values may have several lines. */
const inValue = breakBetween(
  `(?:^|[?&])${name}=[^\\s&]*(?:${lineBreak}[^\\s&]+){0,3}`,
  `[^\\s&=?]*(?:${lineBreak}[^\\s&=?]*){0,3}&${name}=`,
);
/** "…&currency=⏎JPY" */
const aboveCurrency = breakBetween(`[?&]${currency}`, '(\\w+)');
/** "…&network=⏎XAHAU" */
const aboveNetwork = breakBetween('[?&]network=', NetworkConfig.networks.map(({ key }) => key).join('|'));
/** "…&dt=104⏎567890" */
const aboveNumber = breakBetween(
  `[?&](?:${name}tag|dt|amount)=[\\d.,]*`,
  '[.,]?\\d+(?:[.,]\\d+)?[^\\p{L}\\p{N}\\p{Sc}\\r\\n]*$',
);

/**
 * Mails and PDFs break long links into several lines. Nobody can tell whether a number below a link belongs to its last
 * value. That value then gets a question mark, so that people are asked for the tag, and the amount is refused.
 */
const unbroken = (text: string): string =>
  text
    .replace(aboveParameter, '&')
    .replace(inName, '')
    .replace(inValue, '')
    .replace(aboveCurrency, (gap, word: string) => (isCurrency(word) ? '' : gap))
    .replace(aboveNetwork, '')
    .replace(aboveNumber, '%20%3F%20');

export function readQuery(given: string): Query {
  // Links copied from the source of a page contain "&amp;" or "&#038;", and from JSON "\u0026". Some programs encode the
  // "&" or the ";" of these, too.
  const text = withoutOtherLinks(unbroken(given.replace(/(&|\\u0026)((amp|#0*38|#x0*26)(;|%3B))*/gi, '&')));
  const alone = queryAlone.exec(text)?.[1];
  if (alone !== undefined) return split('', joined(alone));
  const begin = text.search(queryBegin);
  if (begin < 0) return { front: text, params: new URLSearchParams() };
  return split(text.slice(0, begin), text.slice(begin + 1));
}

/**
 * Separates the query from the text behind it, on the same line or below. A blank ends most values. Amounts, tags and the
 * text around an address may have some.
 */
function split(front: string, query: string): Query {
  const [line = ''] = query.split(/[\r\n]/, 1);
  const last = line.split(/&\s*(?=[\w[\]-]+=)/).at(-1) ?? '';
  const isWhole = tag.test(last) || (!ofToken.test(last) && findAddresses(last).length > 0);
  const words = !isWhole && amount.test(last) ? endOfAmount(last) : last.search(isWhole ? /\s\p{L}/u : gap);
  const end = words < 0 ? line.length : line.length - last.length + words;
  // The dots stand for the query. Without them, a number in the text would seem to follow the address, as its tag.
  const behind = line.slice(end) && `…${line.slice(end)}`;
  return { front: front + behind + query.slice(line.length), params: readParams(isWhole ? line : line.slice(0, end)) };
}

/** Joins parameters on separate lines. After the address, there may be other text. */
function joined(query: string): string {
  const end = Math.max(query.search(address), 0);
  return query.slice(0, end).replace(/(?<!\s)\s+(?=[a-z][\w[\]-]*=|$)/gi, '&') + query.slice(end);
}

/**
 * Matches what a value can end with. Behind it are the marks, quotes, brackets and emojis of the sentence around the
 * link. A dash or "%" may make it another amount: "1.000,-" is a thousand.
 */
const lastSign = /[\p{L}\p{N}\p{Sc}\p{Pd}%]\p{M}*/u.source;
const withoutEnd = new RegExp(`^.*${lastSign}`, 'su');
/** The code of a token may end with a mark, as in "AB!" or "r…:AB!". */
const tokenWithoutEnd = new RegExp(`^.*(?:${lastSign}|(?<=^(?:r\\w+[:./])?${shortCode.source}))`, 'su');

function readParams(query: string): URLSearchParams {
  const written = query
    .replaceAll('?', '&')
    // A tag with its name counts as a parameter, also behind "#": "?amount=6#dt=777".
    .replace(/#(?=(?:\w*tag|dt)=\d+(?![\w-]))/gi, '&')
    // A code of three characters may contain "#", as in "AB#".
    .replace(shortCurrency, (code) => code.replaceAll('#', '%23'))
    // Some write "#" before the tag itself: "?dt=#777&amount=6".
    .replace(/(?<=(?:tag|dt|memo)=)#(?=\d)/gi, '')
    // A number at the end, as in "?amount=6#777", may be the tag or a place on the page. It counts as a memo, about
    // which people are asked. In "?label=Order #4711&dt=777", it only belongs to the name.
    .replace(/#(\d+\s*$)?[^&]*/g, '&memo=$1');
  const given = [...new URLSearchParams(written)];
  const last = given.at(-1);
  if (last) last[1] = (ofToken.test(`${last[0]}=`) ? tokenWithoutEnd : withoutEnd).exec(last[1])?.[0] ?? '';
  const params = new URLSearchParams(given.map(([name, value]) => [name.toLowerCase().replace(/[\s_-]/g, ''), value]));
  // The address may be a parameter without a name.
  const [payee] = given.find(([name, value]) => value === '' && findAddresses(name).length > 0) ?? [];
  if (payee && !params.get('to')) params.set('to', payee);
  return params;
}

/**
 * Finds the parameters in a text, whether it is a link, an address with a query, or only a query.
 */
import { findAddresses } from './destination';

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

const link = /(?<![a-z])[a-z]+:\/\/\S*/gi;
/**
 * Removes links to other pages, which may have their own tag or amount, such as "?tag=news". Some mail programs break a
 * link into two lines.
 */
const withoutOtherLinks = (text: string) =>
  text.replace(link, (found) => (/[?&=]$/.test(found) || findAddresses(found).length > 0 ? found : ''));

export function readQuery(given: string): Query {
  const text = withoutOtherLinks(given);
  const alone = queryAlone.exec(text)?.[1];
  if (alone !== undefined) return { front: '', params: readParams(joined(alone)) };
  const begin = text.search(queryBegin);
  if (begin < 0) return { front: text, params: new URLSearchParams() };
  const [front, query] = [text.slice(0, begin), text.slice(begin + 1)];
  // People may write more text after a link.
  const isLink = front.split(/\s/).at(-1)?.includes(':');
  const end = query.search(isLink ? /\s/ : /[\r\n]/);
  if (end < 0) return { front, params: readParams(query) };
  return { front: front + query.slice(end), params: readParams(query.slice(0, end)) };
}

/** Joins parameters on separate lines. After the address, there may be other text. */
function joined(query: string): string {
  const end = Math.max(query.search(address), 0);
  return query.slice(0, end).replace(/(?<!\s)\s+(?=[a-z][\w[\]-]*=|$)/gi, '&') + query.slice(end);
}

function readParams(query: string): URLSearchParams {
  const written = query
    // Links copied from the source of a page contain "&amp;" or "&#038;".
    .replace(/\?|&(amp|#0*38);/g, '&')
    // A tag with its name counts as a parameter, also behind "#": "?amount=6#dt=777".
    .replace(/#(?=(?:\w*tag|dt)=\d+\s*$)/i, '&')
    // A number at the end, as in "?amount=6#777", may be the tag or a place on the page. It counts as a memo, about
    // which people are asked.
    .replace(/#(\d+\s*$)?.*/s, '&memo=$1');
  const given = [...new URLSearchParams(written)];
  const params = new URLSearchParams(given.map(([name, value]) => [name.toLowerCase().replace(/[_-]/g, ''), value]));
  // The address may be a parameter without a name.
  const [payee] = given.find(([name, value]) => value === '' && findAddresses(name).length > 0) ?? [];
  if (payee && !params.get('to')) params.set('to', payee);
  return params;
}

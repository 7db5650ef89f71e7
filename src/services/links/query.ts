/**
 * The parameters in a text, however it writes them: a link, an address with a query, or a query alone.
 */
import { findAddresses } from './destination';

interface Query {
  /** What stands around the query. */
  front: string;
  /** Shops write the same name in many ways, such as "DestinationTag" and "destination_tag": here it is one. */
  params: URLSearchParams;
}

/** "to=r…&amount=5" needs neither a question mark nor an address before it. */
const queryAlone = /^(?:[a-z][a-z\d+.-]{0,19}:(?:\/\/)?)?([a-z][\w[\]-]*=.*)$/is;
const address = '[rX][1-9A-HJ-NP-Za-km-z]{23,50}';
/** People ask questions, too. Behind an address and its tag, some leave the question mark out. */
const queryBegin = new RegExp(`\\?(?=[A-Za-z][^\\s=&?]*[=&]|${address})|&(?<=${address}(?:[ :?-]+\\d+)?&)`);

const link = /(?<![a-z])[a-z]+:\/\/\S*/gi;
/** A link to another page has a tag or an amount of its own, such as "?tag=news". Some mails break one link in two. */
const withoutOtherLinks = (text: string) =>
  text.replace(link, (found) => (/[?&=]$/.test(found) || findAddresses(found).length > 0 ? found : ''));

export function readQuery(given: string): Query {
  const text = withoutOtherLinks(given);
  const alone = queryAlone.exec(text)?.[1];
  if (alone !== undefined) return { front: '', params: readParams(joined(alone)) };
  const begin = text.search(queryBegin);
  if (begin < 0) return { front: text, params: new URLSearchParams() };
  const [front, query] = [text.slice(0, begin), text.slice(begin + 1)];
  // Behind a link, people write on.
  const isLink = front.split(/\s/).at(-1)?.includes(':');
  const end = query.search(isLink ? /\s/ : /[\r\n]/);
  if (end < 0) return { front, params: readParams(query) };
  return { front: front + query.slice(end), params: readParams(query.slice(0, end)) };
}

/** Each parameter may have a line of its own. Behind the address, people write what they like. */
function joined(query: string): string {
  const end = Math.max(query.search(address), 0);
  return query.slice(0, end).replace(/(?<!\s)\s+(?=[a-z][\w[\]-]*=|$)/gi, '&') + query.slice(end);
}

function readParams(query: string): URLSearchParams {
  // A link that was copied out of a page's source writes "&amp;" or "&#038;".
  const given = [...new URLSearchParams(query.replace(/\?|&(amp|#0*38);/g, '&').replace(/#.*$/s, ''))];
  const params = new URLSearchParams(given.map(([name, value]) => [name.toLowerCase().replace(/[_-]/g, ''), value]));
  // An address may stand there without a name.
  const [payee] = given.find(([name, value]) => value === '' && findAddresses(name).length > 0) ?? [];
  if (payee && !params.get('to')) params.set('to', payee);
  return params;
}

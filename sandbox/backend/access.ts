/**
 * Whom the sandbox answers. Any website may be open beside it, and a browser sends requests for each of them.
 */
import type { IncomingHttpHeaders } from 'node:http';

/** People type either name of this machine. */
const plain = (origin = '') => origin.replace('//localhost:', '//127.0.0.1:');

/** Browsers name the origin of the page that asks, unless it only reads; other programs name none. */
export function isWelcome({ host, origin }: IncomingHttpHeaders, ownOrigin: string, caller: string): boolean {
  // A stranger's name can be made to lead here. His page would then count as one of this server's own.
  if (plain(`http://${host}`) !== ownOrigin) return false;
  return origin === undefined || [ownOrigin, plain(caller)].includes(plain(origin));
}

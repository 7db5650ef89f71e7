/**
 * Decides which requests the sandbox answers. Browsers send requests for every open website, not only for the app.
 */
import type { IncomingHttpHeaders } from 'node:http';

/** People may type either name of this machine, so both count as the same. */
const plain = (origin = '') => origin.replace('//localhost:', '//127.0.0.1:');

/**
 * `true` if the request comes from this server's own pages, from `caller`, or from a program. Browsers send the
 * `Origin` of a page, except with simple reads. Other programs send none.
 */
export function isWelcome({ host, origin }: IncomingHttpHeaders, ownOrigin: string, caller: string): boolean {
  // A stranger can make his own domain lead to this machine. Without this check, his page would count as a page of this
  // server.
  if (plain(`http://${host}`) !== ownOrigin) return false;
  return origin === undefined || [ownOrigin, plain(caller)].includes(plain(origin));
}

/**
 * Leads people who open the app at `localhost` to its one address. Browsers keep what is stored there apart, so people
 * would find a second, empty wallet.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { databaseName } from '#/platform/disk/store';

/**
 * Runs in the browser, because only there is it known whether the page really has this address, and not that of a proxy,
 * and whether there is already a wallet, with keys that people would miss. The app then opens here, under its other
 * path.
 */
const scriptFor = (host: string) => `
const hasWallet = () => new Promise((answer) => {
  const opening = indexedDB.open('${databaseName}');
  // There is no database, and none must remain.
  opening.onupgradeneeded = () => opening.transaction.abort();
  opening.onerror = () => answer(false);
  opening.onsuccess = () => {
    const entries = opening.result.transaction('entries').objectStore('entries');
    const vaults = entries.count(IDBKeyRange.bound('vaults/', 'vaults0'));
    vaults.onsuccess = () => answer(vaults.result > 0);
  };
});
(async () => {
  const address = new URL(location.href);
  if (address.host !== '${host}' || (await hasWallet().catch(() => false))) address.pathname = '/index.html';
  else address.hostname = '127.0.0.1';
  location.replace(address);
})();`;

/** Answers the request and returns `true` if a person has opened the app at `localhost`. */
export function leadToOneAddress({ headers, url, socket }: IncomingMessage, response: ServerResponse): boolean {
  const { host } = new URL(`http://localhost:${socket.localPort}`);
  // The app also loads its page as the screen of the phone, and to see whether there is a newer version.
  const isOpened = headers['sec-fetch-dest'] === 'document' && /^\/(\?|$)/.test(url ?? '');
  if (!isOpened || headers.host !== host) return false;
  response.setHeader('Content-Type', 'text/html; charset=utf-8');
  response.setHeader('Content-Security-Policy', "default-src 'none'; script-src 'unsafe-inline'");
  response.setHeader('Cache-Control', 'no-store');
  response.end(`<!doctype html><script>${scriptFor(host)}</script>`);
  return true;
}

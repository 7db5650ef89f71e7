/**
 * A page that tells whoever frames it whether this browser has the app open. It comes from the app's own address: only there
 * can one see the lock that an open app holds.
 */
import type { ServerResponse } from 'node:http';
import { databaseName } from '#/platform/disk/store';

export const openAppPath = '/sandbox/open';

const script = `navigator.locks.query().then(({ held }) => {
  parent.postMessage({ isOpen: held.some(({ name }) => name === '${databaseName}') }, '*');
})`;

export function sendOpenApp(response: ServerResponse): void {
  response.setHeader('Content-Type', 'text/html; charset=utf-8');
  response.setHeader('Content-Security-Policy', "default-src 'none'; script-src 'unsafe-inline'");
  response.end(`<!doctype html><script>${script}</script>`);
}

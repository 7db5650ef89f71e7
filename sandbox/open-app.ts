/**
 * A page that tells other pages whether the app is open in this browser. They load it in a frame. It must have the
 * app's own origin, because only there can it see the lock that an open app holds.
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

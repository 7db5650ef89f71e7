/**
 * Serves the built app. It writes the settings of this run into the page, and sends headers that keep foreign code out.
 */
import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { settings as defaults, type Settings } from '#/base/settings';
import { leadToOneAddress } from './one-address';
import { openAppPath, sendOpenApp } from './open-app';
import { type Server, serve } from './server';

const mediaTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
};

export interface AppOptions {
  /** The folder of the built app. */
  folder?: string;
  /** Reads a file of the built app, if that isn't in a folder. Fails if there is no such file. */
  readBuilt?: (path: string) => Promise<Buffer>;
  /** The name of the app's page in this folder. */
  page?: string;
  port?: number;
  settings?: Partial<Settings>;
}

export function startAppServer({
  folder = 'dist',
  readBuilt = (path) => readFile(join(folder, path)),
  page = 'index.html',
  port = 0,
  settings = {},
}: AppOptions = {}): Promise<Server> {
  const readPage = async () => withSettings(String(await readBuilt(page)), settings);

  const contentSecurityPolicy = policyFor(settings);

  return serve(port, async (request, response) => {
    if (request.url === openAppPath) return sendOpenApp(response);
    if (leadToOneAddress(request, response)) return;
    response.setHeader('Content-Security-Policy', contentSecurityPolicy);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    response.setHeader('Referrer-Policy', 'no-referrer');
    try {
      const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://app').pathname));
      const isPage = path === '/' || path === '/index.html';
      const content = isPage ? await readPage() : await readBuilt(path.slice(1));
      response.setHeader('Content-Type', mediaTypes[extname(path) || '.html'] ?? 'application/octet-stream');
      // The page must not be stored. Otherwise Firefox also stores a picture of it, which may show a secret. All other
      // files have a hash of their content in their name, so they never change.
      response.setHeader('Cache-Control', isPage ? 'no-store' : 'public, max-age=31536000, immutable');
      response.end(content);
    } catch {
      response.writeHead(404).end('Not found');
    }
  });
}

/**
 * Scripts may only come from the app's own files. Styles may be inline, because the UI toolkit inserts them while it
 * draws. Frames may contain the app itself, which is drawn as a phone, and pages from the relay. The app may connect to
 * all addresses in the settings.
 */
function policyFor(settings: Partial<Settings>): string {
  const { webViewRelayUrl = defaults.webViewRelayUrl } = settings;
  const named = originsIn(settings);
  const pictures = named.filter((origin) => origin.startsWith('http'));
  return [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self' 'unsafe-inline'",
    ["img-src 'self' data: blob: https: http://127.0.0.1:*", ...pictures].join(' '),
    "font-src 'self'",
    "media-src 'self' blob:",
    ["connect-src 'self' https: wss: http://127.0.0.1:* ws://127.0.0.1:*", ...named].join(' '),
    `frame-src 'self' ${new URL(webViewRelayUrl).origin}`,
    "frame-ancestors 'self'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
}

/** Returns the origin of each address in `value`. */
function originsIn(value: unknown): string[] {
  if (typeof value === 'object' && value !== null) return [...new Set(Object.values(value).flatMap(originsIn))];
  if (typeof value !== 'string' || !/^(https?|wss?):/i.test(value) || !URL.canParse(value)) return [];
  const { origin, protocol, hostname } = new URL(value);
  // A policy can't contain IPv6 addresses, so it allows the whole protocol.
  return [hostname.startsWith('[') ? protocol : origin];
}

export const withSettings = (page: string, settings: Partial<Settings>): string =>
  page.replace(
    /(<meta name="kelvo:settings" content=")[^"]*/,
    (_, start: string) => start + escapeAttribute(JSON.stringify(settings)),
  );

const escapeAttribute = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;');

/**
 * Hands out the built app: static files, the settings of this run in the page, and the headers that keep
 * other people's code out of it.
 */
import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { settings as defaults, type Settings } from '#/base/settings';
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
  /** Folder of the built app. */
  folder?: string;
  /** The file in it that is the app. */
  page?: string;
  port?: number;
  settings?: Partial<Settings>;
}

export function startAppServer({
  folder = 'dist',
  page = 'index.html',
  port = 0,
  settings = {},
}: AppOptions = {}): Promise<Server> {
  const readPage = async () => withSettings(await readFile(join(folder, page), 'utf8'), settings);

  const contentSecurityPolicy = policyFor(settings);

  return serve(port, async (request, response) => {
    if (request.url === openAppPath) return sendOpenApp(response);
    response.setHeader('Content-Security-Policy', contentSecurityPolicy);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    response.setHeader('Referrer-Policy', 'no-referrer');
    try {
      const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://app').pathname));
      const isPage = path === '/' || path === '/index.html';
      const content = isPage ? await readPage() : await readFile(join(folder, path));
      response.setHeader('Content-Type', mediaTypes[extname(path) || '.html'] ?? 'application/octet-stream');
      // Of a page that may be stored, Firefox keeps a picture as well, with whatever secret it shows. All other files carry a
      // hash of their content in their name.
      response.setHeader('Cache-Control', isPage ? 'no-store' : 'public, max-age=31536000, immutable');
      response.end(content);
    } catch {
      response.writeHead(404).end('Not found');
    }
  });
}

/**
 * Styles are inserted by the UI toolkit as it draws; scripts come from the app's own files alone. Frames show the app itself,
 * drawn as a phone, and what the relay has fetched. What the settings name can be reached, wherever it is.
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

/** Of all addresses in there, once each. */
function originsIn(value: unknown): string[] {
  if (typeof value === 'object' && value !== null) return [...new Set(Object.values(value).flatMap(originsIn))];
  if (typeof value !== 'string' || !/^(https?|wss?):/i.test(value) || !URL.canParse(value)) return [];
  const { origin, protocol, hostname } = new URL(value);
  // Policies know no addresses in brackets.
  return [hostname.startsWith('[') ? protocol : origin];
}

export const withSettings = (page: string, settings: Partial<Settings>): string =>
  page.replace(
    /(<meta name="kelvo:settings" content=")[^"]*/,
    (_, start: string) => start + escapeAttribute(JSON.stringify(settings)),
  );

const escapeAttribute = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;');

/**
 * Hands out the built app: static files, the settings of this run in the page, and the headers that keep
 * other people's code out of it.
 */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import type { Settings } from '#/base/settings';

const mediaTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
};

interface Options {
  /** Folder of the built app. */
  folder?: string;
  /** 0 takes any free port. */
  port?: number;
  settings?: Partial<Settings>;
}

export interface AppServer {
  url: string;
  close(): Promise<void>;
}

export async function startAppServer({ folder = 'dist', port = 0, settings = {} }: Options = {}): Promise<AppServer> {
  const readPage = async () =>
    (await readFile(join(folder, 'index.html'), 'utf8')).replace(
      /(<meta name="kelvo:settings" content=")[^"]*/,
      (_, start: string) => start + escapeAttribute(JSON.stringify(settings)),
    );

  const server = createServer(async (request, response) => {
    const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://app').pathname));
    response.setHeader('Content-Security-Policy', contentSecurityPolicy);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    response.setHeader('Referrer-Policy', 'no-referrer');
    if (path === '/' || path === '/index.html') {
      response.setHeader('Content-Type', 'text/html; charset=utf-8');
      response.setHeader('Cache-Control', 'no-cache');
      response.end(await readPage());
      return;
    }
    try {
      const content = await readFile(join(folder, path));
      response.setHeader('Content-Type', mediaTypes[extname(path)] ?? 'application/octet-stream');
      // Built files carry a hash of their content in their name.
      response.setHeader('Cache-Control', 'public, max-age=31536000, immutable');
      response.end(content);
    } catch {
      response.writeHead(404).end('Not found');
    }
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

/** Styles are inserted by the UI toolkit as it draws; scripts come from the app's own files alone. */
const contentSecurityPolicy = [
  "default-src 'none'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob: https: http://127.0.0.1:*",
  "font-src 'self'",
  "media-src 'self' blob:",
  "connect-src 'self' https: wss: http://127.0.0.1:* ws://127.0.0.1:*",
  "frame-src 'self' https: http://127.0.0.1:*",
  "frame-ancestors 'self'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');

const escapeAttribute = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;');

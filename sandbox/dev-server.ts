/**
 * Serves the app from its sources for developers, who see each change at once.
 */
import { createServer } from 'vite';
import { type AppOptions, withSettings } from './app-server';
import { leadToOneAddress } from './one-address';
import { openAppPath, sendOpenApp } from './open-app';
import type { Server } from './server';

/**
 * With `strictPort`, a port in use makes the start fail instead of moving to another, so the
 * returned address is right.
 */
export async function startDevServer({ port, settings = {} }: AppOptions): Promise<Server> {
  const server = await createServer({
    clearScreen: false,
    server: { host: '127.0.0.1', port, strictPort: true },
    plugins: [
      {
        name: 'sandbox',
        transformIndexHtml: (page) => withSettings(page, settings),
        configureServer({ middlewares }) {
          // Comes before the redirect check, so this path is answered directly.
          middlewares.use(openAppPath, (_, response) => sendOpenApp(response));
          // `next` runs only if `leadToOneAddress` returns something falsy; otherwise the request
          // goes no further.
          middlewares.use((request, response, next) => leadToOneAddress(request, response) || next());
        },
      },
    ],
  });
  await server.listen();
  return { url: `http://127.0.0.1:${port}`, close: () => server.close() };
}

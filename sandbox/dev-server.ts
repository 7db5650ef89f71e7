/**
 * Hands out the app from its sources, for those who work on it: a change shows at once.
 */
import { createServer } from 'vite';
import { type AppOptions, withSettings } from './app-server';
import type { Server } from './server';

export async function startDevServer({ port, settings = {} }: AppOptions): Promise<Server> {
  const server = await createServer({
    clearScreen: false,
    server: { host: '127.0.0.1', port, strictPort: true },
    plugins: [{ name: 'settings', transformIndexHtml: (page) => withSettings(page, settings) }],
  });
  await server.listen();
  return { url: `http://127.0.0.1:${port}`, close: () => server.close() };
}

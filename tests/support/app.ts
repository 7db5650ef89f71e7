/**
 * The built app with a backend of its own, for one test file.
 */
import { afterAll, beforeAll } from 'vitest';
import { type AppServer, startAppServer } from '../../sandbox/app-server';
import { type Backend, startBackend } from '../../sandbox/backend';

export function serveApp() {
  let server: AppServer;
  let backend: Backend;
  beforeAll(async () => {
    backend = await startBackend();
    const webViewRelayUrl = `${backend.url}/sandbox/relay`;
    server = await startAppServer({
      settings: { pagesUrl: backend.url, apiUrl: `${backend.url}/api`, webViewRelayUrl },
    });
    backend.appOrigin = server.url;
  });
  afterAll(async () => {
    await server?.close();
    await backend?.close();
  });
  return {
    get url() {
      return server.url;
    },
    get backend() {
      return backend;
    },
  };
}

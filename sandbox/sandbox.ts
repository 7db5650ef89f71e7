/**
 * The built app with a backend of its own beside it.
 */
import { startAppServer } from './app-server';
import { type Backend, startBackend } from './backend';
import type { Server } from './server';

export interface Sandbox {
  app: Server;
  backend: Backend;
}

/** The backend takes the port after the app's. Port 0 takes any two. */
export async function startSandbox(port = 0): Promise<Sandbox> {
  const backend = await startBackend({ port: port && port + 1 });
  const settings = {
    pagesUrl: backend.url,
    apiUrl: `${backend.url}/api`,
    webViewRelayUrl: `${backend.url}/sandbox/relay`,
  };
  const app = await startAppServer({ port, settings });
  backend.appOrigin = app.url;
  return { app, backend };
}

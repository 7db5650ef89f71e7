/**
 * Serves the built app on this machine, with a backend of its own beside it.
 */
import { startAppServer } from './app-server';
import { startBackend } from './backend';

const port = Number(process.env.PORT ?? 8080);
const backend = await startBackend({ port: port + 1, appOrigin: `http://127.0.0.1:${port}` });
const app = await startAppServer({
  port,
  settings: {
    pagesUrl: backend.url,
    apiUrl: `${backend.url}/api`,
    webViewRelayUrl: `${backend.url}/sandbox/relay`,
  },
});
console.log(`Kelvo is ready: ${app.url}`);

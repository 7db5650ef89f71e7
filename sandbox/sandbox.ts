/**
 * The built app with a backend and a ledger of its own beside it.
 */
import type { Settings } from '#/base/settings';
import { type AppOptions, startAppServer } from './app-server';
import { type Backend, startBackend } from './backend';
import { type LedgerServer, startLedger } from './ledger';
import type { Server } from './server';

export interface Sandbox {
  app: Server;
  backend: Backend;
  ledger: LedgerServer;
}

interface Options {
  /** The backend takes the port after the app's, the ledger the next one. Port 0 takes any three. */
  port?: number;
  /** Has the built app. */
  folder?: string;
  /** The file in it that is the app. */
  page?: string;
  /** What isn't to be the sandbox's own, such as the nodes of a network. */
  deployment?: Partial<Settings>;
  /** Hands out the app. */
  serveApp?: (options: AppOptions) => Promise<Server>;
}

export async function startSandbox(options: Options = {}): Promise<Sandbox> {
  const { port = 0, folder, page, deployment, serveApp = startAppServer } = options;
  const ledger = await startLedger({ port: port && port + 2 });
  const backend = await startBackend({ port: port && port + 1, ledger });
  const settings = {
    ...ledger.settings,
    pagesUrl: backend.url,
    apiUrl: `${backend.url}/api`,
    webViewRelayUrl: `${backend.url}/sandbox/relay`,
    pushUrl: `${backend.url}/sandbox/push`,
    simulatedCard: true,
    ...deployment,
    nodes: { ...ledger.settings.nodes, ...deployment?.nodes },
  };
  const app = await serveApp({ folder, page, port, settings });
  backend.state.appOrigin = app.url;
  backend.state.nodes = settings.nodes;
  return { app, backend, ledger };
}

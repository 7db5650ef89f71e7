/**
 * Starts the app together with its own backend and ledger.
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
  /**
   * The port of the app. The backend takes the next one, and the ledger the one after it. With 0, the system chooses
   * all three.
   */
  port?: number;
  /** The folder of the built app. */
  folder?: string;
  /** The name of the app's page in this folder. */
  page?: string;
  /** Settings that replace the sandbox's own, such as the nodes of a network. */
  deployment?: Partial<Settings>;
  /** Serves the app. By default, this is the built one. */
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

/**
 * Serves the small ledger at an address of this machine: WebSockets for wallets, and a few HTTP calls with which people
 * fund accounts and make requests fail.
 */
import { randomUUID } from 'node:crypto';
import { type WebSocket, WebSocketServer } from 'ws';
import { type Settings, settings } from '#/base/settings';
import { type Server, serve } from '../server';
import { answerCall } from './calls';
import { LedgerNode } from './node';

export interface LedgerServer extends Server {
  node: LedgerNode;
  /** The settings that the app needs to find this node. */
  settings: Pick<Settings, 'customNodeProxy' | 'nodes'>;
  /**
   * Funds an account: POST {address, units?, network?}. Requests from web views have no origin, so the sandbox can't
   * tell its own pages from others. Its pages have to know this address, which nobody can guess.
   */
  faucetUrl: string;
  /** Refuses connections to paths that begin with one of these texts, such as "/mainnet/1". */
  refused: Set<string>;
  /** Closes the connections to paths that begin with `path`, or all connections. */
  hangUp(path?: string): void;
}

interface Options {
  port?: number;
  /** Seconds between two ledgers. With 0, ledgers close only on request. */
  closeSeconds?: number;
}

export async function startLedger({ port = 0, closeSeconds = 4 }: Options = {}): Promise<LedgerServer> {
  const node = new LedgerNode();
  // Prepares the network on which the app starts. The others are made on first use.
  node.ledger();
  const faucetPath = `/sandbox/fund/${randomUUID()}`;
  const server = await serve(port, async (request, response) => answerCall(node, faucetPath, request, response));
  const sockets = new WebSocketServer({ server: server.http, maxPayload: 1_000_000 });

  /** The path of each connection. */
  const paths = new WeakMap<WebSocket, string>();

  sockets.on('connection', (socket, { url = '/', socket: { remoteAddress } }) => {
    const transmit = (message: object) => socket.send(JSON.stringify(message));
    const disconnect = (code?: number) => (code ? socket.close(code) : socket.terminate());
    const session = node.connect(url, transmit, disconnect, remoteAddress);
    if (!session) return socket.terminate();
    paths.set(socket, url);
    socket.on('message', async (data) => {
      const answer = await node.handle(session, parse(String(data)));
      if (answer) session.send(answer);
    });
    socket.on('close', () => node.sessions.delete(session));
    // "close" follows each error and is handled below.
    socket.on('error', () => undefined);
  });

  const tick = () => node.isHalted || node.isPaused || node.closeLedger();
  const timer = closeSeconds > 0 ? setInterval(tick, closeSeconds * 1000) : undefined;

  // The timer alone doesn't keep the process running.
  timer?.unref();
  server.http.unref();

  const { host } = new URL(server.url);
  return {
    node,
    refused: node.refused,
    url: `ws://${host}`,
    settings: settingsOf(`ws://${host}`),
    faucetUrl: server.url + faucetPath,
    hangUp(path = '/') {
      for (const socket of sockets.clients) if (paths.get(socket)?.startsWith(path)) socket.terminate();
    },
    close() {
      clearInterval(timer);
      for (const socket of sockets.clients) socket.terminate();
      return server.close();
    },
  };
}

/** The app's settings, with the addresses of this server. */
function settingsOf(url: string): LedgerServer['settings'] {
  const { nodes, customNodeProxy } = settings;
  const usual = `ws://${new URL(customNodeProxy).host}`;
  return JSON.parse(JSON.stringify({ nodes, customNodeProxy }).replaceAll(usual, url));
}

/** Text that isn't JSON becomes an empty request. */
function parse(text: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(text));
  } catch {
    return {};
  }
}

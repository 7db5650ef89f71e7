/**
 * The small ledger node at an address of this machine: WebSockets for wallets, and a few HTTP calls by which people fund
 * accounts and make things go wrong.
 */
import { randomUUID } from 'node:crypto';
import { type WebSocket, WebSocketServer } from 'ws';
import { type Settings, settings } from '#/base/settings';
import { type Server, serve } from '../server';
import { answerCall } from './calls';
import { LedgerNode } from './node';

export interface LedgerServer extends Server {
  node: LedgerNode;
  /** What the app has to know of it. */
  settings: Pick<Settings, 'customNodeProxy' | 'nodes'>;
  /**
   * Funds the account of a POST {address, units?, network?}. Web views have no origin by which the sandbox's own pages could
   * be told from others, so pages must know this address, which nobody can guess.
   */
  faucetUrl: string;
  /** Where nobody gets in: paths that begin like this, such as "/mainnet/1". */
  refused: Set<string>;
  /** Ends the connections to paths that begin like this, or all. */
  hangUp(path?: string): void;
}

interface Options {
  port?: number;
  /** Between two ledgers. With 0 they close only when told to. */
  closeSeconds?: number;
}

export async function startLedger({ port = 0, closeSeconds = 4 }: Options = {}): Promise<LedgerServer> {
  const node = new LedgerNode();
  // The network that the app starts on. The others can wait until somebody asks.
  node.ledger();
  const faucetPath = `/sandbox/fund/${randomUUID()}`;
  const server = await serve(port, async (request, response) => answerCall(node, faucetPath, request, response));
  const sockets = new WebSocketServer({ server: server.http, maxPayload: 1_000_000 });

  /** By connection. */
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
    // "close" follows, and is all that matters.
    socket.on('error', () => undefined);
  });

  const tick = () => node.isHalted || node.isPaused || node.closeLedger();
  const timer = closeSeconds > 0 ? setInterval(tick, closeSeconds * 1000) : undefined;

  // It runs beside something else, and keeps no process alive by itself.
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

/** The app's own addresses, on this server. */
function settingsOf(url: string): LedgerServer['settings'] {
  const { nodes, customNodeProxy } = settings;
  const usual = `ws://${new URL(customNodeProxy).host}`;
  return JSON.parse(JSON.stringify({ nodes, customNodeProxy }).replaceAll(usual, url));
}

/** What is no JSON is no command either. */
function parse(text: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(text));
  } catch {
    return {};
  }
}

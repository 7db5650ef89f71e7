/**
 * HTTP calls for people and for the pages of the sandbox. Each is a POST request with JSON.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { isValidClassicAddress } from '#/ledger/codec/address';
import { characterOf } from './characters';
import type { LedgerNode } from './node';
import type { PlannedFailure } from './planned-failures';
import type { Weather } from './weather';

type Body = Record<string, unknown>;

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);

const calls: Record<string, (node: LedgerNode, body: Body) => void> = {
  '/sandbox/fund'(node, { address, units = 100, network }) {
    if (!isValidClassicAddress(address)) throw new Error('The address is invalid.');
    node.fund(address, Number(units), text(network));
  },
  '/sandbox/close': (node, { network }) => node.closeLedger(text(network)),
  // The caller is a test or a person, who knows what a planned failure looks like.
  '/sandbox/fail': (node, body) => node.failNext(body as PlannedFailure),
  // Takes a body such as {"path": "/mainnet/1", "character": "api"}. Without `character`, the node is friendly again.
  '/sandbox/character'(node, { path, character }) {
    const start = text(path) ?? '/';
    if (character === undefined) node.characters.delete(start);
    else node.characters.set(start, characterOf(character));
  },
  // Takes a body such as {"path": "/mainnet/1", "ledgersBehind": 200}. Without `path`, it is for all nodes.
  '/sandbox/weather': (node, { path, ...weather }) => node.weather.set(text(path) ?? '/', weather as Weather),
};

export async function answerCall(
  node: LedgerNode,
  faucetPath: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const isFaucet = request.url === faucetPath;
  // Browsers tell from which page a request comes. Only the faucet may be called by pages, because any page may be open
  // beside the app.
  const call = isFaucet ? calls['/sandbox/fund'] : !request.headers.origin && calls[request.url ?? ''];
  if (isFaucet) {
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Allow-Headers', 'content-type');
  }
  const send = (status: number, content: object) =>
    response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(content));

  if (isFaucet && request.method === 'OPTIONS') return void send(200, {});
  if (!call || request.method !== 'POST') return void send(404, { error: 'There is nothing here.' });
  try {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk);
    call(node, Object(JSON.parse(Buffer.concat(chunks).toString() || '{}')));
    send(200, {});
  } catch (error) {
    send(400, { error: (error as Error).message });
  }
}

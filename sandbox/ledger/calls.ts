/**
 * HTTP calls for people and for the sandbox's own pages. Each is a POST with JSON.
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
  // Whoever plans a failure knows what it is made of.
  '/sandbox/fail': (node, body) => node.failNext(body as PlannedFailure),
  // Such as {"path": "/mainnet/1", "character": "api"}. Without a character it is the kind one again.
  '/sandbox/character'(node, { path, character }) {
    const start = text(path) ?? '/';
    if (character === undefined) node.characters.delete(start);
    else node.characters.set(start, characterOf(character));
  },
  // Such as {"path": "/mainnet/1", "ledgersBehind": 200}. Without a path it is that of all nodes.
  '/sandbox/weather': (node, { path, ...weather }) => node.weather.set(text(path) ?? '/', weather as Weather),
};

export async function answerCall(
  node: LedgerNode,
  faucetPath: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const isFaucet = request.url === faucetPath;
  // Browsers say where a request comes from. Any other page may be open beside the app.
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

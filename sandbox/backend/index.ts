/**
 * A small Kelvo backend for this machine: the API calls of `calls.ts`, the web pages of `pages.ts` and the relay by
 * which the wallet's web view loads them. It keeps everything in memory, and fails on purpose when told to.
 */
import { randomUUID } from 'node:crypto';
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { type Server, serve } from '../server';
import { calls, type State } from './calls';
import { Devices } from './devices';
import { Failure } from './failure';
import { renderPage } from './pages';
import { type PlannedFailure, PlannedFailures } from './planned-failures';

type Body = Record<string, unknown>;

export interface Backend extends Server {
  state: State;
  /** All API calls so far. */
  log: { call: string; headers: IncomingHttpHeaders; body: Body }[];
  /** The one origin whose pages may use the API. */
  appOrigin: string;
  failNext(failure: PlannedFailure): void;
  /** Turns every device away with the code that asks for a refresh of its tokens. */
  expireTokens(): void;
}

const apiBase = '/api/v1/app';

export async function startBackend({ port = 0 } = {}): Promise<Backend> {
  const state: State = { devices: new Devices(), termsVersion: 1, swapNetworks: 'XAHAU' };
  const failures = new PlannedFailures();
  /** Pages that the relay has fetched, by the path that it gave them. */
  const relayed = new Map<string, string>();

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    allowApp(request, response);
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();

    const { pathname } = new URL(request.url ?? '/', 'http://sandbox');
    if (pathname.startsWith(`${apiBase}/`)) return answerCall(request, response, pathname.slice(apiBase.length));
    if (pathname === '/sandbox/relay') return send(response, 200, relay(await readBody(request)));
    if (pathname === '/sandbox/fail') return send(response, 200, planFailure(await readBody(request)));

    const page = relayed.get(pathname) ?? renderPage(pathname, {}, state);
    response.writeHead(page ? 200 : 404, { 'Content-Type': 'text/html; charset=utf-8' }).end(page ?? 'Not found');
  }

  function allowApp({ headers }: IncomingMessage, response: ServerResponse): void {
    // People type either name of this machine.
    const origin = headers.origin?.replace('//localhost:', '//127.0.0.1:');
    if (!headers.origin || origin !== backend.appOrigin) return;
    response.setHeader('Access-Control-Allow-Origin', headers.origin);
    response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PATCH, DELETE');
    response.setHeader('Access-Control-Allow-Headers', 'authorization, content-type, x-kelvo-net, x-kelvo-digest');
    response.setHeader('Access-Control-Max-Age', '600');
  }

  async function answerCall(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const { headers, method = '' } = request;
    const found = findCall(method, path);
    const name = `${method} ${found?.call.path ?? path}`;
    const body = await readBody(request);
    backend.log.push({ call: name, headers, body });
    await failures.strike(name, response);
    if (response.headersSent) return;
    if (!found) throw new Failure(404, `There is no call ${name}.`);

    const { call, values } = found;
    const details = { state, headers, path: values, body };
    if (call.open) return send(response, 200, call.answer(details));
    const device = state.devices.authenticate(headers.authorization, call.path === '/refresh-token');
    send(response, 200, call.answer({ ...details, device }));
  }

  function planFailure(failure: Body): object {
    if (typeof failure.call !== 'string') throw new Failure(400, 'A failure names its call, such as "POST /ping".');
    failures.add({ ...failure, call: failure.call });
    return {};
  }

  /** Makes the web view's request for it: a frame of a browser can't send headers of its own. */
  function relay({ uri, headers }: Body): object {
    const page = URL.canParse(String(uri)) ? new URL(String(uri)) : undefined;
    if (page?.origin !== backend.url) return { error: 'This address is not served here.' };
    const content = renderPage(page.pathname, Object(headers), state);
    if (!content) return { error: 'There is no such page.' };
    const path = `/sandbox/pages/${randomUUID()}`;
    relayed.set(path, content);
    return { address: backend.url + path };
  }

  const server = await serve(port, (request, response) =>
    respond(request, response).catch((error: unknown) => refuse(request, response, error)),
  );
  const backend: Backend = {
    ...server,
    state,
    log: [],
    appOrigin: '',
    failNext: (failure) => failures.add(failure),
    expireTokens() {
      for (const device of state.devices.all()) device.mustRefresh = true;
    },
  };
  return backend;
}

function findCall(method: string, path: string) {
  for (const call of calls) {
    const pattern = call.path.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)');
    const match = call.method === method && path.match(new RegExp(`^${pattern}$`));
    if (match) {
      const entries = Object.entries(match.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]);
      return { call, values: Object.fromEntries(entries) as Record<string, string> };
    }
  }
  return undefined;
}

async function readBody(request: IncomingMessage): Promise<Body> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  const content = Buffer.concat(chunks).toString();
  if (!content) return {};
  try {
    return Object(JSON.parse(content));
  } catch {
    throw new Failure(400, 'The body is not JSON.');
  }
}

function refuse({ method, url }: IncomingMessage, response: ServerResponse, error: unknown): void {
  const { code, status, message } = error instanceof Failure ? error : new Failure(500, String(error));
  // A wrong token or a fault in here: both are worth a look.
  if (status === 401 || !(error instanceof Failure)) console.warn(`${method} ${url}: ${message}`);
  send(response, status, { error: { code, reference: `SANDBOX-${code}` } });
}

function send(response: ServerResponse, status: number, content: object): void {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(content));
}

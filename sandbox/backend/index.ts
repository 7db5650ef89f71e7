/**
 * A small Kelvo backend for this machine: the API calls of `calls.ts`, the web pages of `pages.ts` and the relay by
 * which the wallet's web view loads them. It keeps everything in memory, and fails on purpose when told to.
 */
import { randomUUID } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { calls, type State } from './calls';
import { Devices } from './devices';
import { Failure } from './failure';
import { renderPage } from './pages';

/** How the next calls of one kind, such as "POST /ping", go wrong. */
export interface PlannedFailure {
  call: string;
  times?: number;
  /** Waits before it answers; without any other member the answer is the ordinary one. */
  delayMs?: number;
  /** Ends the connection before the answer is complete. */
  drop?: boolean;
  /** Answers this text instead of JSON. */
  raw?: string;
  status?: number;
  code?: number;
  reference?: string;
}

export interface Backend {
  url: string;
  state: State;
  /** All API calls so far. */
  log: { call: string; headers: IncomingMessage['headers']; body: Record<string, unknown> }[];
  /** The one origin whose pages may use the API. */
  appOrigin: string;
  failNext(failure: PlannedFailure): void;
  /** Turns every device away with the code that asks for a refresh of its tokens. */
  expireTokens(): void;
  close(): Promise<void>;
}

const apiBase = '/api/v1/app';

export async function startBackend({ port = 0, appOrigin = '' } = {}): Promise<Backend> {
  const state: State = { devices: new Devices(), termsVersion: 1, swapNetworks: 'XAHAU' };
  const planned: PlannedFailure[] = [];
  /** Pages that the relay has fetched, by the path that it gave them. */
  const relayed = new Map<string, string>();

  const server = createServer((request, response) => {
    respond(request, response).catch((error: unknown) => {
      const failure = error instanceof Failure ? error : new Failure(500, String(error));
      if (failure.status === 401 || failure.status === 500)
        console.warn(`${request.method} ${request.url}: ${failure.message}`);
      send(response, failure.status, { error: { code: failure.code, reference: `SANDBOX-${failure.code}` } });
    });
  });

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname } = new URL(request.url ?? '/', 'http://sandbox');
    if (request.headers.origin === backend.appOrigin) {
      response.setHeader('Access-Control-Allow-Origin', backend.appOrigin);
      response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PATCH, DELETE');
      response.setHeader('Access-Control-Allow-Headers', 'authorization, content-type, x-kelvo-net, x-kelvo-digest');
      response.setHeader('Access-Control-Max-Age', '600');
    }
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    if (pathname.startsWith(`${apiBase}/`)) return answerCall(request, response, pathname.slice(apiBase.length));
    if (pathname === '/sandbox/relay') return send(response, 200, relay(await readBody(request)));
    if (pathname === '/sandbox/fail') return send(response, 200, plan(await readBody(request)));

    const page = relayed.get(pathname) ?? renderPage(pathname, {}, state);
    response.writeHead(page ? 200 : 404, { 'Content-Type': 'text/html; charset=utf-8' }).end(page ?? 'Not found');
  }

  async function answerCall(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const found = findCall(request.method ?? '', path);
    const body = await readBody(request);
    const name = found ? `${found.call.method} ${found.call.path}` : `${request.method} ${path}`;
    backend.log.push({ call: name, headers: request.headers, body });

    const failure = takePlanned(name);
    if (failure) {
      await new Promise((resolve) => setTimeout(resolve, failure.delayMs ?? 0));
      if (failure.drop) {
        // In the middle of an answer: browsers repeat a request that got none.
        response.writeHead(200, { 'Content-Length': '100' });
        response.write('{', () => response.destroy());
        return;
      }
      if (failure.raw !== undefined) return void response.writeHead(failure.status ?? 200).end(failure.raw);
      if (failure.code ?? failure.status) {
        const { status = 400, code = status, reference } = failure;
        return send(response, status, { error: { code, reference } });
      }
    }
    if (!found) throw new Failure(404, `There is no call ${name}.`);

    const { call, values } = found;
    const details = { state, headers: request.headers, path: values, body };
    if (call.open) return send(response, 200, call.answer(details));
    const device = state.devices.authenticate(request.headers.authorization, call.path === '/refresh-token');
    send(response, 200, call.answer({ ...details, device }));
  }

  function takePlanned(call: string): PlannedFailure | undefined {
    const failure = planned.find((candidate) => candidate.call === call);
    if (failure) failure.times = (failure.times ?? 1) - 1;
    if (failure?.times === 0) planned.splice(planned.indexOf(failure), 1);
    return failure;
  }

  function plan(failure: Record<string, unknown>): object {
    if (typeof failure.call !== 'string') throw new Failure(400, 'A failure names its call, such as "POST /ping".');
    planned.push({ ...failure, call: failure.call });
    return {};
  }

  /** Makes the web view's request for it: a frame of a browser can't send headers of its own. */
  function relay({ uri, headers }: Record<string, unknown>): object {
    const page = URL.canParse(String(uri)) ? new URL(String(uri)) : undefined;
    if (page?.origin !== backend.url) return { error: 'This address is not served here.' };
    const content = renderPage(page.pathname, Object(headers), state);
    if (!content) return { error: 'There is no such page.' };
    const path = `/sandbox/pages/${randomUUID()}`;
    relayed.set(path, content);
    return { address: backend.url + path };
  }

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  const backend: Backend = {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    state,
    log: [],
    appOrigin,
    failNext: (failure) => void planned.push({ ...failure }),
    expireTokens() {
      for (const device of state.devices.all()) device.mustRefresh = true;
    },
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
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

async function readBody(request: IncomingMessage): Promise<Record<string, unknown>> {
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

function send(response: ServerResponse, status: number, content: object): void {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(content));
}

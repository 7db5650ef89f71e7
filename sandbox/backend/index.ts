/**
 * A small Kelvo backend for this machine. It has the API calls of `calls.ts`, the web pages of `pages/`, a relay that
 * loads pages for the wallet's web view, and a shop for trying the wallet. All data is in memory. Calls can be told to
 * fail.
 */
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { settings } from '#/base/settings';
import { accounts } from '../fixtures/accounts';
import type { LedgerServer } from '../ledger';
import { type Server, serve } from '../server';
import { isWelcome } from './access';
import type { State } from './call';
import { calls } from './calls';
import { Devices } from './devices';
import { Failure } from './failure';
import { type Json, readBody, send } from './json';
import { Launches } from './kiplets/launches';
import { followRequest, shareOf, submitKiplet } from './kiplets/page';
import { findPage } from './pages';
import { drawPicture, tileOf } from './pages/pictures';
import { type PlannedFailure, PlannedFailures } from './planned-failures';
import { type PushMessage, PushStreams } from './push-streams';
import { Relay } from './relay';
import { type RequestOptions, type SignRequest, SignRequests } from './sign-requests';
import { progressOf, tools } from './tools';

export interface Backend extends Server {
  state: State;
  /** All API calls so far, and the pages that web views have requested. */
  log: { call: string; headers: IncomingHttpHeaders; body: Json }[];
  /** Creates a sign request. Its `reports` contain the answers of wallets. */
  createRequest(options: RequestOptions): SignRequest;
  /**
   * Sends the request to the wallet that has called last. With `opened`, the message counts as tapped. Returns `false`
   * if the wallet can't be reached.
   */
  push(request: SignRequest, opened?: boolean): boolean;
  /** Sends any message to the wallet that has called last. Returns `false` if it can't be reached. */
  sendPush(message: PushMessage): boolean;
  failNext(failure: PlannedFailure): void;
  failures: PlannedFailures;
  /** Makes all devices refresh their tokens before their next call. */
  expireTokens(): void;
}

interface Options {
  port?: number;
  ledger?: LedgerServer;
}

const { shop } = accounts;
const apiBase = '/api/v1/app';

export async function startBackend({ port = 0, ledger }: Options = {}): Promise<Backend> {
  const failures = new PlannedFailures();
  const streams = new PushStreams();

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { headers, method } = request;
    const address = readAddress(request.url ?? '', state.url);
    const { pathname } = address;
    // Pages in web views have no origin. They are recognised by the token in the path. Pictures are public.
    const [, launch, followed] = pathname.match(/^\/kiplets\/([\w-]+)(?:\/([\w-]+))?$/) ?? [];
    const isPicture = /^\/(avatar|pictures)\//.test(pathname);
    if (!isPicture && !isWelcome(headers, state.url, launch ? 'null' : state.appOrigin))
      throw new Failure(403, 'Not for this page.');
    if (headers.origin) allowReading(headers.origin, response);
    if (method === 'OPTIONS') return void response.writeHead(204).end();

    if (pathname.startsWith(`${apiBase}/`)) return answerCall(request, response, address);
    if (method === 'POST') {
      const body = await readBody(request);
      if (launch && followed === 'share') return send(response, 200, shareOf(launch, body, state));
      if (launch) return send(response, 200, submitKiplet(launch, body, state));
      if (pathname === '/sandbox/relay') return answerWebView(body, response);
      const tool = Object.hasOwn(tools, pathname) && tools[pathname];
      if (!tool) throw new Failure(404, 'There is nothing here.');
      return send(response, 200, tool(backend, body));
    }

    if (launch && followed) return send(response, 200, followRequest(launch, followed, state));
    const [, area, id = ''] = pathname.match(/^\/sandbox\/(push|requests)\/([\w-]+)$/) ?? [];
    if (area === 'push') return streams.open(id, response);
    if (area === 'requests') return send(response, 200, progressOf(state.requests.get(id)));
    sendPage(address, response);
  }

  async function answerCall(request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> {
    const { headers, method = '' } = request;
    // A website can't send this header unless the browser has asked this server first.
    if (!headers['x-kelvo-net']) throw new Failure(403, 'The header X-Kelvo-Net is missing.');
    const path = address.pathname.slice(apiBase.length);
    const found = findCall(method, path);
    const name = `${method} ${found?.call.path ?? path}`;
    const body = await readBody(request);
    backend.log.push({ call: name, headers, body });
    await failures.strike(name, response);
    // The planned failure has already answered, or the client has closed the connection.
    if (response.headersSent || response.destroyed) return;
    if (!found) throw new Failure(404, `There is no call ${name}.`);

    const { call, values } = found;
    const details = { state, headers, path: values, query: address.searchParams, body };
    if (call.open) return send(response, 200, call.answer(details));
    const device = state.devices.authenticate(headers.authorization, call.path === '/refresh-token');
    send(response, 200, call.answer({ ...details, device }));
  }

  async function answerWebView(body: Json, response: ServerResponse): Promise<void> {
    const address = relay.addressOf(body.uri);
    if (!address) return send(response, 200, { error: 'This address is not served here.' });
    const name = `GET ${address.pathname}`;
    const headers = { ...Object(body.headers), 'user-agent': body.userAgent };
    backend.log.push({ call: name, headers, body: {} });
    await failures.strike(name, response);
    if (!response.headersSent) send(response, 200, relay.fetch(address, body.headers));
  }

  function sendPage(address: URL, response: ServerResponse): void {
    const picture = drawPicture(address.pathname);
    if (picture) return void response.writeHead(200, { 'Content-Type': 'image/svg+xml' }).end(picture);
    const relayed = relay.get(address.pathname);
    // The page was made for one user, so the browser must not store it.
    if (relayed) response.setHeader('Cache-Control', 'no-store');
    const page = relayed ?? findPage(address, {}, state);
    response.writeHead(page ? 200 : 404, { 'Content-Type': 'text/html; charset=utf-8' }).end(page ?? 'Not found');
  }

  const server = await serve(port, (request, response) =>
    respond(request, response).catch((error: unknown) => refuse(request, response, error)),
  );
  const state: State = {
    url: server.url,
    appOrigin: '',
    devices: new Devices(),
    requests: new SignRequests({ name: shop.name, icon_url: tileOf(shop.name, server) }),
    launches: new Launches(),
    ledger,
    nodes: ledger?.settings.nodes ?? settings.nodes,
    termsVersion: 1,
    swapNetworks: 'XAHAU',
    serviceFee: '0',
  };
  const relay = new Relay(state);

  const backend: Backend = {
    ...server,
    state,
    log: [],
    createRequest: (options) => state.requests.create(options),
    push(request, opened) {
      const device = state.devices.latest;
      if (device) state.requests.list(request, device);
      const { application, custom_instruction: body = 'Open it to see what it is about.' } = request;
      const data = { category: 'SIGNTX', payload: request.uuid };
      return backend.sendPush({ data, title: `${application?.name} asks you to sign`, body, opened });
    },
    sendPush(message) {
      const device = state.devices.latest;
      return streams.send(device?.pushToken, message, device ? state.requests.pendingOf(device).length : 0);
    },
    failNext: (failure) => failures.add(failure),
    failures,
    expireTokens() {
      for (const device of state.devices.all()) device.mustRefresh = true;
    },
  };
  return backend;
}

function readAddress(path: string, base: string): URL {
  try {
    decodeURIComponent(path);
    return new URL(path, base);
  } catch {
    throw new Failure(400, 'The address is malformed.');
  }
}

function allowReading(origin: string, response: ServerResponse): void {
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PATCH, DELETE');
  response.setHeader('Access-Control-Allow-Headers', 'authorization, content-type, x-kelvo-net, x-kelvo-digest');
  response.setHeader('Access-Control-Max-Age', '600');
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

function refuse({ method, url }: IncomingMessage, response: ServerResponse, error: unknown): void {
  const { code, status, message } = error instanceof Failure ? error : new Failure(500, String(error));
  // Wrong tokens and faults of this server must be noticed.
  if (status === 401 || !(error instanceof Failure)) console.warn(`${method} ${url}: ${message}`);
  send(response, status, { error: { code, reference: `SANDBOX-${code}`, message } });
}

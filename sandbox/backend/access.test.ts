/*
 * Starts one backend for the whole file and sends it raw HTTP requests from a table of callers,
 * comparing only the status of each answer. `ask` builds a request from a row's method, path,
 * headers and body, and resolves as soon as the status is known. The rows share the server, so a
 * request that brought it down would also fail the plain `GET /` that follows it.
 */
import { request } from 'node:http';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type Backend, startBackend } from '.';

const appOrigin = 'http://127.0.0.1:8080';
const evil = 'https://evil.example';
let backend: Backend;

beforeAll(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  backend = await startBackend();
  backend.state.appOrigin = appOrigin;
});
afterAll(() => backend.close());

/** Sends a request with any path and any header, which `fetch` doesn't allow. */
const ask = (method: string, path: string, headers: Record<string, string> = {}, body = '') =>
  new Promise<number | undefined>((resolve, reject) => {
    const { port } = new URL(backend.url);
    const sent = request({ port, host: '127.0.0.1', method, path, headers }, (response) => {
      // The body is of no interest, but it has to be read to its end, or the connection would stay
      // occupied.
      response.resume();
      resolve(response.statusCode);
    });
    sent.on('error', reject).end(body);
  });

const addUser = '/api/v1/app/add-user';
const ownHeader = { 'X-Kelvo-Net': 'MAINNET' };

test.each<[string, number, string, string, Record<string, string>, string?]>([
  ['the app', 200, 'POST', addUser, { ...ownHeader, Origin: appOrigin }],
  ['the app at localhost', 200, 'POST', addUser, { ...ownHeader, Origin: 'http://localhost:8080' }],
  ['another program', 200, 'POST', '/sandbox/set', {}],
  ['the shop', 200, 'POST', '/sandbox/requests', { Origin: 'OWN' }, '{"request_json":{}}'],
  ['another website', 403, 'POST', '/sandbox/fail', { Origin: evil }, '{"call":"POST /ping","raw":"forged"}'],
  ['another website that asks for permission', 403, 'OPTIONS', addUser, { Origin: evil }],
  ['a frame without an origin', 403, 'POST', '/sandbox/requests', { Origin: 'null' }, '{"request_json":{}}'],
  ['a domain that leads to this machine', 403, 'POST', '/sandbox/set', { Host: 'evil.example' }],
  ['an image on another website', 403, 'GET', '/api/v1/app/pending-payloads', {}],
  ['an invalid address', 400, 'GET', 'http://[', {}],
  ['an invalid name in the path', 400, 'GET', '/api/v1/app/account-info/%E0%A4%A', ownHeader],
  ['a body that is not JSON', 400, 'POST', '/sandbox/relay', {}, '{'],
  ['a body that is too long', 413, 'POST', '/sandbox/requests', {}, 'x'.repeat(1_000_001)],
  ['a path that names a member of all objects', 404, 'POST', '/constructor', {}, '{}'],
  ['a picture on a page in a web view', 200, 'GET', '/pictures/tile/A', { Origin: 'null' }],
  ['an unknown launch', 200, 'POST', '/kiplets/constructor', { Origin: 'null' }],
])('answers %s with status %i', async (_, status, method, path, headers, body) => {
  // The table is built before `beforeAll` runs, when the address of the backend isn't known yet.
  // That is why a row says `OWN`, which is replaced here in the JSON text of its headers.
  const own = JSON.parse(JSON.stringify(headers).replace('OWN', backend.url));
  expect(await ask(method, path, own, body)).toBe(status);
  // The server still answers after every wrong request.
  expect(await ask('GET', '/')).toBe(200);
});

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

/** Unlike `fetch` it sends any path and any header. */
const ask = (method: string, path: string, headers: Record<string, string> = {}, body = '') =>
  new Promise<number | undefined>((resolve, reject) => {
    const { port } = new URL(backend.url);
    const sent = request({ port, host: '127.0.0.1', method, path, headers }, (response) => {
      response.resume();
      resolve(response.statusCode);
    });
    sent.on('error', reject).end(body);
  });

const addUser = '/api/v1/app/add-user';
const ownHeader = { 'X-Kelvo-Net': 'MAINNET' };

test.each<[string, number, string, string, Record<string, string>, string?]>([
  ['the app', 200, 'POST', addUser, { ...ownHeader, Origin: appOrigin }],
  ['the app under the other name', 200, 'POST', addUser, { ...ownHeader, Origin: 'http://localhost:8080' }],
  ['another program', 200, 'POST', '/sandbox/set', {}],
  ['the shop', 200, 'POST', '/sandbox/requests', { Origin: 'OWN' }, '{"request_json":{}}'],
  ['another site', 403, 'POST', '/sandbox/fail', { Origin: evil }, '{"call":"POST /ping","raw":"forged"}'],
  ['another site that asks first', 403, 'OPTIONS', addUser, { Origin: evil }],
  ['a frame without origin', 403, 'POST', '/sandbox/requests', { Origin: 'null' }, '{"request_json":{}}'],
  ['a name that was bent to lead here', 403, 'POST', '/sandbox/set', { Host: 'evil.example' }],
  ["another site's picture", 403, 'GET', '/api/v1/app/pending-payloads', {}],
  ['nonsense in the path', 400, 'GET', 'http://[', {}],
  ['nonsense in a name', 400, 'GET', '/api/v1/app/account-info/%E0%A4%A', ownHeader],
  ['no JSON', 400, 'POST', '/sandbox/relay', {}, '{'],
  ['an endless body', 413, 'POST', '/sandbox/requests', {}, 'x'.repeat(1_000_001)],
  ['an inherited name', 404, 'POST', '/constructor', {}, '{}'],
  ['a picture on a page in a web view', 200, 'GET', '/pictures/tile/A', { Origin: 'null' }],
  ['a launch that never was', 200, 'POST', '/kiplets/constructor', { Origin: 'null' }],
])('%s gets %i', async (_, status, method, path, headers, body) => {
  const own = JSON.parse(JSON.stringify(headers).replace('OWN', backend.url));
  expect(await ask(method, path, own, body)).toBe(status);
  // Whatever came, the next one is served.
  expect(await ask('GET', '/')).toBe(200);
});

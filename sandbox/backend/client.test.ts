import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Endpoints } from '#/base/endpoints';
import { settings } from '#/base/settings';
import { NetworkService } from '#/ledger/network/network-service';
import { ApiService } from '#/services/api-service';
import { BackendService } from '#/services/backend-service';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { type Backend, startBackend } from './index';
import type { PlannedFailure } from './planned-failures';

/** The client talks to the sandbox, which checks every token as exactly as the real backend does. */
let backend: Backend;
const send = globalThis.fetch;

beforeAll(async () => {
  backend = await startBackend();
  vi.stubGlobal('fetch', (address: string, options: RequestInit) =>
    send(address.replace(new URL(settings.apiUrl).origin, backend.url), options),
  );
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await backend.close();
});

beforeEach(async () => {
  await openTestStorage();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await NetworkService.initialize(CoreRepository.getSettings());
  await ApiService.initialize();
  const { user, device } = await BackendService.initUser();
  const accessToken = await BackendService.activateDevice(user, device);
  await ProfileRepository.saveProfile({ accessToken });
  backend.log.length = 0;
});
afterEach(() => {
  vi.restoreAllMocks();
  ApiService.timeoutSec = 100;
});

const ping = () => ApiService.fetch(Endpoints.Ping, 'POST', undefined, {});
const calls = () => backend.log.map(({ call }) => call);

test('each request has a token of its own', async () => {
  await Promise.all([ping(), ping(), ping()]);
  expect(console.warn).not.toHaveBeenCalled();
  expect(backend.log[0]?.headers).toMatchObject({ 'user-agent': 'Kelvo', 'x-kelvo-net': 'MAINNET' });
  expect(ProfileRepository.getProfile()?.idempotency).toBeGreaterThanOrEqual(3);
});

test('tokens are renewed once for all who need it, and the requests repeated', async () => {
  backend.expireTokens();
  await Promise.all([ping(), ping()]);
  expect(calls().filter((call) => call === 'POST /refresh-token')).toHaveLength(1);
  expect(calls().filter((call) => call === 'POST /ping')).toHaveLength(4);
  expect(ProfileRepository.getProfile()?.bearerHash).toBeTruthy();

  backend.failNext({ call: 'POST /ping', code: 890, status: 400, times: 3 });
  await expect(ping()).rejects.toThrow('giving up');
  expect(calls().filter((call) => call === 'POST /ping')).toHaveLength(6);
});

test('a restarted app goes on with the tokens that it had', async () => {
  backend.expireTokens();
  await ping();
  CoreRepository.saveSettings({ initialized: true });
  await ApiService.initialize(CoreRepository.getSettings());
  await ping();
  expect(console.warn).not.toHaveBeenCalled();
});

test('a late answer is not waited for', async () => {
  ApiService.timeoutSec = 0.05;
  backend.failNext({ call: 'POST /ping', delayMs: 300 });
  await expect(ping()).rejects.toThrow('too long');
});

test.each<[string, Omit<PlannedFailure, 'call'>, string]>([
  ['POST /add-user', { status: 500 }, 'Api error 500'],
  ['POST /add-user', { raw: 'no json' }, 'an answer that Kelvo could not read'],
  ['POST /add-user', { raw: '{"user":{}}' }, 'Cannot add the device to the Kelvo'],
  ['POST /activate-device', { raw: '{}' }, 'Cannot active the device!'],
])('%s, answered with %j, fails', async (call, failure, message) => {
  backend.failNext({ call, ...failure });
  const registration = BackendService.initUser().then(({ user, device }) =>
    BackendService.activateDevice(user, device),
  );
  await expect(registration).rejects.toThrow(message);
});

test('without a connection the user is told to check it', async () => {
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await expect(BackendService.initUser()).rejects.toThrow('check your connection');
});

test('a ping brings the profile up to date, unless it is incomplete', async () => {
  const current = { username: 'Sandbox user', swapNetworks: 'XAHAU' };
  await BackendService.ping();
  expect(ProfileRepository.getProfile()).toMatchObject(current);
  backend.failNext({ call: 'POST /ping', raw: '{"auth":{"user":{"name":"Somebody"}},"env":{}}' });
  await BackendService.ping();
  expect(ProfileRepository.getProfile()).toMatchObject(current);
});

/**
 * Connects the app's services to a new backend, for tests in Node.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, afterEach, beforeAll, beforeEach, vi } from 'vitest';
import { GetDeviceUniqueId } from '#/base/device';
import { settings } from '#/base/settings';
import { NetworkService } from '#/ledger/network/network-service';
import { PushMessaging } from '#/platform/modules/push-messaging';
import { ApiService } from '#/services/api-service';
import { BackendPresence } from '#/services/backend-presence';
import { PushAccounts } from '#/services/push-accounts';
import { Registration } from '#/services/registration';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { type Backend, startBackend } from '.';

/** Call this once at the top of a test file. Each test then starts with a new installation. */
export function serveBackend() {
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
    await backend?.close();
  });

  beforeEach(async () => {
    // What the app asks for by itself after a failure would meet the failures that a later test has planned.
    vi.spyOn(BackendPresence, 'askAgain').mockResolvedValue();
    await openTestStorage();
    await NetworkService.initialize(CoreRepository.getSettings());
    await ApiService.initialize();
    await PushAccounts.initialize();
    await Registration.initialize();
    const identity = { user: randomUUID(), uuid: randomUUID(), uniqueId: GetDeviceUniqueId() };
    const accessToken = backend.state.devices.activate(identity, await PushMessaging.getToken());
    ApiService.setToken(accessToken);
    await ProfileRepository.saveProfile({ uuid: identity.user, deviceUUID: identity.uuid, accessToken });
    backend.log.length = 0;
  });
  afterEach(() => {
    vi.restoreAllMocks();
  });

  return {
    get backend() {
      return backend;
    },
  };
}

/*
 * Lets the app's own services and storage talk to a sandbox backend, and checks that tokens,
 * registrations and push settings survive trouble. A test usually plans the trouble first, with
 * `failNext`, `expireTokens` or `forgetAll`, because it has to be in place before the call that it
 * affects. Then it makes real calls and compares the backend's log, the stored profile or the
 * backend's device with what should have happened. The number and order of the logged calls matter
 * as much as their results, since they reveal needless renewals and registrations.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { GetDeviceUniqueId } from '#/base/device';
import { Endpoints } from '#/base/endpoints';
import type { AccessLevels } from '#/base/enums';
import { Preferences } from '#/base/preferences';
import { unless } from '#/base/unless';
import { ApiService } from '#/services/api-service';
import { BackendService } from '#/services/backend-service';
import { PushAccounts } from '#/services/push-accounts';
import { Registration } from '#/services/registration';
import { AccountRepository, CoreRepository, ProfileRepository } from '#/storage/repositories';
import { Devices } from './devices';
import type { PlannedFailure } from './planned-failures';
import { serveBackend } from './testing';

/** The app's real client talks to the sandbox, which checks every token as strictly as the real backend. */
const sandbox = serveBackend();

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  // The limits belong to the shared `ApiService`, and several tests shorten them. Without this,
  // the next test would inherit a limit of a fraction of a second.
  Object.assign(ApiService, { timeoutSec: 100, renewalSec: 10 });
});

/**
 * Goes straight to `ApiService`. `BackendService.ping` also updates the profile, which most tests
 * here don't need.
 */
const ping = () => ApiService.fetch(Endpoints.Ping, 'POST', undefined, {});
const calls = () => sandbox.backend.log.map(({ call }) => call);
const addAccount = (address: string, accessLevel: AccessLevels = 'Full') =>
  AccountRepository.add({ address, label: address, accessLevel, encryptionLevel: 'None', type: 'Tangem' });

test('each request has a new token', async () => {
  await Promise.all([ping(), ping(), ping()]);
  expect(console.warn).not.toHaveBeenCalled();
  expect(sandbox.backend.log[0]?.headers).toMatchObject({ 'user-agent': 'Kelvo', 'x-kelvo-net': 'MAINNET' });
  // A lower bound, so that requests made before the test don't matter.
  expect(ProfileRepository.getProfile()?.idempotency).toBeGreaterThanOrEqual(3);
});

test('renews the tokens once for all requests that need it, and repeats these', async () => {
  sandbox.backend.expireTokens();
  // This request fails after the others already have their new tokens.
  sandbox.backend.failNext({ call: 'POST /ping', delayMs: 500 });
  await Promise.all([ping(), ping()]);
  expect(calls().filter((call) => call === 'POST /refresh-token')).toHaveLength(1);
  // Both pings are refused once and then repeated, which makes four. The late refusal must lead
  // only to a repetition, not to a second refresh.
  expect(calls().filter((call) => call === 'POST /ping')).toHaveLength(4);
  expect(ProfileRepository.getProfile()?.bearerHash).toBeTruthy();

  // The first refusal leads to a refresh, the second one hits the repetition. Then the app has to
  // stop, or it would go round in circles. The two pings bring the total from four to six.
  sandbox.backend.failNext({ call: 'POST /ping', code: 890, status: 400, times: 2 });
  await expect(ping()).rejects.toThrow('giving up');
  expect(calls().slice(-3)).toEqual(['POST /ping', 'POST /refresh-token', 'POST /ping']);
  expect(calls().filter((call) => call === 'POST /ping')).toHaveLength(6);
});

test('a request without an answer ends after the time limit, and no longer takes up a connection', async () => {
  // Without a mock implementation the spy passes calls on to the real `fetch` and only records
  // their options, among them the signal that is checked below.
  const send = vi.spyOn(globalThis, 'fetch');
  ApiService.timeoutSec = 0.2;
  sandbox.backend.failNext({ call: 'POST /ping', until: () => new Promise(() => {}) });
  await expect(ping()).rejects.toThrow('took too long');
  expect(send.mock.lastCall?.[1]?.signal?.aborted).toBe(true);
});

test('keeps using its tokens after a restart of the app', async () => {
  sandbox.backend.expireTokens();
  // The app now holds renewed tokens, so it is these that have to survive the restart, not those
  // from the registration.
  await ping();
  CoreRepository.saveSettings({ initialized: true });
  await ApiService.initialize(CoreRepository.getSettings());
  await ping();
  expect(console.warn).not.toHaveBeenCalled();
});

test('renews the tokens again if the new ones have got lost', async () => {
  const { devices } = sandbox.backend.state;
  // Refreshes on the backend directly, past the app. The backend then has new tokens of which the
  // app never hears, as if the answer had got lost on its way.
  const renew = () => devices.latest && devices.refresh(devices.latest, ProfileRepository.getProfile()?.refreshToken);
  renew();
  await ping();
  renew();
  await ping();
  expect(console.warn).not.toHaveBeenCalled();
});

describe('if a renewal of the tokens takes too long', () => {
  beforeEach(() => {
    ApiService.renewalSec = 0.3;
  });

  /** Resolves when the test calls `release`, or at its end. */
  const hold = () => {
    // A promise runs its function at once, so `release` is already the real one when `hold`
    // returns. Releasing twice does no harm, because a promise resolves only once.
    let release = () => {};
    const held = new Promise<void>((resolve) => {
      release = resolve;
    });
    onTestFinished(() => release());
    return { held, release };
  };

  test.each([
    ['too old', () => sandbox.backend.expireTokens()],
    ['unknown to the backend', () => sandbox.backend.state.devices.forgetAll()],
  ])('calls whose tokens are %s renew them again, and succeed', async (_, begin) => {
    begin();
    const { held } = hold();
    // Only the first refresh is held, and the test never releases it itself. The pings can
    // therefore succeed only through a second refresh, after the limit of 0.3 seconds.
    sandbox.backend.failNext({ call: 'POST /refresh-token', until: () => held });
    await Promise.all([ping(), ping()]);
  });

  test('late tokens are used, even while another renewal has no answer', async () => {
    sandbox.backend.expireTokens();
    const [first, second] = [hold(), hold()];
    const answer = (until: () => Promise<void>) => sandbox.backend.failNext({ call: 'POST /refresh-token', until });
    // The first refresh runs into the limit of 0.3 seconds, which leads to a second one. The
    // longer limit set here keeps that second one waiting.
    answer(() => {
      ApiService.renewalSec = 100;
      return first.held;
    });
    // When the second refresh arrives, it lets the first one go and is held itself. The ping can
    // thus end only with the late tokens of the first.
    answer(() => {
      first.release();
      return second.held;
    });
    await ping();
  });

  test.each(['request', 'answer'])('a late %s does not make newer tokens invalid', async (late) => {
    sandbox.backend.expireTokens();
    const { held, release } = hold();
    // A late request reaches the backend's refresh only after newer tokens exist. With a late
    // answer, the backend has done its work in time, but the app hears of it too late.
    if (late === 'request') sandbox.backend.failNext({ call: 'POST /refresh-token', until: () => held });
    else {
      const send = globalThis.fetch;
      let renewals = 0;
      vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, options) => {
        const answer = await send(address, options);
        const { signal } = options ?? {};
        const isRenewal = String(address).endsWith(Endpoints.RefreshToken);
        // Only the first renewal is held back, after the backend has answered it. The later ones
        // pass, so the app can get newer tokens in the meantime.
        if (signal && isRenewal && ++renewals === 1) await unless(signal, held);
        return answer;
      });
    }
    await ping();
    // The late renewal now goes on while the app already uses newer tokens. The ping after it
    // shows that these still work, and the one after `expireTokens` that they can still be
    // renewed.
    release();
    await ping();
    sandbox.backend.expireTokens();
    await ping();
    expect(console.warn).not.toHaveBeenCalled();
  });
});

test('is recognised after a restart of the backend, by a token that nobody else can read', async () => {
  const { accessToken = '', deviceUUID } = ProfileRepository.getProfile() ?? {};
  // Reads the token the way an unencrypted one could be read. Neither of the device's ids may show
  // up in it.
  const told = Buffer.from(accessToken, 'base64url').toString();
  for (const secret of [GetDeviceUniqueId(), String(deviceUUID)]) expect(told).not.toContain(secret);
  // An empty collection stands for a restarted backend. The log then has a refresh but no `POST
  // /activate-device`, so the old tokens were enough to recognise the device.
  sandbox.backend.state.devices = new Devices();
  await ping();
  expect(calls()).toEqual(['POST /ping', 'POST /refresh-token', 'POST /ping']);
});

test('a second registration does not keep the tokens of the first one', async () => {
  sandbox.backend.expireTokens();
  await ping();
  await ProfileRepository.saveProfile(await Registration.register());
  CoreRepository.saveSettings({ initialized: true });
  // Empties the same array that the backend writes to, so that only the calls after the second
  // registration are compared.
  sandbox.backend.log.length = 0;
  await ApiService.initialize(CoreRepository.getSettings());
  await ping();
  // The refresh comes first, so no ping was sent with older tokens and refused before it.
  expect(calls()).toEqual(['POST /refresh-token', 'POST /ping']);
});

describe('when the backend has forgotten the device', () => {
  const identity = () => {
    const { uuid, deviceUUID } = ProfileRepository.getProfile() ?? {};
    return { uuid, deviceUUID };
  };
  const count = (name: string) => calls().filter((call) => call === name).length;

  test('the app registers again with the same ids, once for all requests', async () => {
    // Gives the device a hash, which belongs to its old tokens.
    sandbox.backend.expireTokens();
    await ping();
    const before = identity();
    sandbox.backend.state.devices.forgetAll();
    // This request fails after the others already have their new token.
    sandbox.backend.failNext({ call: 'POST /ping', delayMs: 500 });
    await Promise.all([ping(), ping(), ping()]);
    // Three pings share one activation. No `/add-user` means that no new ids were requested.
    expect([count('POST /activate-device'), count('POST /add-user')]).toEqual([1, 0]);
    expect(identity()).toEqual(before);

    // Drops the warnings from before the restart, so that the last check covers only what comes
    // after it.
    vi.mocked(console.warn).mockClear();
    CoreRepository.saveSettings({ initialized: true });
    await ApiService.initialize(CoreRepository.getSettings());
    await ping();
    expect(console.warn).not.toHaveBeenCalled();
  });

  test('the app gets new ids if the old ones are refused', async () => {
    const before = identity();
    sandbox.backend.state.devices.forgetAll();
    // Refuses the old ids. The app then has to ask `/add-user` for new ones and activate the
    // device with those.
    sandbox.backend.failNext({ call: 'POST /activate-device', status: 404 });
    await ping();
    const after = identity();
    expect(after).not.toEqual(before);
    expect(sandbox.backend.state.devices.latest).toMatchObject({ user: after.uuid, uuid: after.deviceUUID });
    const [registration] = sandbox.backend.log.filter(({ call }) => call === 'POST /add-user');
    // A request for new ids must not carry the credentials of the old ones.
    expect(registration?.headers).not.toHaveProperty('authorization');
  });

  test('a slow registration of new ids is not repeated when the tokens are renewed again', async () => {
    sandbox.backend.state.devices.forgetAll();
    sandbox.backend.failNext({ call: 'POST /activate-device', status: 404, times: 2 });
    ApiService.renewalSec = 0.3;
    // Holds the answer to `/add-user` until the old ids have been tried, and refused, a second
    // time. This happens because the first renewal exceeds 0.3 seconds. The second renewal then
    // has to wait for the registration that is already under way instead of starting another, so
    // `/add-user` is called once.
    const until = async () => {
      ApiService.renewalSec = 100;
      await expect.poll(() => count('POST /activate-device')).toBe(2);
    };
    sandbox.backend.failNext({ call: 'POST /add-user', until });
    await ping();
    expect(count('POST /add-user')).toBe(1);
  });

  test('the app registers again after any answer with status 401, even to a refresh of the tokens', async () => {
    sandbox.backend.state.devices.forgetAll();
    // The answer is HTML and has no error code, so the app can go by the status alone.
    sandbox.backend.failNext({ call: 'POST /ping', status: 401, raw: '<html>Who are you?</html>' });
    await ping();
    expect(count('POST /activate-device')).toBe(1);

    sandbox.backend.expireTokens();
    sandbox.backend.failNext({ call: 'POST /refresh-token', status: 401, code: 7 });
    await ping();
    expect(count('POST /activate-device')).toBe(2);
  });

  test.each<[string, PlannedFailure[]]>([
    ['can no longer be reached', [{ call: 'POST /activate-device', drop: true }]],
    ['is being started', [{ call: 'POST /activate-device', status: 503, raw: '<html>Try again later.</html>' }]],
    ['is too busy', [{ call: 'POST /activate-device', status: 429 }]],
    [
      'accepts no device',
      [
        { call: 'POST /activate-device', status: 500 },
        { call: 'POST /add-user', status: 500 },
      ],
    ],
    ['refuses the new token, too', [{ call: 'POST /ping', status: 401 }]],
  ])('the app reports the first error and keeps its ids if the backend %s', async (_, failures) => {
    const before = identity();
    sandbox.backend.state.devices.forgetAll();
    // Has to be planned before the failures of the row, because one of them is for `POST /ping` as
    // well and must hit the repetition. Whatever goes wrong during the recovery, the caller gets
    // the error that started it, recognisable by its reference.
    sandbox.backend.failNext({ call: 'POST /ping', raw: '{"error":{"reference":"FIRST"}}', status: 401 });
    for (const failure of failures) sandbox.backend.failNext(failure);
    await expect(ping()).rejects.toMatchObject({ reference: 'FIRST' });
    expect(identity()).toEqual(before);
    // The planned failures are used up, so this ping shows that the app can still recover with the
    // ids it kept.
    await ping();
  });

  test('a call that is refused for another reason keeps the device as it is', async () => {
    const known = sandbox.backend.state.devices.latest;
    sandbox.backend.failNext({ call: 'GET /pending-payloads', status: 401, times: 2 });
    await expect(ApiService.fetch(Endpoints.PendingPayloads, 'GET')).rejects.toMatchObject({ code: 401 });
    // `toBe` compares the object itself: a device that was activated again would be another one,
    // even with the same ids.
    expect(sandbox.backend.state.devices.latest).toBe(known);
    await ping();
    expect(count('POST /activate-device')).toBe(0);
  });

  test('calls beside those that are refused for another reason succeed', async () => {
    // Each of the first three pings waits for a call that is refused twice, which makes six.
    // Between its two refusals that call renews the tokens, so the waiting ping is refused for its
    // old one. The fourth ping meets no planned failure and succeeds, after three refreshes in
    // all.
    sandbox.backend.failNext({ call: 'GET /pending-payloads', status: 401, times: 6 });
    // Each refused call replaces the tokens, here while the other call is under way.
    const until = () => ApiService.fetch(Endpoints.PendingPayloads, 'GET').catch(() => undefined);
    sandbox.backend.failNext({ call: 'POST /ping', until, times: 3 });
    await ping();
    expect([count('POST /refresh-token'), count('POST /ping')]).toEqual([3, 4]);
  });

  test('a call that is refused after a refresh of the tokens reports why it was refused', async () => {
    // The first answer leads to a refresh, the second one refuses the repetition. Here the caller
    // needs the later error, with code 7, because the first one only said that the tokens were out
    // of date.
    sandbox.backend.failNext({ call: 'GET /pending-payloads', status: 400, code: 890 });
    sandbox.backend.failNext({ call: 'GET /pending-payloads', status: 401, code: 7 });
    await expect(ApiService.fetch(Endpoints.PendingPayloads, 'GET')).rejects.toMatchObject({ code: 7 });
  });

  test('it is registered only once, even if the backend refuses the accounts that want push messages', async () => {
    await addAccount('rA');
    sandbox.backend.state.devices.forgetAll();
    sandbox.backend.failNext({ call: 'POST /private-account-info', status: 401, times: 2 });
    await ping();
    // The app restores the push settings without making the ping wait for it, so the test has to
    // poll. The two calls are the refused one and its repetition, and neither may lead to another
    // registration.
    await expect.poll(() => count('POST /private-account-info')).toBe(2);
    expect(count('POST /activate-device')).toBe(1);
  });

  test('the switch for push messages shows what the user wants, even if the backend does not know it yet', async () => {
    await addAccount('rA');
    sandbox.backend.state.devices.forgetAll();
    sandbox.backend.failNext({ call: 'POST /private-account-info', status: 500 });
    await ping();
    await expect.poll(() => count('POST /private-account-info')).toBe(1);
    // The backend has refused to store the setting, so `true` can only come from what the app
    // remembers.
    expect(await BackendService.privateAccountInfo('rA', 'rA')).toEqual({ push: true });

    // Now the switch itself is the first to find out. The app's own call to the backend is slower than its repetition.
    sandbox.backend.state.devices.forgetAll();
    for (const delayMs of [0, 500]) sandbox.backend.failNext({ call: 'POST /private-account-info', delayMs });
    expect(await BackendService.privateAccountInfo('rA', 'rA')).toEqual({ push: true });

    await BackendService.privateAccountInfo('rA', 'rA', false);
    expect(await BackendService.privateAccountInfo('rA', 'rA')).toEqual({ push: false });
  });

  test('push messages stay off if the user turns them off while the app asks for them again', async () => {
    await addAccount('rA');
    const { devices } = sandbox.backend.state;
    devices.forgetAll();
    // The connection breaks, so the wish for push messages is still open when `restorePushes` is
    // called below.
    sandbox.backend.failNext({ call: 'POST /private-account-info', drop: true });
    await ping();
    await expect.poll(() => count('POST /private-account-info')).toBe(1);
    sandbox.backend.failNext({ call: 'POST /private-account-info', delayMs: 500 });
    // Not awaited yet: its call is slowed down by 500 ms, and the user turns the messages off
    // meanwhile. If the late call still won, the backend would end up with `true`.
    const restored = BackendService.restorePushes();
    await BackendService.privateAccountInfo('rA', 'rA', false);
    await restored;
    expect(await BackendService.privateAccountInfo('rA', 'rA')).toEqual({ push: false });

    // Now the switch itself is the first to find out that the backend has forgotten the device.
    await BackendService.privateAccountInfo('rA', 'rA', true);
    devices.forgetAll();
    await BackendService.privateAccountInfo('rA', 'rA', false);
    // This ping gives the app a chance to send old wishes again. It must not bring back the `true`
    // from before.
    await BackendService.ping();
    expect(await BackendService.privateAccountInfo('rA', 'rA')).toEqual({ push: false });
  });

  test.each([403, 404, 409, 500])('an answer with status %i does not mean that', async (status) => {
    sandbox.backend.failNext({ call: 'POST /ping', status });
    await expect(ping()).rejects.toMatchObject({ code: status });
    // A single ping in the log: no refresh, no registration and no repetition.
    expect(calls()).toEqual(['POST /ping']);
  });

  test('the app tells it again who wants push messages, until the backend has accepted it', async () => {
    // The first two accounts get an explicit choice below, the last two don't. Of those, the one
    // with full access counts as wanting messages, while the one that can only be watched doesn't.
    await addAccount('wanted', 'Readonly');
    await addAccount('unwanted');
    await addAccount('from earlier');
    await addAccount('watched', 'Readonly');
    await BackendService.privateAccountInfo('wanted', 'wanted', true);
    await BackendService.privateAccountInfo('unwanted', 'unwanted', false);
    await PushAccounts.initialize();

    const { devices } = sandbox.backend.state;
    devices.forgetAll();
    sandbox.backend.failNext({ call: 'POST /private-account-info', drop: true, times: 2 });
    await ping();
    // Two calls come from the explicit choices above, two from the dropped attempts to restore
    // `wanted` and `from earlier`. The next ping of `BackendService` repeats these two, which
    // makes six, and the one after that has nothing left to send.
    await expect.poll(() => count('POST /private-account-info')).toBe(4);
    expect(devices.latest?.pushAccounts.size).toBe(0);
    await PushAccounts.initialize();
    await BackendService.ping();
    // Both calls are sent at the same time, so either may arrive first.
    expect(Object.fromEntries(devices.latest?.pushAccounts ?? [])).toEqual({ wanted: true, 'from earlier': true });
    await BackendService.ping();
    expect(count('POST /private-account-info')).toBe(6);
  });
});

test('an account that is removed without a connection leaves no address behind', async () => {
  const account = await addAccount('rA');
  await BackendService.privateAccountInfo('rA', 'rA', true);
  await AccountRepository.purge(account);
  // The setting is a list in JSON, so this text means that no address is left in it.
  expect(await Preferences.get('PUSH_ACCOUNTS')).toBe('[]');
});

test('rejects if the answer takes too long', async () => {
  ApiService.timeoutSec = 0.05;
  // Unlike an answer that never comes, this one does arrive, but 250 ms after the limit.
  sandbox.backend.failNext({ call: 'POST /ping', delayMs: 300 });
  await expect(ping()).rejects.toThrow('too long');
});

// Each row breaks the registration at another point: a status of failure, an unreadable answer,
// missing ids and a missing access token.
test.each<[string, Omit<PlannedFailure, 'call'>, string]>([
  ['POST /add-user', { status: 500 }, 'Api error 500'],
  ['POST /add-user', { raw: 'no json' }, 'an answer that Kelvo could not read'],
  ['POST /add-user', { raw: '{"user":{}}' }, 'Cannot add the device to the Kelvo'],
  ['POST /activate-device', { raw: '{}' }, 'Cannot active the device!'],
])('a registration fails if %s is answered with %j', async (call, failure, message) => {
  sandbox.backend.failNext({ call, ...failure });
  // Both steps form one promise, so a failure in either of them ends up in the same check.
  const registration = BackendService.initUser().then(({ user, device }) =>
    BackendService.activateDevice(user, device),
  );
  await expect(registration).rejects.toThrow(message);
});

test('asks the user to check the connection if there is none', async () => {
  // Browsers' `fetch` rejects with a `TypeError` if it gets no connection, so no backend is needed
  // for this.
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await expect(BackendService.initUser()).rejects.toThrow('check your connection');
});

test('a ping updates the profile, but not from an incomplete answer', async () => {
  const current = { username: 'Sandbox user', swapNetworks: 'XAHAU' };
  await BackendService.ping();
  expect(ProfileRepository.getProfile()).toMatchObject(current);
  // Has a new name, but neither a device nor `swapNetworks`. The name must not be taken over on
  // its own: the profile keeps all its values from the complete answer before.
  sandbox.backend.failNext({ call: 'POST /ping', raw: '{"auth":{"user":{"name":"Somebody"}},"env":{}}' });
  await BackendService.ping();
  expect(ProfileRepository.getProfile()).toMatchObject(current);
});

/**
 * All calls of the backend's API. The ones about wallets and sign requests are in this file, the others are imported.
 */
import { randomUUID } from 'node:crypto';
import { type Call, nothingToSay } from './call';
import { directoryCalls } from './directory-calls';
import { Failure } from './failure';
import { textOf } from './json';
import { kipletCalls } from './kiplets/calls';
import { marketCalls } from './market-calls';
import { tileOf } from './pages/pictures';

/**
 * The paths leave out the prefix of the API: a client reaches `/add-user` at
 * `/api/v1/app/add-user`. Only the calls with `open: true` do without a known device, so their
 * `answer` gets no `device`.
 */
const walletCalls: Call[] = [
  {
    method: 'POST',
    path: '/add-user',
    open: true,
    // Nothing is stored here. The backend learns about the two ids when the client sends them back
    // to `/activate-device`.
    answer: () => ({ user: { uuid: randomUUID() }, device: { uuid: randomUUID() } }),
  },
  {
    method: 'POST',
    path: '/activate-device',
    open: true,
    answer({ state, headers, body }) {
      // The header has to be exactly `<user id>.<device id>`, with 36 characters each and nothing
      // before or after. A missing header becomes the text `undefined`, which doesn't match, so
      // both ids stay undefined and the call ends with status 400.
      const [, user, device] = String(headers.authorization).match(/^([0-9a-f-]{36})\.([0-9a-f-]{36})$/) ?? [];
      const uniqueId = textOf(body.uniqueDeviceIdentifier);
      if (!user || !device || !uniqueId || !textOf(body.devicePlatform)) throw new Failure(400, 'Not a device.');
      return { accessToken: state.devices.activate({ user, uuid: device, uniqueId }, textOf(body.devicePushToken)) };
    },
  },
  {
    method: 'POST',
    path: '/refresh-token',
    answer: ({ state, device, body }) => state.devices.refresh(device, body.refresh_token),
  },
  {
    method: 'POST',
    path: '/update-device',
    answer({ device, body }) {
      device.pushToken = textOf(body.devicePushToken) ?? device.pushToken;
      return {};
    },
  },
  {
    method: 'POST',
    path: '/ping',
    answer({ state, device, body }) {
      // A ping without a push token keeps the one that is already known.
      device.pushToken = textOf(body.devicePushToken) ?? device.pushToken;
      return {
        auth: {
          user: { name: 'Sandbox user', slug: 'sandbox-user', uuidv4: device.user },
          device: { uuidv4: device.uuid },
        },
        env: { swapNetworks: state.swapNetworks },
        badge: state.requests.pendingOf(device).length,
        tosAndPrivacyPolicyVersion: state.termsVersion,
      };
    },
  },
];

const requestCalls: Call[] = [
  {
    method: 'GET',
    path: '/payload/{uuid}',
    answer({ state, device, headers, path, query }) {
      if (headers['x-kelvo-digest'] !== 'DigestSerializeWithSHA1') throw new Failure(400, 'The digest is unknown.');
      const request = state.requests.get(path.uuid);
      // Reading a request changes it: each time it is opened, one more entry is added, also if the
      // same origin is already there.
      request.origins.push(query.get('from') ?? 'UNKNOWN');
      state.requests.list(request, device);
      return state.requests.describe(request, device);
    },
  },
  {
    method: 'PATCH',
    path: '/payload/{uuid}',
    answer({ state, device, path, body }) {
      const request = state.requests.get(path.uuid);
      state.requests.report(request, body);
      // A signed request is what gives its application a permission. Signing another one for the
      // same application replaces the date, so the year starts again.
      if (body.signed_blob && request.application) device.grants.set(request.application.name, new Date());
      return {};
    },
  },
  {
    method: 'GET',
    path: '/pending-payloads',
    answer: ({ state, device }) => ({
      payloads: state.requests.pendingOf(device).map((request) => state.requests.describe(request, device)),
    }),
  },
  {
    method: 'GET',
    path: '/third-party-permissions',
    // The name also serves as the `id`, so it is what the `DELETE` call below gets as `appId`.
    answer: ({ state, device }) =>
      [...device.grants].map(([name, issued]) => ({
        app: { id: name, name, icon: tileOf(name, state), description: 'May send you sign requests.' },
        grant: { issued, expires: new Date(issued.getTime() + year), validity: 365 },
        urls: { homepage: `${state.url}/` },
        report: 'vorn.support',
      })),
  },
  {
    method: 'DELETE',
    path: '/third-party-permissions/{appId}',
    answer({ device, path }) {
      device.grants.delete(path.appId ?? '');
      return {};
    },
  },
];

/**
 * In milliseconds, without leap days: 31,536,000,000. The functions above may use it although it
 * is declared after them, because they run only once the module has been loaded.
 */
const year = 365 * 24 * 60 * 60 * 1000;

const accountCalls: Call[] = [
  { method: 'POST', path: '/add-account', answer: nothingToSay },
  {
    method: 'POST',
    path: '/private-account-info',
    answer({ device, body }) {
      // One call serves three purposes: the name `[REMOVED]` deletes the entry, a boolean `push`
      // sets it, and anything else only reads it. The answer is the state after that, so a deleted
      // or unknown account gets `false`.
      const address = String(body.account);
      if (body.name === '[REMOVED]') device.pushAccounts.delete(address);
      else if (typeof body.push === 'boolean') device.pushAccounts.set(address, body.push);
      return { push: device.pushAccounts.get(address) ?? false };
    },
  },
  {
    method: 'POST',
    path: '/multi-account-info',
    // Only the values of the body count, not its keys: `{"0":"rA"}` gives
    // `{"rA":{"hasPush":false}}` if nothing is stored for rA. An address that occurs twice appears
    // once in the answer.
    answer: ({ device, body }) =>
      Object.fromEntries(
        Object.values(body).map((address) => [address, { hasPush: device.pushAccounts.get(String(address)) ?? false }]),
      ),
  },
  { method: 'POST', path: '/add-tx', answer: nothingToSay },
  { method: 'POST', path: '/signed-tx-blob', answer: nothingToSay },
  { method: 'POST', path: '/audit-trail/{destination}', answer: nothingToSay },
];

export const calls = [
  ...walletCalls,
  ...requestCalls,
  ...accountCalls,
  ...directoryCalls,
  ...marketCalls,
  ...kipletCalls,
];

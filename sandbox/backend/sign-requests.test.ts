/*
 * Plays both sides of a sign request. The backend creates or pushes it directly, and the app's own
 * `Payload` and `BackendService` read and answer it over the replaced `fetch`. The answers end up
 * in `request.reports`, which the tests poll because `patch` and `reject` are not awaited. One
 * backend serves all tests, but each starts with a newly activated device.
 */
import { expect, test } from 'vitest';
import { PushMessaging } from '#/platform/modules/push-messaging';
import { BackendService } from '#/services/backend-service';
import { Payload } from '#/services/payload/payload';
import { serveBackend } from './testing';

const sandbox = serveBackend();
const payment = { TransactionType: 'Payment', Destination: 'rrrrrrrrrrrrrrrrrrrrBZbvji', Amount: '1' };
const signed = { signmethod: 'PIN', signpubkey: 'ED', multisigned: '', environment: { nodeuri: '', nodetype: '' } };

test('a request can be opened, signed and submitted', async () => {
  const request = sandbox.backend.createRequest({ request_json: payment, custom_instruction: 'Coffee' });
  const payload = await Payload.from(request.uuid, 'QR');
  expect(payload.getApplicationName()).toBe('Demo Shop');
  await payload.validate();
  payload.patch({ signed_blob: 'AB', tx_id: 'CD', ...signed });
  await expect.poll(() => request.reports).toHaveLength(1);
  // A report with `dispatched` skips the check for settled requests, so it is accepted although
  // the signature has already set `resolvedAt`.
  payload.patch({ dispatched: { to: 'node', nodetype: 'MAINNET', result: 'tesSUCCESS' } });
  await expect.poll(() => request.reports).toHaveLength(2);
  expect(request.reports[0]).toMatchObject({ signed_blob: 'AB', origintype: 'QR' });
  await expect(payload.validate()).rejects.toThrow('already been signed');
  expect(await BackendService.getThirdPartyApps()).toMatchObject([{ app: { name: 'Demo Shop' } }]);
});

// The backend moves these types from `request_json` to `tx_type`, so the wallet has to put them
// back into its transaction.
test.each([
  [{ TransactionType: 'SignIn' }],
  [{ TransactionType: 'PaymentChannelAuthorize', Channel: 'AB'.repeat(32), Amount: '1' }],
])('the request %j gets the right type', async (request_json) => {
  const { uuid } = sandbox.backend.createRequest({ request_json });
  const payload = await Payload.from(uuid);
  expect(payload.isPseudoTransaction()).toBe(true);
  expect(payload.getTransaction().Type).toBe(request_json.TransactionType);
});

// `expired` makes `expires_at` equal to the creation time, `resolved` sets `resolvedAt` at once,
// and `badDigest` hashes another device's name.
test.each([
  [{ expired: true }, 'has expired'],
  [{ resolved: true }, 'already been signed'],
  [{ badDigest: true }, 'payload signature'],
])('the wallet refuses a request with %j', async (options, message) => {
  const { uuid } = sandbox.backend.createRequest({ request_json: payment, ...options });
  await expect(Payload.from(uuid)).rejects.toThrow(message);
});

test('lists a request that was sent to the wallet until it is answered', async () => {
  // Without a `TransactionType` in `request_json`, the given `tx_type` is kept as it is.
  const request = sandbox.backend.createRequest({ request_json: {}, tx_type: 'SignIn' });
  // A new request is known to no device, so it isn't pending until it is pushed or opened.
  expect(await BackendService.getPendingPayloads()).toEqual([]);
  sandbox.backend.push(request);
  const [pending] = await BackendService.getPendingPayloads();
  expect(pending?.getPayloadUUID()).toBe(request.uuid);
  await pending?.validate();
  pending?.reject('USER');
  await expect.poll(() => request.reports).toMatchObject([{ reject: true, reject_initiator: 'USER' }]);
  expect(await BackendService.getPendingPayloads()).toEqual([]);
});

test('sends push messages to a wallet that is connected', async () => {
  const { backend } = sandbox;
  const request = backend.createRequest({ request_json: payment });
  // Nobody reads the push stream yet, so the message can't be delivered.
  expect(backend.push(request)).toBe(false);

  const answer = await fetch(`${backend.url}/sandbox/push/${await PushMessaging.getToken()}`);
  const reader = answer.body?.pipeThrough(new TextDecoderStream()).getReader();
  // Takes the first chunk of the stream, so that the next read gets the push message.
  await reader?.read();
  expect(backend.push(request, true)).toBe(true);
  const { value = '' } = (await reader?.read()) ?? {};
  // The request was pushed twice but counts once, so the badge is 1.
  expect(JSON.parse(value.replace('data: ', ''))).toMatchObject({
    opened: true,
    data: { category: 'SIGNTX', payload: request.uuid, _badge_count: '1' },
    notification: { title: 'Demo Shop asks you to sign', ios: { badge: 1 } },
  });
  await reader?.cancel();
});

/*
 * Tests sign requests from the backend's reply to the report that goes back, with
 * `ApiService.fetch` replaced by a prepared answer. `request` builds a valid reply, and each test
 * changes the part that it is about. The device id is fixed, because the expected digests depend
 * on it.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { UniqueIdProviderModule } from '#/platform/modules/unique-id-provider';
import { ApiError } from '#/services/api-error';
import { ApiService } from '#/services/api-service';
import { ContactRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { DigestSerializeWithSHA1 } from './digest';
import { Payload } from './payload';

const uuid = '7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c';
const payment = {
  TransactionType: 'Payment',
  Destination: 'rrrrrrrrrrrrrrrrrrrrBZbvji',
  Amount: '1000000',
  Memos: [{ Memo: { MemoData: 'AB' } }],
};
/**
 * Both digests belong to the device id set in `beforeEach`. Whoever changes that id or a member of
 * `payment` needs new ones. The second is the digest of an empty `request_json`.
 */
const paymentDigest = 'b89848f4a79f552790a3e998bea197b7200abb8d';
const signInDigest = '8d4bcbd2f3c426dcbe3a9ae9061efe89e8bab3ca';

/**
 * The arguments are spread last, so they replace the defaults. The digest isn't calculated again:
 * a test that changes `request_json` has a wrong digest unless it passes `hash`, too.
 */
const request = (more: object = {}, meta: object = {}, response: object = {}) => ({
  payload: { tx_type: 'Payment', request_json: payment, hash: paymentDigest, created_at: '2026-01-01', ...more },
  meta: { uuid, submit: true, signers: null, ...meta },
  application: { name: 'Shop', icon_url: 'https://shop.example/icon.png' },
  response,
});

/**
 * An error makes the request fail, anything else is the reply. A later call in the same test
 * replaces the answer.
 */
const answer = (reply: object | Error) => {
  const fetched = vi.spyOn(ApiService, 'fetch');
  if (reply instanceof Error) fetched.mockRejectedValue(reply);
  else fetched.mockResolvedValue(reply as never);
  return fetched;
};

beforeEach(async () => {
  await openTestStorage();
  vi.spyOn(UniqueIdProviderModule, 'getDeviceUniqueId').mockReturnValue('kelvo-sandbox-device-01');
});
afterEach(() => vi.restoreAllMocks());

describe('the digest', () => {
  // In the first row, the names are sorted and come first, then the values in the same order, each
  // with a comma after it. Arrays keep their order and have commas only between the values.
  test.each([
    [{ b: 1, a: 'x' }, '{["a","b"]"x",1,}'],
    [[1, { k: true }], '[1,{["k"]true,}]'],
    [{}, '{[]}'],
  ])('of %j is calculated from %s', (value, text) => expect(DigestSerializeWithSHA1.serialize(value)).toBe(text));

  test("is the same as the backend's, and valid for this device only", async () => {
    expect(await DigestSerializeWithSHA1.digest(payment)).toBe(paymentDigest);
    vi.spyOn(UniqueIdProviderModule, 'getDeviceUniqueId').mockReturnValue('another');
    expect(await DigestSerializeWithSHA1.digest(payment)).not.toBe(paymentDigest);
  });
});

describe('a sign request', () => {
  test('is loaded, and reported with its origin', async () => {
    const fetched = answer(request({}, { force_network: 'TESTNET', return_url_app: 'shop://done' }));
    const payload = await Payload.from(uuid, 'QR');
    // The first argument is the endpoint, so this compares the method and the parameters.
    expect(fetched.mock.calls[0]?.slice(1, 3)).toEqual(['GET', { uuid, from: 'QR' }]);
    expect(payload.getSigners()).toEqual([]);
    expect(payload.getForcedNetwork()).toBe('TESTNET');
    expect(payload.getApplicationName()).toBe('Shop');
    expect(payload.shouldSubmit()).toBe(true);

    payload.reject('USER');
    const report = { reject: true, reject_initiator: 'USER', reject_reason: undefined, origintype: 'QR' };
    // `reject` returns before the report is sent, so the test has to wait for the call.
    await expect.poll(() => fetched).toHaveBeenLastCalledWith(expect.any(String), 'PATCH', { uuid }, report);
  });

  test('is opened by its id in capitals, too', async () => {
    answer(request());
    expect((await Payload.from(uuid.toUpperCase())).getPayloadUUID()).toBe(uuid);
  });

  // The setter turns 2 XRP into 2000000 drops, but only in the new object. `validate` would reject
  // if the request had changed with it, since it compares the request with the backend's and
  // checks the digest.
  test("returns a transaction whose changes don't affect the request", async () => {
    answer(request());
    const payload = await Payload.from(uuid);
    const transaction = payload.getTransaction();
    Object.assign(transaction, { Amount: { currency: 'XRP', value: '2' } });
    expect(transaction.JsonForSigning.Amount).toBe('2000000');
    expect(payload.payload.request_json.Amount).toBe('1000000');
    await payload.validate();
  });

  // Addresses, even shortened ones, give an empty name, as they could be taken for the recipient.
  // "Mum" gets the prefix because the payment goes to another address than that contact's. "My
  // shop" is the payee's own name, so it stays as it is.
  test.each([
    ['Shop 24', 'Shop 24'],
    ['rEu1HLKWJgQhMZZCmFa3KNotYDYHriqthn', ''],
    ['rMBPiX9…uCW', ''],
    ['Mum', 'App: Mum'],
    ['KELVO', 'App: KELVO'],
    // This contact gets the payment.
    ['My shop', 'My shop'],
  ])('from an app called %s names it "%s"', async (name, shown) => {
    await ContactRepository.add({ id: '1', address: 'rMum', name: 'Mum', destinationTag: '' });
    await ContactRepository.add({ id: '2', address: payment.Destination, name: 'My shop', destinationTag: '' });
    expect(Payload.fromList({ ...request(), application: { name } }).getApplicationName()).toBe(shown);
  });

  test('for a sign-in has no transaction type', async () => {
    answer(request({ tx_type: 'SignIn', request_json: {}, hash: signInDigest }));
    const payload = await Payload.from(uuid);
    expect(payload.isPseudoTransaction()).toBe(true);
    // The reply has `submit: true`, but a request without a `TransactionType` is never submitted.
    expect(payload.shouldSubmit()).toBe(false);
    expect(payload.getTransaction().Type).toBe('SignIn');
  });

  // The first five rows fail for different reasons. "Another type" and "a sign-in that pays" have
  // a valid digest, but the type shown isn't the one in `request_json`. "Another one" has a valid
  // digest, but a different id. "Changed" has the wrong digest, and for "with null" none can be
  // calculated, because `serialize` throws on null. A request both resolved and expired is
  // reported as signed, since that is checked first.
  test.each<[string, object | Error, string]>([
    ['another type', request({ tx_type: 'TrustSet' }), 'payload signature'],
    ['another one', request({}, { uuid: uuid.replace('7', '8') }), 'payload signature'],
    ['changed', request({ request_json: { ...payment, Amount: '9' } }), 'payload signature'],
    ['with null', request({ request_json: { ...payment, Fee: null } }), 'payload signature'],
    ['a sign-in that pays', request({ tx_type: 'SignIn' }), 'payload signature'],
    ['resolved and expired', request({}, { expired: true }, { resolved_at: '2026-01-01' }), 'already been signed'],
    ['expired', request({}, { expired: true }), 'has expired'],
    ['unknown', new ApiError('', 404), 'Payload not found'],
    ['refused with a reference', new ApiError('', 7, 'R1'), 'reference R1'],
    ['garbled', new ApiError(''), 'Unexpected error occurred.'],
    ['lost', new Error('time-out'), 'There was no answer'],
  ])('is refused: %s', async (_, reply, message) => {
    answer(reply);
    await expect(Payload.from(uuid)).rejects.toThrow(message);
  });

  // `fromList` doesn't check the digest, so each of these can be listed. The digest covers only
  // `request_json`, so in the last four rows it is still right, and only the comparison of
  // `essence` in `validate` finds the difference.
  test.each<[string, object, object]>([
    ['another amount', { request_json: { ...payment, Amount: '9' } }, {}],
    ['other signers', {}, { signers: ['rA'] }],
    ['several signers', {}, { multisign: true }],
    ['another network', {}, { force_network: 'TESTNET' }],
    ['only a signature', {}, { submit: false }],
  ])("from the list can't be signed if it has %s", async (_, more, meta) => {
    const listed = Payload.fromList(request(more, meta));
    answer(request());
    await expect(listed.validate()).rejects.toThrow('payload signature');
  });

  // Code 510 is final, so the request counts as invalid. After 509 or a time-out it may still be
  // valid, and `isInvalid` stays `false`.
  test.each([
    ['expired', new ApiError('', 510), true],
    ['being changed', new ApiError('', 509), false],
    ['out of reach', new Error('time-out'), false],
  ])('that is %s can be declined: %s', async (_, failure, isInvalid) => {
    const listed = Payload.fromList(request());
    answer(failure);
    await expect(listed.validate()).rejects.toThrow();
    expect(listed.isInvalid).toBe(isInvalid);
  });

  test("that contradicts itself isn't listed", () => {
    expect(() => Payload.fromList(request({ tx_type: 'SignIn' }))).toThrow('payload signature');
  });

  // Both spellings lead to the same transaction, and `command` is left out. The digest in the
  // reply is still that of the payment, which doesn't matter because `fromList` doesn't check it.
  test.each([
    [{ Channel: 'AB'.repeat(32), Amount: '5000000' }],
    [{ channel: 'AB'.repeat(32), amount: '5000000', command: 'channel_authorize' }],
  ])('for a claim is accepted in both spellings: %j', (request_json) => {
    const claim = Payload.fromList(request({ tx_type: 'PaymentChannelAuthorize', request_json }));
    expect(claim.getTransaction().JsonForSigning).toEqual({ Channel: 'AB'.repeat(32), Amount: '5000000' });
  });

  test('of the app itself is never reported to the backend', () => {
    const fetched = answer({});
    // `build` sets no `application`, which marks the request as the app's own. So `reject` returns
    // at once, and the name is the app's. The signer is taken from `Account`.
    const payload = Payload.build({ TransactionType: 'TrustSet', Account: 'rA' });
    payload.reject('USER');
    expect(fetched).not.toHaveBeenCalled();
    expect(payload.getSigners()).toEqual(['rA']);
    expect(payload.getApplicationName()).toBe('Kelvo');
  });
});

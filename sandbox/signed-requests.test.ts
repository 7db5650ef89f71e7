/**
 * Tests what the app does at its start with requests that were signed earlier.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { Preferences } from '#/base/preferences';
import { NetworkService } from '#/ledger/network/network-service';
import { ReviewSession } from '#/screens/review/review-session';
import { ApiService } from '#/services/api-service';
import { BackendService } from '#/services/backend-service';
import { Payload } from '#/services/payload/payload';
import { type SignedReport, SignedRequests } from '#/services/payload/signed-requests';
import { accounts } from './fixtures/accounts';
import { characterOf } from './ledger/characters';
import { readTransaction } from './ledger/signed-transaction';
import { signFor } from './ledger/signer';
import { serveWallet } from './wallet';

const wallet = serveWallet();
const { alice, bob } = accounts;

const payment = { TransactionType: 'Payment', Account: alice.address, Destination: bob.address, Amount: '1000000' };
const signature = { signed_blob: 'AB', tx_id: 'CD' };
const day = 24 * 60 * 60 * 1000;

/**
 * Puts the app in the state after an earlier run: the requests are written to the preferences
 * first, because `initialize` reads them from there. Each one counts as signed just now, by QR
 * code and with nothing left to report, unless its object says otherwise.
 */
async function start(...requests: [id: string, request: object][]): Promise<void> {
  const known = requests.map(([id, request]) => [id, { signedAt: Date.now(), origin: 'QR', reports: [], ...request }]);
  await Preferences.set('SIGNED_REQUESTS', JSON.stringify(known));
  await SignedRequests.initialize();
}

test('looks up the result on the network of the transaction, even from another network, and reports it', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const { node } = wallet.ledger;
  const open = node.ledger('TESTNET');
  const { hash } = open.submit(signFor(open, alice.seed, payment));
  node.closeLedger('TESTNET');
  // A request may be valid for hours, so the range has thousands of ledgers.
  const range = { firstLedger: open.last.index - 1, lastLedger: open.last.index + 5000 };
  // The current network stays MAINNET, so the payment can be found only if the search follows the
  // `nodetype` that is stored with the request.
  await start([uuid, { reports: [signature], pending: { hash, ...range, to: 'node', nodetype: 'TESTNET' } }]);
  const dispatched = { to: 'node', nodetype: 'TESTNET', result: 'tesSUCCESS' };
  await expect.poll(() => reports).toMatchObject([{ ...signature, origintype: 'QR' }, { dispatched }]);
  expect(NetworkService.getNetwork().key).toBe('MAINNET');
});

test('reports a transaction that was never submitted once no ledger can include it any more', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const { node } = wallet.ledger;
  const firstLedger = node.ledger().last.index;
  const lastLedger = firstLedger + 1500;
  // Closes 1500 ledgers, so that the last one is `lastLedger` itself. From then on, the absence of
  // the transaction is final.
  for (let ledger = firstLedger; ledger < lastLedger; ledger++) node.closeLedger();
  const pending = { hash: 'AB'.repeat(32), firstLedger, lastLedger, to: 'node', nodetype: 'MAINNET' };
  await start([uuid, { pending }]);
  await expect.poll(() => reports).toMatchObject([{ dispatched: { result: 'tefMAX_LEDGER' } }]);
});

test.each([true, false])(
  'after the app has ended, a request can be signed again if its transaction was never submitted: %s',
  async (isHeld) => {
    const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
    const { node } = wallet.ledger;
    const firstLedger = node.ledger().last.index;
    // The hash belongs to no transaction, and the range ends two ledgers ahead. At the start, the
    // transaction could therefore still arrive, and the request has to count as signed until these
    // ledgers have passed.
    const pending = {
      hash: 'AB'.repeat(32),
      firstLedger,
      lastLedger: firstLedger + 2,
      to: 'node',
      nodetype: 'MAINNET',
    };
    await start([uuid, { reports: [signature], pending, isHeld }]);
    expect(SignedRequests.has(uuid)).toBe(true);
    // A held request is released without a word to the backend, not even about its signature. One
    // that isn't held reports the signature first and then the failure.
    if (isHeld) await expect.poll(() => SignedRequests.has(uuid)).toBe(false);
    else await expect.poll(() => reports).toMatchObject([signature, { dispatched: { result: 'tefMAX_LEDGER' } }]);
    expect(reports).toHaveLength(isHeld ? 0 : 2);
  },
);

test('reports only the second signature if the first was withdrawn', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const pending = { hash: 'AB'.repeat(32), firstLedger: 1, lastLedger: 2, to: 'node', nodetype: 'MAINNET' };
  // Each call gets its own copy of `pending`, so the two signatures can't share changes to one
  // object.
  const sign = (tx_id: string) =>
    SignedRequests.report(uuid, 'QR', { ...signature, tx_id } as SignedReport, { ...pending });
  await sign('01');
  // The signature "01" is taken back before it is released, so the backend must not see it. The
  // second one is released, which makes it final.
  await SignedRequests.withdraw(uuid);
  await sign('02');
  await SignedRequests.release(uuid);
  // The signature was already reported, so this has no effect.
  await SignedRequests.withdraw(uuid);
  await expect.poll(() => reports).toMatchObject([{ tx_id: '02' }]);
});

test.each([
  ['only once if the backend has refused it for good', { status: 400, code: 803 }, 1],
  ['again if the backend could not store it', { status: 400, code: 509 }, 2],
  ['again if the backend was too busy', { status: 503, code: 512 }, 2],
])('reports a signature %s', async (_, failure, times) => {
  const call = 'PATCH /payload/{uuid}';
  wallet.backend.failNext({ call, ...failure });
  await start([wallet.backend.createRequest({ request_json: payment }).uuid, { reports: [signature] }]);
  // The list of reports becomes empty in two ways: the backend has accepted the signature, or it
  // has refused it for good. The number of calls in the log tells these apart: 2 means one failure
  // and one repetition.
  await expect.poll(() => Preferences.get('SIGNED_REQUESTS')).toContain('"reports":[]');
  expect(wallet.backend.log.filter((entry) => entry.call === call)).toHaveLength(times);
});

const declined = { reject: true, reject_initiator: 'USER', origintype: 'QR' } as const;

test.each([
  ['later', async () => {}],
  ['after the app has ended', () => SignedRequests.initialize()],
])('a decline that the backend could not store is reported again: %s', async (_, pass) => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const call = 'PATCH /payload/{uuid}';
  wallet.backend.failNext({ call, status: 500 });
  // Not awaited, because the test has to go on while the report is still failing.
  void SignedRequests.decline(uuid, declined);
  // The first attempt must have failed before `pass` runs. Otherwise, the new start would not meet
  // a decline that is still unreported.
  await expect.poll(() => wallet.backend.log.filter((entry) => entry.call === call)).toHaveLength(1);
  await pass();
  await expect.poll(() => Preferences.get('DECLINED_REQUESTS')).toBe('[]');
  expect(reports).toEqual([declined]);
});

test('a request is only signed after the backend has answered an earlier decline', async () => {
  let answer = (_reply: object) => {};
  // Stands for the backend's answer. It stays open until the test calls `answer`, so the decline
  // is under way for as long as the test needs.
  const held = new Promise<never>((resolve) => {
    answer = resolve as typeof answer;
  });
  const sent = vi.spyOn(ApiService, 'fetch').mockReturnValue(held);
  const id = crypto.randomUUID();
  void SignedRequests.decline(id, declined);
  await expect.poll(() => sent).toHaveBeenCalled();
  const mayGoOn = vi.fn();
  const check = SignedRequests.restore(id).then(mayGoOn);
  // Lets all promise callbacks that are already due run. Without this pause, the next check would
  // pass even if `restore` didn't wait at all.
  await new Promise(setImmediate);
  expect(mayGoOn).not.toHaveBeenCalled();
  answer({});
  await check;
});

/** A payment that a node has refused. The ledger gets it when `pay` is called. */
function refusedPayment() {
  const { node } = wallet.ledger;
  const open = node.ledger();
  const blob = signFor(open, alice.seed, payment);
  const { hash } = readTransaction(blob, open.network);
  const range = { firstLedger: open.last.index, lastLedger: open.last.index + 5000 };
  const pending = { hash, ...range, to: 'node', nodetype: 'MAINNET' };
  // The signature is held back and withdrawn, but `pending` still names the transaction, because
  // it could arrive until its last ledger has passed.
  const request = { reports: [signature], pending, isHeld: true, isWithdrawn: true };
  // Submits the very blob whose hash is in `pending`, and closes the ledger so that the payment is
  // in it.
  const pay = () => [open.submit(blob), node.closeLedger()];
  return { request, range, pay };
}

test('nobody hears of a decline as long as an earlier payment may still arrive, but it leaves the list', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  await Payload.from(uuid);
  expect(await BackendService.getPendingPayloads()).toHaveLength(1);
  const { request, pay } = refusedPayment();
  await start([uuid, request]);
  const search = vi.spyOn(NetworkService, 'sendTo');
  void SignedRequests.decline(uuid, declined);
  // Once a search at the node has come back without the payment, a decline that is sent too early
  // would already be on its way. Only then does the payment arrive.
  await expect.poll(() => search).toHaveResolved();
  expect(await BackendService.getPendingPayloads()).toEqual([]);
  pay();
  // The whole list is compared, so a decline among the reports would fail the test.
  await expect.poll(() => reports).toMatchObject([signature, { dispatched: { result: 'tesSUCCESS' } }]);
});

test('a decline is reported although the node has forgotten the ledgers of an earlier payment', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const { request, range } = refusedPayment();
  const { node } = wallet.ledger;
  for (let count = 0; count < 50; count += 1) node.closeLedger();
  node.characters.set('/', { ...characterOf('full'), ledgersKept: 10 });
  onTestFinished(() => node.characters.clear());
  // The range ends 20 ledgers after its start, but 50 have been closed and the node keeps 10. The
  // node can thus no longer say whether the payment was in one of them, and the decline must not
  // wait for that forever.
  const pending = { ...request.pending, lastLedger: range.firstLedger + 20 };
  await start([uuid, { ...request, pending }]);
  void SignedRequests.decline(uuid, declined);
  await expect.poll(() => reports).toEqual([declined]);
});

test('if the first of two signatures was paid after all, the requester does not hear that the second has failed', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const { request, range, pay } = refusedPayment();
  pay();
  // Its last ledger is the one before the payment's, so it has already expired at the start. On
  // its own, this entry would be reported as failed. The other entry has the same request and a
  // payment that succeeded, which has to prevail.
  const second = { hash: 'AB'.repeat(32), ...range, lastLedger: range.firstLedger, to: 'node', nodetype: 'MAINNET' };
  await start([uuid, request], [uuid, { pending: second }]);
  await expect.poll(() => reports).toMatchObject([signature, { dispatched: { result: 'tesSUCCESS' } }]);
});

test('forgets only requests that are old and reported', async () => {
  const { uuid } = wallet.backend.createRequest({ request_json: payment });
  const [told, recent] = [crypto.randomUUID(), crypto.randomUUID()];
  const signedAt = Date.now() - 31 * day;
  // With so many failures in a row, the signature of the third request stays unreported during the
  // test, although the request is old.
  wallet.backend.failNext({ call: 'PATCH /payload/{uuid}', status: 500, times: 100 });
  await start([told, { signedAt }], [recent, {}], [uuid, { signedAt, reports: [signature] }]);
  const last = crypto.randomUUID();
  // Another report follows the start, and after it the list is checked. "told" is 31 days old and
  // has nothing left to report, so it is gone. The others are each missing one of the two
  // conditions.
  await SignedRequests.report(last, 'QR', signature as SignedReport);
  expect([told, recent, uuid, last].map((id) => SignedRequests.has(id))).toEqual([false, true, true, true]);
});

test('does not offer a signed request again, even if the backend does not know about the signature', async () => {
  const { uuid, reports } = wallet.backend.createRequest({ request_json: payment });
  const payload = await Payload.from(uuid);
  expect(await BackendService.getPendingPayloads()).toHaveLength(1);
  wallet.backend.failNext({ call: 'PATCH /payload/{uuid}', status: 500, times: 100 });
  // The payload was loaded before this start and the backend hears nothing of the signature, so
  // both refusals below have to come from the app's own list.
  await start([uuid, { reports: [signature] }]);
  expect(await BackendService.getPendingPayloads()).toEqual([]);
  expect(new ReviewSession(payload).failure).toBe('The payload has already been signed');
  expect(reports).toEqual([]);
});

/**
 * Rules that every signature must follow, whatever happens until the transaction is on the ledger.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { LoggerService } from '#/base/logger';
import { Preferences } from '#/base/preferences';
import { AccountLib } from '#/ledger/account';
import { type SignableTransaction, TransactionFactory } from '#/ledger/model/factory';
import { LedgerService, type Verification } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { ReviewSession } from '#/screens/review/review-session';
import { ApiService } from '#/services/api-service';
import { BackendService } from '#/services/backend-service';
import { Interruptions } from '#/services/interruptions';
import { Payload } from '#/services/payload/payload';
import { SignedRequests } from '#/services/payload/signed-requests';
import { ResolverService } from '#/services/resolver-service';
import { signWithPrivateKey } from '#/services/signing/sign-with-private-key';
import type { VaultRequest } from '#/services/signing/signature';
import { type SigningCheck, type SigningOutcome, SigningRun } from '#/services/signing/signing-run';
import { type VaultCallbacks, VaultSession } from '#/services/signing/vault-session';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';
import { accounts } from './fixtures/accounts';
import { characterOf } from './ledger/characters';
import type { PlannedFailure } from './ledger/planned-failures';
import { keyOf, signFor } from './ledger/signer';
import { serveWallet } from './wallet';

const wallet = serveWallet();
const { alice, bob } = accounts;

/**
 * The account that signs. It is added anew before each test, and a test may replace it before the
 * vault opens.
 */
let source: Account;
/** What the user does in the vault. */
let inVault: (vault: VaultSession) => unknown;

/**
 * Signs as a user who enters the right code. The account and the passcode are read when the vault
 * calls back, not when the test begins, so a change to `source` takes effect.
 */
const useKey = (vault: VaultSession) =>
  vault.sign((request) => signWithPrivateKey(request, source, CoreRepository.getSettings().passcode ?? '', 'PIN'));

beforeAll(() => BackendService.initialize());
beforeEach(async () => {
  source = await wallet.addAccount(alice);
  inVault = useKey;
  // Takes the place of the vault's screen: a real session gets the properties that the screen
  // would get, and `inVault` acts as the user. It isn't awaited, so the run continues while the
  // user is still busy, and a test can change the world in the meantime. `inVault` is looked up at
  // each opening, so it can be replaced between two runs.
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (_, ...[props]) => {
    void inVault(new VaultSession(props as VaultRequest & VaultCallbacks));
    return true;
  });
});

const payment = {
  TransactionType: 'Payment',
  Account: alice.address,
  Destination: bob.address,
  Amount: '1000000',
  Fee: '12',
};

/**
 * Creates a request at the backend and loads it as the app does. The options are spread last, so a
 * test can turn off `submit`.
 */
async function openRequest(json: object = payment, options = {}) {
  const asked = wallet.backend.createRequest({ request_json: { ...json }, submit: true, ...options });
  const payload = await Payload.from(asked.uuid);
  return { asked, payload, draft: payload.getTransaction() };
}

/**
 * Prepares a run, but doesn't start it. Tests use the gap to change the draft, or to keep the run
 * for `leave`. Several runs for one request are possible, and whether the later ones may sign is
 * up to the code under test.
 */
const slide = ({ draft, payload }: { draft: SignableTransaction; payload: Payload }, checks: SigningCheck[] = []) =>
  new SigningRun({ transaction: draft, source, payload, checks });
const ask = async () => true;

const ledger = () => wallet.ledger.node.ledger();
/**
 * The calls with which the backend learns of a payment and its service fee. An empty list shows
 * that no fee was announced.
 */
const announced = () => wallet.backend.log.filter(({ call }) => call === 'POST /signed-tx-blob');
/** Leaves out the members that every signature adds. */
function decode(blob: unknown) {
  const signed = AccountLib.binary.decode(String(blob), NetworkService.getNetworkDefinitions());
  const { Sequence, LastLedgerSequence, SigningPubKey, TxnSignature, ...accepted } = signed;
  return accepted;
}

// The draft is handed to the run before the vault opens and is changed afterwards. The signed blob
// has to match `shown`, without the changed fee, amount and account, and without the added
// `SendMax`.
test('signs what was on the screen when the user agreed, and reports the result', async () => {
  const request = await openRequest({ ...payment, Memos: [{ Memo: { MemoData: 'AB' } }] });
  const shown = request.draft.JsonForSigning;
  const run = slide(request);
  inVault = async (vault) => {
    // A late answer and a tap on another account change the draft while the vault is open.
    Object.assign(request.draft._tx, { Fee: '5000', Amount: '9', Account: bob.address, SendMax: '1' });
    await useKey(vault);
  };
  const steps: string[] = [];
  expect(await run.start({ ask, onStep: (step) => steps.push(step) })).toEqual({ kind: 'succeeded' });

  expect(steps).toEqual(['Signing', 'Submitting', 'Verifying', 'Result']);
  const { reports } = request.asked;
  // The signature and the result are reported separately, in this order. Both may come after the
  // run has ended, so the test waits for them.
  await expect.poll(() => reports).toHaveLength(2);
  expect(decode(reports[0]?.signed_blob)).toEqual(shown);
  expect(reports[0]).toMatchObject({ signmethod: 'PIN', signpubkey: source.publicKey, multisigned: '' });
  expect(reports[1]).toMatchObject({ dispatched: { nodetype: 'MAINNET', result: 'tesSUCCESS' } });
  expect(ledger().transactions.has(String(reports[0]?.tx_id))).toBe(true);
});

test('signs a request only once, even if the report fails', async () => {
  const request = await openRequest();
  wallet.backend.failNext({ call: 'PATCH /payload/{uuid}', status: 500, times: 2 });
  // Both runs start before either has signed, so a check at the start alone would let both
  // through. One has to claim the request for itself, and the other is refused.
  const [first, second] = await Promise.all([slide(request).start({ ask }), slide(request).start({ ask })]);
  expect([first, second]).toMatchObject([{ kind: 'succeeded' }, { kind: 'refused' }]);
  // A newly loaded payload has none of the first object's state, so this refusal has to come from
  // what the app remembers about the request.
  const again = await Payload.from(request.asked.uuid);
  const third = await slide({ payload: again, draft: again.getTransaction() }).start({ ask });
  expect(third).toMatchObject({ message: 'The payload has already been signed' });
  // Declining it must not be possible either. The sender would think that nothing was paid.
  again.reject('USER');
  const { reports } = request.asked;
  // Waits for the signature, which comes late after two failures. By then, a decline would have
  // had its chance to be sent, too.
  await expect.poll(() => reports.flatMap((report) => Object.keys(report))).toContain('signed_blob');
  expect(reports).not.toContainEqual(expect.objectContaining({ reject: true }));
});

test('neither signs nor submits on another network', async () => {
  // Both requests are opened on MAINNET. For the first one, the network changes while the vault is
  // open, so nothing may be signed. For the second one, it changes after the signature, so nothing
  // may be submitted.
  const [first, second] = [await openRequest(), await openRequest()];
  const testNetwork = NetworkRepository.findOne({ key: 'TESTNET' }) as Network;
  // The status has a ledger again once a node of the new network has answered. Without waiting,
  // the refusal could come from the missing connection instead of the wrong network.
  const isOnline = () => expect.poll(() => LedgerService.getLedgerStatus().LastLedger).toBeGreaterThan(0);
  inVault = async (vault) => {
    await NetworkService.switchNetwork(testNetwork);
    await isOnline();
    await useKey(vault);
  };
  const message = expect.stringContaining('left that network');
  expect(await slide(first).start({ ask })).toMatchObject({ kind: 'refused', message });

  await NetworkService.switchNetwork(NetworkRepository.findOne({ key: 'MAINNET' }) as Network);
  await isOnline();
  const run = slide(second);
  inVault = useKey;
  // This step follows the signature and precedes the submission. The switch isn't awaited, so it
  // is still going on when the run wants to submit.
  const onStep = (step: string) => step === 'Submitting' && void NetworkService.switchNetwork(testNetwork);
  expect(await run.start({ ask, onStep })).toMatchObject({ kind: 'failed', code: 'telFAILED' });
  expect(wallet.ledger.node.ledger('TESTNET').transactions.has(run.transaction.hash ?? '')).toBe(false);
});

test('charges the service fee that was shown last', async () => {
  const request = await openRequest();
  request.draft.setServiceFee(1000);
  inVault = async (vault) => {
    // The user closes the vault while the key is signing.
    const signature = useKey(vault);
    // The signature has begun but isn't finished, so closing the vault still cancels the run. The
    // test then waits for the signature, so that it can't reach into the next run.
    vault.dismiss();
    await signature;
  };
  expect(await slide(request).start({ ask })).toEqual({ kind: 'cancelled' });

  inVault = useKey;
  // The same request is tried again with a fee of 0. If anything were left of the cancelled
  // attempt, its fee of 1000 would show up in `ServiceFeeTx`.
  request.draft.setServiceFee(0);
  const free = slide(request);
  expect(await free.start({ ask })).toEqual({ kind: 'succeeded' });
  expect(free.transaction.ServiceFeeTx).toBeUndefined();
  expect(announced()).toEqual([]);

  const next = await openRequest();
  next.draft.setServiceFee(2500);
  const charged = slide(next);
  expect(await charged.start({ ask })).toEqual({ kind: 'succeeded' });
  const { id = '', signedTransaction } = charged.transaction.ServiceFeeTx ?? {};
  // The fee is a payment of its own. Its `InvoiceID` is the hash of the main payment, which ties
  // the two together, so the hash has to be final before the fee can be signed.
  expect(decode(signedTransaction)).toEqual({
    TransactionType: 'Payment',
    Account: alice.address,
    Destination: accounts.fees.address,
    Amount: '2500',
    Fee: '12',
    InvoiceID: charged.transaction.hash,
    Memos: [{ Memo: { MemoData: Buffer.from('Kelvo Service Fee').toString('hex').toUpperCase() } }],
  });
  // The run ends with the result of the main payment. The fee may reach the ledger later, so the
  // test waits for it.
  await expect.poll(() => ledger().transactions.has(id)).toBe(true);
  const announcement = { txhash: charged.transaction.hash, feehash: id, network: 'MAINNET' };
  await expect.poll(announced).toMatchObject([{ body: announcement }]);
});

test('payments with a service fee use consecutive numbers, and the number of a lost one is used again', async () => {
  const pay = async (failure?: PlannedFailure) => {
    const request = await openRequest();
    request.draft.setServiceFee(1000);
    if (failure) wallet.ledger.node.failNext({ command: 'submit', ...failure });
    const run = slide(request);
    const { kind } = await run.start({ ask });
    const { hash = '', ServiceFeeTx, _tx } = run.transaction;
    return { kind, number: Number(_tx.Sequence), hashes: [hash, ServiceFeeTx?.id ?? ''] };
  };
  const paid: Awaited<ReturnType<typeof pay>>[] = [];
  for (let count = 0; count < 10; count++) paid.push(await pay());
  expect(paid.map(({ kind }) => kind)).toEqual(Array(10).fill('succeeded'));
  const first = paid[0]?.number ?? 0;
  // A payment takes one number and its fee the next one. If the first payment has 7, its fee has
  // 8, and the following payments have 9, 11 and so on.
  expect(paid.map(({ number }) => number)).toEqual(paid.map((_, count) => first + 2 * count));
  const isThere = (hash: string) => ledger().transactions.has(hash);
  await expect.poll(() => paid.flatMap(({ hashes }) => hashes).every(isThere)).toBe(true);

  // The first search ends without a result, so the run ends as unconfirmed.
  const search = vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValueOnce(late);
  // The search for the late result would use up what the node answers in a second.
  search.mockReturnValueOnce(new Promise(() => {}));
  const lost = await pay({ lose: true });
  // Ten payments with their fees have used 20 numbers, so this one gets `first + 20`. As the
  // ledger never had it, that number is still free, and the next payment has to take it again. A
  // gap would block all later payments.
  expect(lost).toMatchObject({ kind: 'unconfirmed', number: first + 20 });
  expect(await pay()).toMatchObject({ kind: 'succeeded', number: lost.number });
});

/**
 * The search has ended, but the transaction may still arrive. Tests return this to end a run
 * early, without waiting for the last possible ledger.
 */
const late: Verification = { outcome: 'unconfirmed', success: false };
const forwarding = { error: { error: 'failedToForward' } };
/**
 * A "tec" result: the transaction is on the ledger and has cost its fee, but did nothing else. It
 * is final, unlike `late`.
 */
const dry: Verification = {
  outcome: 'failed',
  success: false,
  transaction: { id: 1, __networkId: 0, meta: { TransactionResult: 'tecPATH_DRY' } },
};

// Each row has the node's answer to the submission, the result of the search, what the user reads,
// and what the requester hears. The last two may differ: the user reads "unconfirmed" at once,
// while the requester gets a final result later.
test.each<[string, PlannedFailure, Verification, SigningOutcome, string]>([
  ['malformed', { engineResult: 'temBAD_FEE' }, late, { kind: 'failed', code: 'temBAD_FEE' }, 'temBAD_FEE'],
  // The sender gets the result when it is certain. In these three cases, that is after the last ledger in which the
  // transaction could have been.
  ['queued', { engineResult: 'terQUEUED' }, late, { kind: 'unconfirmed' }, 'tefMAX_LEDGER'],
  ['lost after its acceptance', { lose: true }, late, { kind: 'unconfirmed' }, 'tefMAX_LEDGER'],
  [
    'answered with an error by a server that may have passed it on',
    forwarding,
    late,
    { kind: 'unconfirmed' },
    'tefMAX_LEDGER',
  ],
  ['without effect in the end', { lose: true }, dry, { kind: 'failed', code: 'tecPATH_DRY' }, 'tecPATH_DRY'],
])('reports the result of a submission that is %s', async (_, failure, verification, outcome, result) => {
  const { draft, payload, asked } = await openRequest();
  wallet.ledger.node.failNext({ command: 'submit', ...failure });
  // Replaces just the search whose result the user sees. The report to the requester must still
  // find out the truth by itself.
  vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(verification);
  expect(await slide({ draft, payload }).start({ ask })).toMatchObject(outcome);
  // The first report is the signature, so the result is the second one.
  await expect.poll(() => asked.reports[1]).toMatchObject({ dispatched: { result } });
});

/** The node's answer, or something that happens just before the transaction is submitted. */
type Event = PlannedFailure | ((signed: SignableTransaction) => unknown);

/** The sandbox's ledger already uses some small tags. */
let lastTag = 1000;

/** Pays once. `paid` finds the payments on the ledger by their tag. */
async function submitDuring(event: Event, fields = {}) {
  // A new tag for each call lets `paid` count this call's payments alone, even if a request is
  // signed again.
  const DestinationTag = ++lastTag;
  const request = await openRequest({ ...payment, DestinationTag, ...fields });
  const run = slide(request);
  if (typeof event !== 'function') wallet.ledger.node.failNext({ command: 'submit', ...event });
  // At this step the transaction is signed but not yet submitted, so the event can use its blob.
  // An event that is a planned failure was already handed to the node above.
  const onStep = (step: string) => step === 'Submitting' && typeof event === 'function' && event(run.transaction);
  const outcome = await run.start({ ask, onStep });
  // Drops failures that weren't used up. With "tooBusy" planned 100 times, the next attempt would
  // otherwise meet a busy node again.
  wallet.ledger.node.failures.forget();
  const paid = () => [...ledger().transactions.values()].filter(({ tx }) => tx.DestinationTag === DestinationTag);
  return { request, outcome, paid };
}

/** Somebody else who has the signed transaction submits it, too. */
const submitElsewhere = ({ SignedBlob }: SignableTransaction) => ledger().submit(SignedBlob);
/**
 * The node carries out the submission, but its answer denies that it has kept the transaction. The
 * app can't tell this answer from a real refusal.
 */
const unkept = { isDone: true, fate: { kept: false } };

test.each<[string, Event]>([
  ['after somebody else has submitted it', submitElsewhere],
  [
    'one ledger after somebody else has submitted it',
    (signed) => [submitElsewhere(signed), wallet.ledger.node.closeLedger()],
  ],
  // In these cases the node answers with an error although it has the transaction.
  ['tefPAST_SEQ', { engineResult: 'tefPAST_SEQ', ...unkept }],
  ['tefNO_TICKET', { engineResult: 'tefNO_TICKET', ...unkept }],
  ['tefMAX_LEDGER', { engineResult: 'tefMAX_LEDGER', ...unkept }],
  ['tefALREADY', { engineResult: 'tefALREADY', ...unkept }],
  ['tefBAD_AUTH', { engineResult: 'tefBAD_AUTH', ...unkept }],
  ['telINSUF_FEE_P, but passed on', { engineResult: 'telINSUF_FEE_P', isDone: true, fate: { broadcast: true } }],
  ['terQUEUED', { engineResult: 'terQUEUED', isDone: true }],
  ['failedToForward', { error: 'failedToForward', isDone: true }],
  ['a lost answer', { drop: true }],
  // These nodes are busy at first, and the app asks again.
  ['tooBusy', { error: 'tooBusy' }],
  ['slowDown', { error: 'slowDown' }],
  ['noNetwork', { error: 'noNetwork' }],
  ['notSynced', { error: { error: 'notSynced' } }],
  ['noCurrent', { error: 'noCurrent', times: 2 }],
])('reports a success if the transaction is on the ledger: %s', async (_, event) => {
  // These ledgers close so fast that the transaction could expire in the pauses between two attempts.
  const LastLedgerSequence = ledger().last.index + 200;
  const { request, outcome, paid } = await submitDuring(event, { LastLedgerSequence });
  // The count matters as much as the outcome: the app may submit again after an error, and this
  // must not become a second payment.
  expect([outcome, request.payload.isSigned(), paid().length]).toEqual([{ kind: 'succeeded' }, true, 1]);
  await expect.poll(() => request.asked.reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
});

/**
 * Unlike `unkept`, this lacks `isDone`: the node refuses the transaction and really doesn't have
 * it.
 */
const refusal = (engineResult: string) => ({ engineResult, fate: { kept: false } });

test.each<[string, Event]>([
  ['tefPAST_SEQ', payElsewhere],
  ['tefMAX_LEDGER', refusal('tefMAX_LEDGER')],
  ['tefBAD_AUTH', refusal('tefBAD_AUTH')],
  ['telINSUF_FEE_P', refusal('telINSUF_FEE_P')],
  ['telCAN_NOT_QUEUE_FULL', refusal('telCAN_NOT_QUEUE_FULL')],
  ['terPRE_SEQ', refusal('terPRE_SEQ')],
  ['noPermission', { error: 'noPermission' }],
  // The node is busy until the transaction has expired.
  ['tooBusy', { error: 'tooBusy', times: 100 }],
])('a payment that failed with %s can be repeated, and is made only once', async (code, event) => {
  const { request, outcome, paid } = await submitDuring(event);
  expect(outcome).toMatchObject({ kind: 'failed', code });
  // After a certain failure, the request is free again and the requester has heard nothing, so the
  // user can repeat it. The payment from `payElsewhere` has no tag and therefore isn't counted
  // here.
  expect([request.payload.isSigned(), request.asked.reports, paid()]).toEqual([false, [], []]);
  expect(await slide(request).start({ ask })).toEqual({ kind: 'succeeded' });
  // If the first transaction could still arrive after the second attempt, there would be two.
  expect(paid()).toHaveLength(1);
});

test.each([
  ['at once', async () => {}],
  ['after the app has ended', () => SignedRequests.initialize()],
])('a payment that a node refuses but still submits is not made twice: %s', async (_, pass) => {
  const { request, outcome, paid } = await submitDuring({ engineResult: 'telINSUF_FEE_P', ...unkept });
  expect(outcome).toMatchObject({ kind: 'failed' });
  // The user has read that the payment failed, but it arrives nevertheless. The test waits for
  // this before the next attempt, which then has to find the payment instead of making another.
  await expect.poll(paid).toHaveLength(1);
  // With `initialize`, the app starts anew, so what it knows about the attempt has to come from
  // the preferences.
  await pass();
  const message = 'The payload has already been signed';
  expect(await slide(request).start({ ask })).toMatchObject({ kind: 'refused', message });
  expect([request.payload.isSigned(), paid().length]).toEqual([true, 1]);
  await expect.poll(() => request.asked.reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
});

test('people who make such a payment again without the request learn that it has arrived', async () => {
  const { request, outcome, paid } = await submitDuring({ engineResult: 'telINSUF_FEE_P', ...unkept });
  expect(outcome).toMatchObject({ kind: 'failed' });
  await expect.poll(paid).toHaveLength(1);
  // This run has no payload, so the request's own state can't stop it. The app has to recognise
  // the earlier payment by its content, which is the same because the same draft is used.
  const run = new SigningRun({ transaction: request.draft, source, checks: [] });
  const message = expect.stringContaining('an earlier attempt that has arrived after all');
  expect(await run.start({ ask })).toMatchObject({ kind: 'refused', message });
});

test('if people decline a request after such a payment, the requester hears that it is paid', async () => {
  const { request, paid } = await submitDuring({ engineResult: 'telINSUF_FEE_P', ...unkept });
  await expect.poll(paid).toHaveLength(1);
  // The user declines a request whose payment has already arrived. The requester must hear of the
  // signature and the success, and the count of two rules out a decline beside them.
  await new ReviewSession(request.payload).decline();
  const { reports } = request.asked;
  await expect.poll(() => reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
  expect(reports).toHaveLength(2);
});

test.each([
  ['at once', async () => {}],
  ['after the app has ended', () => SignedRequests.initialize()],
])(
  'people can sign a request that they have declined in vain, and nobody hears of the decline: %s',
  async (_, pass) => {
    const request = await openRequest();
    // Taken before `fetch` is replaced, because the mocks below pass calls on to the real method.
    const send = ApiService.fetch.bind(ApiService);
    const sent = vi.spyOn(ApiService, 'fetch').mockRejectedValue(new Error('The backend is away.'));
    request.payload.reject('USER');
    await expect.poll(() => sent.mock.calls.length).toBeGreaterThan(0);
    await pass();
    // Now only calls with PATCH fail. The rest has to work, because the run loads the request
    // again before it signs, while the decline still can't be delivered.
    sent.mockImplementation((...call) => (call[1] === 'PATCH' ? Promise.reject(new Error('Too busy')) : send(...call)));
    inVault = async (vault) => {
      // From here on, a decline could reach the backend. It has to be given up instead, because
      // the user is about to sign.
      sent.mockImplementation(send);
      // The decline is due again while people are asked for the key.
      const attempts = vi.spyOn(SignedRequests, 'restore');
      // The spy counts calls and lets them through. Waiting for one makes sure that the decline
      // has come up again before the key is used.
      await expect.poll(() => attempts.mock.calls.length).toBeGreaterThan(0);
      await useKey(vault);
    };
    expect(await slide(request).start({ ask })).toEqual({ kind: 'succeeded' });
    const { reports } = request.asked;
    await expect.poll(() => reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
    // The two reports are the signature and the result. The empty list shows that the decline
    // isn't kept for later either.
    expect([reports.length, await Preferences.get('DECLINED_REQUESTS')]).toEqual([2, '[]']);
  },
);

test('a transaction that was never submitted does not count as signed', async () => {
  const request = await openRequest();
  request.draft.setServiceFee(1000);
  const run = slide(request);
  // Called after the signature, so there is a signed blob that no node has received. As nobody
  // else can have it, the request must be free again, and its fee must not be announced.
  const loseConnection = () => {
    vi.spyOn(NetworkService, 'isConnected').mockReturnValue(false);
    vi.spyOn(NetworkService, 'send').mockRejectedValue(new Error('There is no node.'));
  };
  const onStep = (step: string) => step === 'Submitting' && loseConnection();
  expect(await run.start({ ask, onStep })).toMatchObject({ kind: 'failed', code: 'telFAILED' });
  expect([request.payload.isSigned(), request.asked.reports, announced()]).toEqual([false, [], []]);
  vi.restoreAllMocks();
});

test.each<[string, PlannedFailure]>([
  ['accepted', {}],
  ['answered with "tefPAST_SEQ"', { engineResult: 'tefPAST_SEQ', isDone: true, fate: { broadcast: true } }],
])('after two attempts without a result, people read once that one has arrived: it was %s', async (_, answer) => {
  // Both attempts and all later ones share this tag, so to the app they are the same payment made
  // again.
  const DestinationTag = ++lastTag;
  const pay = async (isLeft = false) => {
    const run = slide(await openRequest({ ...payment, DestinationTag }));
    const outcome = run.start({ ask });
    // Leaves right after the start, before the run can show anything.
    if (isLeft) run.leave();
    return { run, outcome: await outcome };
  };
  const search = vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(late);
  // The first submission is lost. The second gets the answer of this case and does reach the
  // ledger, although the mocked search leaves both without a result.
  for (const failure of [{ lose: true }, answer]) {
    wallet.ledger.node.failNext({ command: 'submit', ...failure });
    const { run, outcome } = await pay();
    expect(outcome).toEqual({ kind: 'unconfirmed' });
    run.leave();
  }
  // The real search is needed from here on, because the app has to discover that a payment has
  // arrived.
  search.mockRestore();
  const isPaid = ({ tx }: { tx: { DestinationTag?: unknown } }) => tx.DestinationTag === DestinationTag;
  await expect.poll(() => [...ledger().transactions.values()].some(isPaid)).toBe(true);

  // Whoever leaves at once hasn't read the message, so it must not count as told. The next run is
  // refused with it.
  expect((await pay(true)).outcome).toEqual({ kind: 'cancelled' });
  const message = expect.stringContaining('an earlier attempt that has arrived after all');
  expect((await pay()).outcome).toMatchObject({ kind: 'refused', message });
  // The message was shown once, and whoever pays again now wants another payment. Both runs have
  // to succeed, so neither of the two earlier attempts may cause a second message.
  for (const _ of ['wanted', 'another']) expect((await pay()).outcome).toEqual({ kind: 'succeeded' });
});

test.each<[told: string, string, first: PlannedFailure]>([
  ['unconfirmed', 'may still arrive', {}],
  ['failed', 'was refused, too', refusal('telCAN_NOT_QUEUE_FULL')],
])('an identical transaction that is refused reads "%s" if the first one %s', async (told, _, first) => {
  const { node } = wallet.ledger;
  // While no ledger closes, the first transaction neither arrives nor expires, so its fate stays
  // open during the second attempt.
  node.isHalted = true;
  onTestFinished(() => {
    node.isHalted = false;
    node.closeLedger();
  });
  vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(late);
  // With a fixed last ledger, both attempts have the same content, and as the number is still
  // unused, the same hash too.
  const json = { ...payment, DestinationTag: ++lastTag, LastLedgerSequence: ledger().last.index + 200 };
  const pay = async (answer: PlannedFailure) => {
    node.failNext({ command: 'submit', ...answer });
    const run = slide(await openRequest(json));
    const { kind } = await run.start({ ask });
    run.leave();
    return { kind, hash: run.transaction.hash };
  };
  const { hash } = await pay(first);
  // The refusal concerns a transaction that the node may have accepted before. If it has, the
  // refusal proves nothing, and the result stays "unconfirmed". If it was refused both times, it
  // has failed.
  expect(await pay(refusal('telINSUF_FEE_P'))).toEqual({ kind: told, hash });
});

/**
 * Leaves after the outcome is there, so the message of this run counts as read. Compare a run that
 * is left at its start.
 */
async function payAndLeave(json: object): Promise<string> {
  const run = slide(await openRequest(json));
  const { kind } = await run.start({ ask });
  run.leave();
  return kind;
}

test.each<[string, first: PlannedFailure, told: string[]]>([
  ['once that it may still arrive, if the first one has no result', { lose: true }, ['refused', 'unconfirmed']],
  ['nothing, if they have read that the first one has failed', refusal('telCAN_NOT_QUEUE_FULL'), ['unconfirmed']],
])('people who pay again with another number read %s', async (_, first, told) => {
  const { node } = wallet.ledger;
  // A ticket allows a payment outside the normal order of numbers. The first payment uses it, so
  // the second one gets another number, and the ledger would accept both. Nothing but the app can
  // prevent paying twice here.
  ledger().submit(signFor(ledger(), alice.seed, { TransactionType: 'TicketCreate', TicketCount: 1 }));
  node.closeLedger();
  // Takes the newest ticket, because older ones may remain from other tests.
  const ticket = [...ledger().entries.values()].findLast((entry) => entry.LedgerEntryType === 'Ticket');
  node.isHalted = true;
  onTestFinished(() => {
    node.isHalted = false;
    node.closeLedger();
  });
  vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(late);
  const json = { ...payment, DestinationTag: ++lastTag };
  node.failNext({ command: 'submit', ...first });
  await payAndLeave({ ...json, TicketSequence: Number(ticket?.TicketSequence) });
  // As the ledger is halted, a payment that is really submitted ends as "unconfirmed" here.
  // "refused" comes first if the attempt with the ticket has no result yet, and after this message
  // the user may go on.
  for (const kind of told) expect(await payAndLeave(json)).toBe(kind);
});

test.each<[string, Verification, told: string[]]>([
  ['once that it may have arrived, if the first one has no result', late, ['refused', 'succeeded']],
  ['nothing, if they have read that the first one has failed', dry, ['succeeded']],
])('people who pay again after the node has forgotten those ledgers read %s', async (_, first, told) => {
  const { node } = wallet.ledger;
  const json = { ...payment, DestinationTag: ++lastTag };
  const search = vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(first);
  await payAndLeave(json);
  search.mockRestore();
  // The node keeps 10 ledgers, so after 50 more it no longer has the one with the first payment.
  // The app can't learn its fate any more and has to say so once, unless the user has already read
  // a final result.
  for (let count = 0; count < 50; count += 1) node.closeLedger();
  node.characters.set('/', { ...characterOf('full'), thirds: {}, ledgersKept: 10 });
  onTestFinished(() => node.characters.clear());
  for (const kind of told) expect(await payAndLeave(json)).toBe(kind);
});

test.each<[string, told: object]>([
  ['Signing', { kind: 'refused', message: expect.stringContaining('an earlier attempt') }],
  ['Submitting', { kind: 'failed', code: 'tefPAST_SEQ' }],
])('a payment that arrives at the step "%s" of the next attempt is told only there', async (moment, told) => {
  const { node } = wallet.ledger;
  // Keeps the first payment open until `arrive` lets a ledger close.
  node.isHalted = true;
  onTestFinished(() => void Object.assign(node, { isHalted: false }));
  const DestinationTag = ++lastTag;
  // The fee differs between the attempts, so each transaction has a hash of its own although the
  // payment is the same.
  const pay = async (Fee: string, onStep?: (step: string) => void) => {
    const run = slide(await openRequest({ ...payment, DestinationTag, Fee }));
    return { run, outcome: await run.start({ ask, onStep }) };
  };
  const search = vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(late);
  const { run, outcome } = await pay('12');
  expect(outcome).toEqual({ kind: 'unconfirmed' });
  run.leave();
  search.mockRestore();
  const arrive = (step: string) => {
    if (step !== moment) return;
    // The ledger that closes now contains the first payment, which uses up the number. At
    // "Signing", the run can still refuse. At "Submitting", the second transaction is already
    // signed with that number, and the node answers `tefPAST_SEQ`.
    node.isHalted = false;
    node.closeLedger();
  };
  expect((await pay('13', arrive)).outcome).toMatchObject(told);
  // The user has learned of the first payment from the second attempt, in one way or the other, so
  // the third one is a new payment and isn't stopped.
  expect((await pay('14')).outcome).toEqual({ kind: 'succeeded' });
});

test('takes no service fee if the wallet does not submit the transaction', async () => {
  const request = await openRequest(payment, { submit: false });
  request.draft.setServiceFee(1000);
  const run = slide(request);
  expect(await run.start({ ask })).toEqual({ kind: 'signed' });
  // Whether and when somebody submits this transaction is unknown to the wallet, so a fee could be
  // taken for a payment that is never made.
  expect([run.transaction.ServiceFeeTx, announced()]).toEqual([undefined, []]);
});

test('reports the result even if the connection is lost right after the signature', async () => {
  const request = await openRequest({ ...payment, DestinationTag: ++lastTag });
  const run = slide(request);
  vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(late);
  inVault = (vault) =>
    vault.sign(async (asked) => {
      const signature = await signWithPrivateKey(asked, source, CoreRepository.getSettings().passcode ?? '', 'PIN');
      // The signature exists, but the run hasn't received it yet. From this moment, the run has to
      // cope with a lost connection by itself instead of giving up.
      NetworkService.reconnect();
      return signature;
    });
  expect(await run.start({ ask })).toEqual({ kind: 'unconfirmed' });
  // The run has ended without a result, so this report comes from the search that continues in the
  // background.
  await expect.poll(() => request.asked.reports[1]).toMatchObject({ dispatched: { result: 'tesSUCCESS' } });
});

test('nothing can stop a transaction after it is signed', async () => {
  const run = slide(await openRequest({ ...payment, DestinationTag: ++lastTag }));
  // Even an error in the app's own code must not look like a failed payment, because the
  // transaction may already be with the node. Hence the outcome is "unconfirmed".
  vi.spyOn(LedgerService, 'verifyTransaction').mockRejectedValue(new Error('A fault of ours'));
  // The screen is closed from outside.
  const onStep = (step: string) => step === 'Submitting' && run.leave();
  expect(await run.start({ ask, onStep })).toEqual({ kind: 'unconfirmed' });
  await expect.poll(() => ledger().transactions.has(run.transaction.hash ?? '')).toBe(true);
});

test('leaving before the signature ends the run at once, and waiting links may act', async () => {
  const request = await openRequest();
  request.draft.setServiceFee(1000);
  const run = slide(request);
  const close = vi.fn();
  // `agreement` signals with its abort event that the user's consent has ended, so whatever is
  // open for this run can close.
  run.transaction.agreement.addEventListener('abort', close);
  const letLinksAct = vi.fn();
  // The returned function ends the hold on links. The run has to call it exactly once: not before
  // the vault opens, but also when the user leaves.
  vi.spyOn(Interruptions, 'holdForSignature').mockReturnValue(letLinksAct);
  let signature: unknown;
  inVault = (vault) => {
    // A soft check notes a failure without throwing. An exception here would break off the vault
    // and hide what the rest of the test shows.
    expect.soft(letLinksAct).not.toHaveBeenCalled();
    signature = useKey(vault);
    // The key is already at work when the user leaves. Its signature comes too late, so the vault
    // answers "ignored", and it is neither announced nor reported.
    run.leave();
  };
  expect(await run.start({ ask })).toEqual({ kind: 'cancelled' });
  expect(letLinksAct).toHaveBeenCalledOnce();
  expect(close).toHaveBeenCalledOnce();
  expect(await signature).toBe('ignored');
  expect(announced()).toEqual([]);
  expect(request.asked.reports).toEqual([]);
});

test.each<[string, SigningCheck, SigningOutcome]>([
  [
    'a failed check',
    async () => {
      throw new Error('Too little');
    },
    { kind: 'refused', message: 'Too little', step: 'Checking' },
  ],
  [
    'a warning that the user does not accept',
    (_, ask) => ask({ type: 'warning', text: 'Sure?', back: 'No', proceed: 'Yes' }),
    { kind: 'cancelled' },
  ],
])('%s ends the run before the vault opens', async (_, check, outcome) => {
  const run = slide(await openRequest(), [check]);
  // This user refuses each question. The first check fails by itself and never asks, so its
  // outcome is a refusal with a reason, while the second one counts as cancelled by the user.
  expect(await run.start({ ask: async () => false })).toEqual(outcome);
  expect(Navigator.showOverlay).not.toHaveBeenCalled();
});

test('signs only once, even if the user enters the code twice', async () => {
  // Counts how often the key is really used, apart from what `sign` answers.
  const make = vi.fn((request: VaultRequest) =>
    signWithPrivateKey(request, source, CoreRepository.getSettings().passcode ?? '', 'PIN'),
  );
  inVault = async (vault) => {
    // A wrong code must leave the vault open for another try, so it can't count as the one
    // signature.
    expect(await vault.sign((request) => signWithPrivateKey(request, source, 'wrong', 'PIN'))).toBe('wrongKey');
    // The two calls overlap, and a third follows when they are done. Closing the vault after the
    // signature must not turn the success into a cancellation either.
    await Promise.all([vault.sign(make), vault.sign(make)]);
    await vault.sign(make);
    vault.dismiss();
  };
  expect(await slide(await openRequest()).start({ ask })).toEqual({ kind: 'succeeded' });
  expect(make).toHaveBeenCalledOnce();
});

/** Another device with the same key sends a payment. */
function payElsewhere(): void {
  // Uses the next number of the account and closes the ledger, so a transaction that the app has
  // prepared with the same number can no longer succeed.
  ledger().submit(signFor(ledger(), alice.seed, { ...payment }));
  wallet.ledger.node.closeLedger();
}

type Asked = Awaited<ReturnType<typeof openRequest>>['asked'];
/**
 * Marks the request as resolved at the backend, as if it had been dealt with elsewhere. The app
 * notices when it loads the request again.
 */
const settle = (asked: Asked) => {
  asked.resolvedAt = new Date();
};

test.each<[string, (asked: Asked) => void, string]>([
  ['is overtaken by another payment', payElsewhere, 'came first'],
  ['is withdrawn', settle, 'already been signed'],
  ['expires', (asked) => Object.assign(asked, { expired: true }), 'has expired'],
  [
    'can no longer be loaded',
    () => wallet.backend.failNext({ call: 'GET /payload/{uuid}', raw: 'Good day', times: 2 }),
    'no answer',
  ],
])('does not pay a request that %s while the user is asked', async (_, happen, reason) => {
  // This check makes the run ask a question, which provides the first of the two moments at which
  // something can happen. The second one is the open vault.
  const warn: SigningCheck = (_, ask) => ask({ type: 'warning', text: 'Sure?', back: 'No', proceed: 'Yes' });
  for (const moment of ['warning', 'vault']) {
    const request = await openRequest();
    const paid = () => [...ledger().transactions.values()].filter(({ tx }) => tx.Account === alice.address).length;
    // If `befall` is never called, this value remains and matches no count, so the test can't pass
    // by accident.
    let before = Number.NaN;
    const befall = () => {
      happen(request.asked);
      // Counted after the event, because the payment from elsewhere also belongs to this account.
      // Any further payment would be the app's own.
      before = paid();
    };
    const answer = async () => {
      if (moment === 'warning') befall();
      return true;
    };
    inVault = (vault) => {
      if (moment === 'vault') befall();
      return useKey(vault);
    };
    const outcome = await slide(request, [warn]).start({ ask: answer });
    expect(outcome).toMatchObject({ kind: 'refused', message: expect.stringContaining(reason) });
    expect([request.payload.isSigned(), request.asked.reports, paid()]).toEqual([false, [], before]);
  }
});

test.each(['GET /payload/{uuid}', 'GET /account-advisory/{address}'])(
  'pays although %s has failed once',
  async (call) => {
    const request = await openRequest();
    wallet.backend.failNext({ call, status: 503 });
    // Loads the advisory as one of the run's checks. The one failure must lead to another attempt,
    // not to a refusal.
    const look: SigningCheck = async () => void (await ResolverService.getAccountAdvisoryInfo(bob.address));
    expect(await slide(request, [look]).start({ ask })).toEqual({ kind: 'succeeded' });
  },
);

test.each([
  ['master', accounts.mint, accounts.mint, { TransactionType: 'AccountSet', SetFlag: 4 }],
  ['regular', accounts.shop, bob, { TransactionType: 'SetRegularKey' }],
])('stops signing when the %s key of an account is removed, even with a ticket', async (_, owner, holder, loss) => {
  const submit = (json: Parameters<typeof signFor>[2]) => {
    expect(ledger().submit(signFor(ledger(), owner.seed, json)).result).toBe('tesSUCCESS');
    wallet.ledger.node.closeLedger();
  };
  // The account now has two keys, its own and Bob's. Each case signs with one of them and then
  // removes that one.
  submit({ TransactionType: 'SetRegularKey', RegularKey: bob.address });
  // One ticket for the payment that succeeds and one for the payment that has to be stopped. A
  // ticket stays valid when other transactions use up numbers.
  submit({ TransactionType: 'TicketCreate', TicketCount: 2 });
  const tickets = [...ledger().entries.values()].flatMap((entry) =>
    entry.LedgerEntryType === 'Ticket' && entry.Account === owner.address ? [entry.TicketSequence] : [],
  );
  source = await wallet.addAccount(owner);
  const signer = await wallet.addAccount(holder);
  const { passcode = '' } = CoreRepository.getSettings();
  const pay = async (meanwhile = () => {}) => {
    // The key is removed while the vault is open, so a check before it opens would not be enough.
    inVault = (vault) => {
      meanwhile();
      // Signs with the holder's key, which in the second case isn't that of the paying account.
      return vault.sign((request) => signWithPrivateKey(request, signer, passcode, 'PIN'));
    };
    const request = await openRequest({ ...payment, Account: owner.address, TicketSequence: tickets.pop() });
    return slide(request).start({ ask });
  };
  expect(await pay()).toEqual({ kind: 'succeeded' });
  const message = expect.stringContaining('came first');
  // The second ticket is still unused, so looking at the number alone would find nothing wrong.
  // The app has to notice that the key no longer counts for the account.
  expect(await pay(() => submit(loss))).toMatchObject({ kind: 'refused', message });
});

test.each<[string, object, object]>([
  ['a sign-in', { TransactionType: 'SignIn' }, {}],
  ['a transaction that is only signed', payment, { submit: false }],
  ['one signature of several', { ...payment, Account: bob.address, Sequence: 1 }, { multisign: true }],
])('%s can be withdrawn until the last moment', async (_, json, options) => {
  // Two equal requests: the first shows that this kind can be signed at all, so the refusal of the
  // second can only come from its withdrawal.
  const [kept, withdrawn] = [await openRequest(json, options), await openRequest(json, options)];
  expect(await slide(kept).start({ ask })).toEqual({ kind: 'signed' });
  inVault = (vault) => {
    // None of these requests is submitted, so no ledger would stop a signature that comes too
    // late. The app has to ask the backend once more after the vault has opened.
    settle(withdrawn.asked);
    return useKey(vault);
  };
  expect(await slide(withdrawn).start({ ask })).toMatchObject({ kind: 'refused' });
  expect([withdrawn.payload.isSigned(), withdrawn.asked.reports]).toEqual([false, []]);
});

test('shows a higher fee before anything is signed, if it has risen meanwhile', async () => {
  const { Fee, ...unpriced } = payment;
  const open = () => openRequest(unpriced);
  const pay = async ({ draft, payload }: Awaited<ReturnType<typeof open>>, Fee: string) => {
    // Sets the fee that the user has seen, whatever the app has chosen for the draft.
    Object.assign(draft._tx, { Fee });
    return slide({ draft, payload }).start({ ask });
  };
  const askAnew = vi.fn();
  NetworkService.on('feeRise', askAnew);
  const request = await open();
  const { network } = ledger();
  onTestFinished(() => void Object.assign(network, { baseFee: 10 }));
  // Doubles the base fee. The 12 on the screen is now too low, but 25 is enough.
  network.baseFee = 20;
  expect(await pay(request, '12')).toMatchObject({ kind: 'refused', message: expect.stringContaining('higher') });
  // The event tells the screen to show the new fee, and it comes once for the refused run.
  expect(askAnew).toHaveBeenCalledOnce();
  // If people have already chosen a higher fee, they needn't choose again.
  expect(await pay(request, '25')).toEqual({ kind: 'succeeded' });

  // The fee may also rise at the very last moment. The long timers make sure that the node answers before the report is
  // sent, even on a slow machine.
  const { setTimeout } = globalThis;
  // Short timers stay as they are. Those of a second or more take 30 times as long, so 2000 ms
  // become 60,000 ms.
  vi.spyOn(globalThis, 'setTimeout').mockImplementation((act, ms = 0) => setTimeout(act, ms < 1000 ? ms : ms * 30));
  const late = await open();
  wallet.ledger.node.failNext({ command: 'submit', engineResult: 'telINSUF_FEE_P' });
  expect(await pay(late, '25')).toMatchObject({ kind: 'failed', code: 'telINSUF_FEE_P' });
  // The node has refused the transaction for its fee before the signature was reported, so the
  // request is free and can be signed again.
  expect([late.payload.isSigned(), late.asked.reports]).toEqual([false, []]);
  expect(await pay(late, '25')).toEqual({ kind: 'succeeded' });
  await expect.poll(() => late.asked.reports).toHaveLength(2);
});

test('if the backend has the transaction, too, the request can only be signed again after it has expired', async () => {
  const request = await openRequest();
  // With a service fee, the payment is also announced to the backend. The app is then no longer
  // the only one that could submit it.
  request.draft.setServiceFee(1000);
  wallet.ledger.node.failNext({ command: 'submit', engineResult: 'telINSUF_FEE_P' });
  expect(await slide(request).start({ ask })).toMatchObject({ kind: 'failed', code: 'telINSUF_FEE_P' });
  // The node's refusal isn't enough here: the transaction could still come from the backend, and a
  // second signature could pay twice. The request is freed when the last possible ledger has
  // passed, and the requester hears nothing of the attempt.
  expect(request.payload.isSigned()).toBe(true);
  await expect.poll(() => request.payload.isSigned()).toBe(false);
  expect(request.asked.reports).toEqual([]);
});

test.each(['number', 'ticket'])(
  'if another wallet used up the %s, such a request can be signed again at once',
  async (used) => {
    const submit = (json: Parameters<typeof signFor>[2]) => {
      ledger().submit(signFor(ledger(), alice.seed, json));
      wallet.ledger.node.closeLedger();
    };
    submit({ TransactionType: 'TicketCreate', TicketCount: 1 });
    const ticket = [...ledger().entries.values()].find((entry) => entry.LedgerEntryType === 'Ticket');
    // For the case "number" this is `false`, and spreading it adds nothing, so the payment takes
    // the account's next number.
    const place = used === 'ticket' && { TicketSequence: Number(ticket?.TicketSequence) };
    // It would expire long after the test.
    const request = await openRequest({ ...payment, ...place, LastLedgerSequence: ledger().last.index + 5000 });
    request.draft.setServiceFee(1000);
    let isOffered = false;
    // Resolves when the app first updates its list of requests. Each update also notes whether the
    // request could be signed again at that moment, so the last one decides.
    const firstUpdate = new Promise<void>((resolve) => {
      const refresh = vi.spyOn(BackendService, 'refreshRequests').mockImplementation(() => {
        isOffered = !request.payload.isSigned();
        resolve();
      });
      onTestFinished(() => refresh.mockRestore());
    });
    const onStep = (step: string) => {
      if (step !== 'Submitting') return;
      // Another payment takes the same number or ticket before the app submits its own. The app's
      // transaction can then never succeed, and there is no reason to wait for its last ledger.
      submit({ ...payment, ...place });
      // The app only learns what was used up after it has updated the list of requests.
      wallet.ledger.node.failNext({ command: 'account_info', until: () => firstUpdate });
    };
    expect(await slide(request).start({ ask, onStep })).toMatchObject({ kind: 'failed' });
    // At the first update, the app can't know yet that the place is used up. It therefore has to
    // update the list again once it knows, or the request would stay hidden.
    await expect.poll(() => isOffered).toBe(true);
    expect(request.asked.reports).toEqual([]);
  },
);

test('waits for a new connection after the vault', async () => {
  const request = await openRequest();
  inVault = (vault) => {
    // Replaces one check of the request, which takes place after the vault has opened. The
    // connection is lost at this point, and the run has to wait for the new one instead of
    // failing.
    vi.spyOn(request.payload, 'validate').mockImplementationOnce(async () => {
      // The request makes sure that the node has answered all earlier ones.
      await LedgerService.getAccountSequence(alice.address);
      NetworkService.reconnect();
    });
    return useKey(vault);
  };
  expect(await slide(request).start({ ask })).toEqual({ kind: 'succeeded' });
});

test('no error or log entry contains the private key', async () => {
  // The amount isn't a number, so this transaction can't be signed, and an error arises on the
  // way.
  const transaction = TransactionFactory.getTransaction({ ...payment, Amount: 'much' });
  const { passcode = '' } = CoreRepository.getSettings();
  const vault = { transaction, account: source, multiSign: false, confirm: async () => {} };
  // Turns the rejection into a value. If the signature succeeds, the test fails, because there
  // would be no error to look at.
  const failure: Error = await signWithPrivateKey(vault, source, passcode, 'PIN').then(
    () => expect.fail('It was signed.'),
    (reason) => reason,
  );
  const { privateKey = '' } = keyOf(alice.seed).keypair;
  // The cause is turned into text first, because `JSON.stringify` would write an `Error` object as
  // `{}` and hide its message.
  const traces = JSON.stringify([failure.message, failure.stack, `${failure.cause}`, LoggerService.getLogs()]);
  // Leaves out the first two characters, so the key is also found where it is written without
  // them.
  expect(traces).not.toContain(privateKey.slice(2));
});

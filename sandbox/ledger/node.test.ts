/*
 * Exercises the ledger node in memory, without sockets. Requests go through `ask` to the node's
 * `handle`, which returns the answer, while messages that a session sends by itself end up in
 * `heard`. Some tests skip this path and submit signed blobs directly to a ledger, to see the bare
 * result code. Ledgers close only when a test calls `closeLedger`, which is also what triggers the
 * announcements to subscribers. Sessions and `heard` are new for each test, but the node and its
 * ledgers are shared, so transactions of earlier tests stay in effect.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { derive } from '#/ledger/account/derive';
import { sign } from '#/ledger/account/sign';
import { BinaryCodec } from '#/ledger/codec';
import { transactionID } from '#/ledger/codec/binary';
import { hexToBytes } from '#/ledger/codec/bytes';
import { feeOfType, NormalizeFeeDataSet } from '#/ledger/network/network-fee';
import { accounts } from '../fixtures/accounts';
import { characterOf } from './characters';
import type { Request } from './commands/command';
import { networks } from './network-rules';
import { LedgerNode } from './node';
import type { PlannedFailure } from './planned-failures';
import published from './published.json';
import { Session } from './session';
import { withAssetOf } from './signed-transaction';
import { keyOf, signFor } from './signer';

const { alice, bob, bank, guard, maker } = accounts;
/**
 * Shared by all tests, so whatever a test sets on it, such as characters or the pause, has to be
 * undone by that test.
 */
const node = new LedgerNode();
let session: Session;
let heard: Record<string, unknown>[];

// Without the clearing, sessions of earlier tests would still be told about closed ledgers, and
// would write into the new `heard`, because their callback reads the variable at the time of the
// call.
beforeEach(() => {
  heard = [];
  node.sessions.clear();
  session = connect('MAINNET');
});

function connect(key: string): Session {
  // Sessions of all networks write into the same list. The copy is shallow: it keeps the members
  // of the message, but shares nested objects.
  const connected = new Session(node.ledger(key), (message) => heard.push({ ...message }));
  node.sessions.add(connected);
  return connected;
}

/** The answer as an untyped value, for checks. */
// biome-ignore lint/suspicious/noExplicitAny: a reply can be anything, and the assertions say what it must be.
const ask = (request: Request, from = session): Promise<any> => node.handle(from, { id: 1, ...request });

const gift = { TransactionType: 'Payment', Destination: bob.address, Amount: '1000000' };
/**
 * Signs anew on each call. A test that sends the same transaction twice has to keep the blob.
 */
const payment = () => signFor(session.ledger, alice.seed, gift);

/** Lists each simple member with the type of its value. */
function kindsOf(value: unknown, path = ''): string[] {
  // Null counts as a simple value and gives "object". For example, { a: { b: 1 }, c: [true] }
  // gives ".a.b: number" and ".c.0: boolean". Empty objects and lists give nothing, so they are
  // never compared.
  if (typeof value !== 'object' || value === null) return [`${path}: ${typeof value}`];
  return Object.entries(value).flatMap(([name, member]) => kindsOf(member, `${path}.${name}`));
}

// An example is named after the type of a streamed message, or after a command, optionally with a
// comma and a remark. The subscription, the offer and the closing of the ledger come first, so
// that the streamed messages exist when they are looked up.
test.each(Object.entries(published.replies))('gives the same members as public nodes: %s', async (name, example) => {
  await ask({ command: 'subscribe', streams: ['ledger', 'transactions'] });
  const offer = { TakerGets: '5000000', TakerPays: { currency: 'USD', issuer: bank.address, value: '50' } };
  await ask({
    command: 'submit',
    tx_blob: signFor(session.ledger, alice.seed, { TransactionType: 'OfferCreate', ...offer }),
  });
  node.closeLedger();
  const [command = ''] = name.split(',');
  const account = name.endsWith('not found') ? 'rrrrrrrrrrrrrrrrrrrrrhoLvTp' : alice.address;
  const reply = heard.find(({ type }) => type === name) ?? (await ask({ id: 'a', command, account }));
  const known = new Set(kindsOf(reply));
  // Works in one direction only: each published member must occur in the reply with the same type,
  // but the reply may have more. Paths that begin with ".id" are left out of the comparison.
  expect(kindsOf(example).filter((kind) => !kind.startsWith('.id') && !known.has(kind))).toEqual([]);
});

test.each(['MAINNET', 'XAHAU'])('every entry in the ledger of %s can be encoded', (key) => {
  const { entries, transactions, network } = node.ledger(key);
  // These three members are added to metadata for JSON answers and aren't fields of the binary
  // format, so they are taken out before encoding.
  const metadata = [...transactions.values()].map(
    ({ meta: { nftoken_id, offer_id, delivered_amount, ...meta } }) => meta,
  );
  withAssetOf(network, () => {
    for (const object of [...entries.values(), ...metadata]) {
      // Drops members that are undefined. Otherwise they would count as keys of the original, but
      // be absent after decoding.
      const json = JSON.parse(JSON.stringify(object));
      const blob = BinaryCodec.encode(json, network.definitions);
      // Compares only the names at the top level, not the values. Both lists are sorted, because
      // the codec has its own order of fields.
      expect(Object.keys(BinaryCodec.decode(blob, network.definitions)).sort()).toEqual(Object.keys(json).sort());
    }
  });
});

test('networks with hooks use the published codes', () => {
  const { hash, ...tx } = published.setHook;
  const { network } = node.ledger('XAHAU');
  const blob = withAssetOf(network, () => BinaryCodec.encode(tx, network.definitions));
  // The id is a hash of the whole blob, so a single wrong code for a type or a field would change
  // it.
  expect(transactionID(hexToBytes(blob)).toHex()).toBe(hash);
});

// Each signer has weight 1 and the quorum is 2, so bob alone reaches 1 and is refused, while bob
// and maker reach 2. The fee of 30 is three times the base fee of 10: once for the transaction and
// once for each of the two signatures.
test('several signers may sign together, up to the quorum', async () => {
  const { ledger } = session;
  const signers = [bob, maker].map(({ address }) => ({ SignerEntry: { Account: address, SignerWeight: 1 } }));
  ledger.submit(
    signFor(ledger, bank.seed, { TransactionType: 'SignerListSet', SignerQuorum: 2, SignerEntries: signers }),
  );
  node.closeLedger();
  const tx = {
    TransactionType: 'AccountSet',
    Account: bank.address,
    Fee: '30',
    Sequence: ledger.nextSequence(bank.address),
    Domain: 'AB',
  };
  // All signers sign the same transaction, with the same sequence number. This works for both
  // submissions because the refused one doesn't use the number up.
  const blobOf = (...accounts: { seed: string }[]) =>
    sign(
      tx,
      accounts.map(({ seed }) => derive.familySeed(seed).signAs(keyOf(seed).address ?? '')),
    ).signedTransaction;
  expect(ledger.submit(blobOf(bob)).result).toBe('tefBAD_QUORUM');
  expect(ledger.submit(blobOf(bob, maker)).result).toBe('tesSUCCESS');
});

test('accepts a transaction only once, and only as it was signed', async () => {
  const tx_blob = payment();
  expect((await ask({ command: 'submit', tx_blob })).result.engine_result).toBe('tesSUCCESS');
  expect((await ask({ command: 'submit', tx_blob })).result.engine_result).toBe('tefPAST_SEQ');
  node.closeLedger();
  expect((await ask({ command: 'submit', tx_blob })).result.engine_result).toBe('tefPAST_SEQ');
  // The end of the pattern, 0F4240, is the gift's 1000000 in hex. The forged blob asks for one
  // drop more, but still carries the signature of the original.
  const forged = payment().replace('6140000000000F4240', '6140000000000F4241');
  expect(await ask({ command: 'submit', tx_blob: forged })).toMatchObject({
    error: 'invalidTransaction',
    error_exception: 'fails local checks: Invalid signature.',
  });
});

test('the main network refuses transactions that were signed on another network', () => {
  for (const { key } of networks.filter(({ key }) => key !== 'MAINNET')) {
    const blob = signFor(node.ledger(key), alice.seed, gift);
    // Takes any tef or tel code, since neither kind is applied to the ledger. The key becomes the
    // message, so that a failure names its network.
    expect(node.ledger('MAINNET').submit(blob).result, key).toMatch(/^te[fl]/);
  }
});

// A tec result normally uses up the sequence number. With fail_hard the node keeps nothing, so the
// same blob gives tecNO_ENTRY again after the ledger has closed; without it, the second attempt is
// tefPAST_SEQ. The repeated submission always sets fail_hard, so it leaves no trace itself.
test('forgets a transaction with fail_hard when it fails', async () => {
  const ledger = node.ledger();
  const claim = () => signFor(ledger, alice.seed, { TransactionType: 'NFTokenBurn', NFTokenID: '0'.repeat(64) });
  for (const fail_hard of [true, false]) {
    const tx_blob = claim();
    const { engine_result, kept } = (await ask({ command: 'submit', tx_blob, fail_hard })).result;
    expect([engine_result, kept]).toEqual(['tecNO_ENTRY', !fail_hard]);
    node.closeLedger();
    const again = await ask({ command: 'submit', tx_blob, fail_hard: true });
    expect(again.result.engine_result).toBe(fail_hard ? 'tecNO_ENTRY' : 'tefPAST_SEQ');
  }
});

test.each<[what: string, failure: PlannedFailure, answer: object | undefined, arrives: boolean]>([
  ['an error', { error: { error: 'tooBusy' } }, { error: 'tooBusy', status: 'error' }, false],
  [
    'a result',
    { engineResult: 'tecPATH_DRY' },
    { result: { engine_result: 'tecPATH_DRY', engine_result_code: 128 } },
    false,
  ],
  ['a loss', { lose: true }, { result: { engine_result: 'tesSUCCESS' } }, false],
  [
    'an error after all was done',
    { error: 'failedToForward', isDone: true },
    { error: 'failedToForward', error_code: 90, status: 'error' },
    true,
  ],
  ['silence', { swallow: true }, undefined, true],
  ['a broken connection', { drop: true }, undefined, true],
  ['a late answer', { delayMs: 1 }, { result: { engine_result: 'tesSUCCESS' } }, true],
])('a submission fails on purpose with %s, once', async (_, failure, answer, arrives) => {
  // The failure is planned for one submission only. The ping in between shows that another command
  // neither meets it nor uses it up.
  node.failNext({ command: 'submit', ...failure });
  const tx_blob = payment();
  expect(await ask({ command: 'ping' })).toMatchObject({ status: 'success' });
  const reply = await ask({ command: 'submit', tx_blob });
  if (answer) expect(reply).toMatchObject(answer);
  else expect(reply).toBeUndefined();
  node.closeLedger();
  const again = await ask({ command: 'submit', tx_blob });
  // Shows what really happened to the first submission, whatever its answer said. If it was
  // carried out, its sequence number is used and the blob is refused. A plain error, a planned
  // result or a loss leaves the number free, so the same blob succeeds now.
  expect(again.result.engine_result).toBe(arrives ? 'tefPAST_SEQ' : 'tesSUCCESS');
  node.closeLedger();
});

test('reports a transaction once, even if several of its accounts are watched', async () => {
  await ask({ command: 'subscribe', accounts: [alice.address, bob.address] });
  await ask({ command: 'submit', tx_blob: payment() });
  node.closeLedger();
  // The payment touches both watched accounts, yet gives one message. The exact list also shows
  // that no message about the closed ledger comes without a subscription to that stream.
  expect(heard.map(({ type }) => type)).toEqual(['transaction']);
  await ask({ command: 'unsubscribe', accounts: [alice.address, bob.address] });
  await ask({ command: 'submit', tx_blob: payment() });
  node.closeLedger();
  expect(heard).toHaveLength(1);
});

test.each([
  ['account_objects', 'account_objects', 10],
  ['account_tx', 'transactions', 7],
])('%s has pages', async (command, list, limit) => {
  const all = (await ask({ command, account: maker.address, limit: 400 })).result[list];
  const paged: unknown[] = [];
  let marker: unknown;
  // The first request has an undefined marker and starts at the beginning. Each later one
  // continues with the marker of the page before.
  do {
    const { result } = await ask({ command, account: maker.address, limit, marker });
    paged.push(...result[list]);
    marker = result.marker;
  } while (marker);
  expect(paged).toEqual(all);
  // Makes sure that the list doesn't fit on one page. Otherwise the loop would end after one
  // request and prove nothing about markers.
  expect(all.length).toBeGreaterThan(limit);
});

/** Reads all pages of a list, as a wallet does. */
async function readAll(request: Request, list: string, from: Session, pages: number[] = []): Promise<unknown[]> {
  const { result } = await ask(request, from);
  // The array is handed on to each recursive call, so the caller finds the sizes of all pages in
  // it, in order.
  pages.push(result[list].length);
  // Only a missing marker ends the list. An empty page doesn't, as the sizes 10, 0, 10 in the
  // table below show.
  if (!result.marker) return result[list];
  return [...result[list], ...(await readAll({ ...request, marker: result.marker }, list, from, pages))];
}

test.each([
  ['full', 'account_objects', 'account_objects', [10, 0, 10]],
  ['full', 'account_tx', 'transactions', [10, 0, 10]],
  ['api', 'account_objects', 'account_objects', [10, 10]],
  ['api', 'account_tx', 'transactions', [10, 10]],
])(
  'a server of the kind "%s" gives %s in its own pages, and other servers refuse its markers',
  async (name, command, list, first) => {
    // Runs even when an assertion fails, so that the characters don't leak into later tests.
    onTestFinished(() => node.characters.clear());
    // The oldest ledger that a full node still knows.
    const ledger_index_min = session.ledger.last.index - 199;
    const known = { command, account: alice.address, limit: 10, ...(command === 'account_tx' && { ledger_index_min }) };
    // The reference list comes from a session that has no character.
    const all = await readAll(known, list, session);
    // Both paths lead to the same main network ledger, so the two servers differ only in how they
    // answer.
    node.characters.set('/mainnet/1', characterOf(name)).set('/mainnet/2', characterOf('api'));
    const [one, other] = ['/mainnet/1', '/mainnet/2'].map((path) =>
      node.connect(
        path,
        () => undefined,
        () => undefined,
      ),
    );
    if (!one || !other) throw new Error('There is no way in.');
    const pages: number[] = [];
    // The order doesn't matter here, but repetitions do: each answer is parsed anew, so an entry
    // given twice would be two objects and make the set larger.
    expect(new Set(await readAll({ ...known, ledger_index: 'validated' }, list, one, pages))).toEqual(new Set(all));
    expect(pages.slice(0, first.length)).toEqual(first);
    const { marker } = (await ask(known, one)).result;
    // In the rows for "api" both servers are of the same kind, so a marker is tied to the server
    // and not just to its kind. The session without a character refuses it as well.
    expect(await ask({ ...known, marker }, other)).toMatchObject({ error: 'invalidParams' });
    expect(await ask({ ...known, marker })).toMatchObject({ error: 'invalidParams' });
  },
);

test('each way to pay that it finds works', async () => {
  const wanted = { currency: 'EUR', issuer: bank.address, value: '10' };
  const search = { source_account: alice.address, destination_account: maker.address, destination_amount: wanted };
  const { result } = await ask({ id: 'mine', command: 'path_find', subcommand: 'create', ...search });
  // The update arrives apart from the answer, so the test polls for it. Closing the search
  // afterwards ends the updates.
  await expect.poll(() => heard).toMatchObject([{ type: 'path_find', id: 'mine', full_reply: true }]);
  await ask({ command: 'path_find', subcommand: 'close' });
  expect(result.alternatives).toHaveLength(2);
  for (const { source_amount: SendMax, paths_computed: Paths } of result.alternatives) {
    const draft = { TransactionType: 'Payment', Destination: maker.address, Amount: wanted, SendMax };
    // An alternative without computed paths uses the default path, so the field is left out
    // instead of being sent empty. The payments run one after the other on the same ledger, so the
    // second must work after the first has changed it.
    const { result } = session.ledger.submit(
      signFor(session.ledger, alice.seed, { ...draft, ...(Paths.length > 0 && { Paths }) }),
    );
    expect(result).toBe('tesSUCCESS');
  }
});

test.each([
  ['a payment', alice, { TransactionType: 'Payment', Destination: guard.address, Amount: '1' }, 56],
  ['the end of an account', guard, { TransactionType: 'AccountDelete', Destination: alice.address }, 200_046],
])('hooks make %s more expensive, and the fee that the wallet offers is high enough', async (_, sender, draft, fee) => {
  // The guard takes part in both rows, once as receiver and once as sender. Each expected fee is
  // 46 drops above the usual cost: 56 is 10 for the base fee plus 46, and 200046 is the owner
  // reserve of 200000, which deleting an account costs, plus 46.
  const hooked = connect('XAHAU');
  const blob = (drops: number) => signFor(hooked.ledger, sender.seed, { ...draft, Fee: String(drops) });
  const { result } = await ask({ command: 'fee', tx_blob: blob(0) }, hooked);
  expect([result.drops.base_fee, result.fee_hooks_feeunits]).toEqual([String(fee), String(fee)]);
  const { baseFee, ownerReserve } = hooked.ledger.network;
  const offered = NormalizeFeeDataSet(result, feeOfType(draft, baseFee, ownerReserve), baseFee);
  expect(offered.availableFees[0]?.value).toBe(String(fee));
  expect(offered.feeHooks).toBeGreaterThan(0);
  expect(hooked.ledger.submit(blob(fee - 1)).result).toBe('telINSUF_FEE_P');
  // One drop less is refused, so the reported fee is the exact minimum. Here a tec code is as good
  // as success, because it also means that the fee was accepted.
  expect(hooked.ledger.submit(blob(fee)).result).toMatch(/^te[cs]/);
});

test('only networks with hooks accept hook parameters', () => {
  const HookParameters = [{ HookParameter: { HookParameterName: '01', HookParameterValue: '02' } }];
  const submitOn = (key: string) => {
    const { ledger } = connect(key);
    const draft = { TransactionType: 'Payment', Destination: bob.address, Amount: '1', HookParameters };
    return ledger.submit(signFor(ledger, alice.seed, draft)).result;
  };
  expect(submitOn('XAHAU')).toBe('tesSUCCESS');
  const error_exception = "Field 'HookParameters' found in disallowed location.";
  // Here `submit` throws instead of returning a code, so the call is wrapped in a function. The
  // text for the client is in the `reply` of the error.
  expect(() => submitOn('MAINNET')).toThrow(
    expect.objectContaining({ reply: expect.objectContaining({ error_exception }) }),
  );
});

test("a paused node doesn't answer", async () => {
  node.isPaused = true;
  expect(await ask({ command: 'ping' })).toBeUndefined();
  // The node is shared, so without this line all later requests would stay unanswered.
  node.isPaused = false;
  expect(await ask({ command: 'ping' })).toBeDefined();
});

/*
 * Checks what the ledger service makes of a node's answers, with simulated nodes and a clock that
 * the tests move by hand. The first part reads lists, trust lines and balances, where an
 * incomplete list has to become an error. The second switches the network while a request is open
 * and expects its late answer to be dropped. The rest submits transactions, judges them as
 * accepted, refused or unknown, and looks for them in validated ledgers. Many tests start a
 * request without awaiting it, then move the clock or feed a socket, and read the outcome last.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { Localize } from '#/base/localize';
import { BinaryCodec } from '#/ledger/codec';
import type { Message } from '#/platform/ledger-client';
import type { Answers } from '#/platform/ledger-client/testing';
import { LedgerService } from './ledger-service';
import { NetworkService } from './network-service';
import { connectApp, networkOf } from './testing';

/** Milliseconds. The machine may be busy. */
const patience = 30_000;

const alice = 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn';
const issuer = 'rf1BiGeXwwQoi8Z2ueFYTEXSwuJYfV2Jpn';
const blob = '1200002280000000';
const hash = 'AB'.repeat(32);

type Socket = Awaited<ReturnType<typeof connectApp>>['sockets'][number];

afterEach(() => vi.useRealTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
/** Returns the result, or the message of the error. */
const outcome = async (promise: Promise<unknown>, milliseconds = 100) => {
  // The handler is attached before the clock moves, so a rejection during the wait isn't
  // unhandled. A failure turns into its message, so a test that expects a text usually expects an
  // error; balances are the exception.
  const settled = promise.catch((failure: Error) => failure.message);
  await pass(milliseconds);
  return settled;
};

const accountInfo = (account_data: Message) => ({ account_info: { account_data } });
/** A trust line of alice, who is the low account. */
const line = (members: Message = {}) => ({
  Balance: { value: '1058000000000000e-14' },
  Flags: 0x110000,
  LowLimit: { issuer: alice, currency: 'USD', value: '100' },
  HighLimit: { issuer, currency: 'USD', value: '0' },
  ...members,
});
/** Returns one page for each given list. */
const pages =
  (member: string, ...lists: unknown[][]) =>
  ({ marker }: Message) => {
    // The marker is the index of the page, and without one it is page 0. Two lists give a first
    // page with the marker "1" and a second without any, which ends the list.
    const page = Number(marker ?? 0);
    return { [member]: lists[page], ...(page + 1 < lists.length && { marker: String(page + 1) }) };
  };
/** The node refuses its first marker later. */
const forgetOnce = (error: string) => {
  // The first request gets the marker "lost", which is then refused, so the list has to be started
  // again. The second start gets "good".
  let wasAsked = false;
  return ({ marker, ledger_index }: Message) => {
    if (marker === 'lost') return { error };
    const isFirstTime = ledger_index === 'validated' && !wasAsked;
    wasAsked = true;
    if (!marker) return { account_nfts: [{}], ledger_index: 7, marker: isFirstTime ? 'lost' : 'good' };
    // The page repeats the ledger it was asked for. The loader has to continue with number 7 from
    // the first page; if it asked for "validated" again, that word would appear in the result.
    return { account_nfts: [{ ledger_index }] };
  };
};
const refuseTwice = (answer: Message) => {
  let refusals = 2;
  return () => (refusals-- > 0 ? { error: 'slowDown' } : answer);
};

// Each row has a name, the node's answers by command, the query, and its result or error text. The
// balance 1058000000000000e-14 is 10.58, and its sign turns when the line is seen from the issuer.
// The issuer's obligations add up to -11 from 10.58 and 0.42; the line with -7 runs the other way
// and isn't counted. A rate of 1,002,000,000 is a fee of 0.2 percent. Of 25 XRP with three owned
// objects 9 can be spent, so 16 are held back; 11 XRP with one object leave 0, not a negative
// number.
test.each<[string, Answers, () => Promise<unknown>, unknown]>([
  [
    'all NFTs, the last page first',
    { account_nfts: pages('account_nfts', [{ NFTokenID: 'A' }, { NFTokenID: 'B' }], [{ NFTokenID: 'C' }]) },
    () => LedgerService.getAccountNFTokens(alice),
    [{ NFTokenID: 'C' }, { NFTokenID: 'A' }, { NFTokenID: 'B' }],
  ],
  [
    'no NFTs rather than some of them',
    {
      account_nfts: ({ marker }) =>
        marker ? { error: 'tooBusy' } : { account_nfts: [{ NFTokenID: 'A' }], marker: 'x' },
    },
    () => LedgerService.getAccountNFTokens(alice),
    'The node answered "tooBusy".',
  ],
  [
    'one ledger, also when another node comes in between',
    { account_nfts: forgetOnce('invalidParams') },
    () => LedgerService.getAccountNFTokens(alice),
    [{ ledger_index: 7 }, {}],
  ],
  [
    'one ledger, also when the first one is forgotten meanwhile',
    { account_nfts: forgetOnce('lgrNotFound') },
    () => LedgerService.getAccountNFTokens(alice),
    [{ ledger_index: 7 }, {}],
  ],
  [
    'a list whose markers go round',
    { account_nfts: () => ({ account_nfts: [{}], marker: 'x' }) },
    () => LedgerService.getAccountNFTokens(alice),
    [{}, {}],
  ],
  [
    'the lines that the account holds the reserve for',
    { account_objects: pages('account_objects', [line()], [line({ Flags: 0x20000 })]) },
    () => LedgerService.getFilteredAccountLines(alice),
    expect.objectContaining({
      own: [
        expect.objectContaining({
          ...{ account: issuer, balance: '10.58', limit: '100', no_ripple: true, freeze_peer: false },
        }),
      ],
      count: 2,
    }),
  ],
  [
    'no lines rather than some of them',
    { account_objects: ({ marker }) => (marker ? { error: 'tooBusy' } : { account_objects: [line()], marker: 'x' }) },
    () => LedgerService.getFilteredAccountLines(alice),
    'The node answered "tooBusy".',
  ],
  [
    'no lines that make no sense',
    { account_objects: { account_objects: [{}] } },
    () => LedgerService.getFilteredAccountLines(alice),
    expect.stringContaining('no sense'),
  ],
  [
    'one line, seen from the other side',
    { ledger_entry: { node: line({ Flags: 0x8a0000 }) } },
    () => LedgerService.getFilteredAccountLine(issuer, { issuer: alice, currency: 'USD' }),
    expect.objectContaining({
      ...{ account: alice, balance: '-10.58', limit: '0', limit_peer: '100' },
      ...{ freeze: true, freeze_peer: false, authorized: true, peer_authorized: false },
    }),
  ],
  [
    'no line',
    { ledger_entry: { error: 'entryNotFound' } },
    () => LedgerService.getFilteredAccountLine(alice, { issuer, currency: 'USD' }),
    undefined,
  ],
  [
    'a line that is asked for again',
    { ledger_entry: refuseTwice({ node: line() }) },
    () => LedgerService.getFilteredAccountLine(alice, { issuer, currency: 'USD' }),
    expect.objectContaining({ balance: '10.58' }),
  ],
  [
    'a line of which the node never tells',
    { ledger_entry: { error: 'slowDown' } },
    () => LedgerService.getFilteredAccountLine(alice, { issuer, currency: 'USD' }),
    'The node answered "slowDown".',
  ],
  [
    'the objects of an unknown account',
    { account_objects: { error: 'actNotFound' } },
    () => LedgerService.getFilteredAccountLines(alice),
    { own: [], issued: [], count: 0 },
  ],
  [
    'what an account has issued',
    {
      account_objects: {
        account_objects: [line(), line({ Balance: { value: '0.42' } }), line({ Balance: { value: '-7' } })],
      },
    },
    () => LedgerService.getFilteredAccountLines(issuer),
    expect.objectContaining({
      issued: [expect.objectContaining({ account: issuer, currency: 'USD', balance: '-11', obligation: true })],
    }),
  ],
  [
    'what keeps an account alive, all or nothing',
    { account_objects: { error: 'tooBusy' } },
    () => LedgerService.getAccountBlockerObjects(alice),
    expect.stringContaining('Unable to check'),
  ],
  [
    'a transfer fee',
    accountInfo({ TransferRate: 1_002_000_000 }),
    () => LedgerService.getAccountTransferRate(issuer),
    0.2,
  ],
  ['no transfer fee', accountInfo({}), () => LedgerService.getAccountTransferRate(issuer), undefined],
  [
    'what can be spent',
    accountInfo({ Balance: '25000000', OwnerCount: 3 }),
    () => LedgerService.getAccountAvailableBalance(alice),
    '9',
  ],
  [
    'nothing to spend',
    accountInfo({ Balance: '11000000', OwnerCount: 1 }),
    () => LedgerService.getAccountAvailableBalance(alice),
    '0',
  ],
  [
    'an unknown balance',
    accountInfo({ OwnerCount: 1 }),
    () => LedgerService.getAccountAvailableBalance(alice),
    expect.stringContaining('Unable'),
  ],
  ['the next number', accountInfo({ Sequence: 6 }), () => LedgerService.getAccountSequence(alice), 6],
  [
    'the reason for no number',
    { account_info: { error: 'actNotFound' } },
    () => LedgerService.getAccountSequence(alice),
    'actNotFound',
  ],
])('reads %s', async (_, answers, query, expected) => {
  await Localize.setLocale('en');
  await connectApp(answers);
  // If a node can't answer now, the request is repeated for a while.
  expect(await outcome(query(), 20_000)).toEqual(expected);
});

test('lists URI tokens on networks that have them, also before the node has told their features', async () => {
  const { URIToken } = (await import('#/base/constants')).Amendments;
  let asked = 0;
  const { sockets } = await connectApp({
    account_objects: { account_objects: [{ URI: '00' }] },
    // The first answer gets lost.
    ledger_entry: () => (++asked > 1 ? { node: { Amendments: [URIToken] } } : undefined),
  });
  for (const _ of ['the first visit', 'later']) {
    expect(await outcome(LedgerService.getAccountNFTs(alice))).toEqual([{ URI: '00' }]);
    // The last request sent has to be the one for the tokens. It names their type, so the node
    // filters the list.
    expect(sockets[0]?.sent.at(-1)).toMatchObject({ type: 'uri_token' });
  }
  expect(asked).toBe(2);
});

describe('after a switch to another network', () => {
  // Holds what the different account queries read, so that a query which accepted the late answer
  // would succeed. If members were missing, it could fail for that reason and the test would prove
  // nothing.
  const account = {
    account: alice,
    account_data: { Balance: '25000000', OwnerCount: 0, Sequence: 1, TransferRate: 0 },
  };
  /** An answer that has the members for every request. */
  const answer = { ...account, account_objects: [], account_nfts: [], node: line(), validated: true, drops: {} };
  const queries: Record<string, () => Promise<unknown>> = {
    getLedgerEntry: () => LedgerService.getLedgerEntry(),
    getGatewayBalances: () => LedgerService.getGatewayBalances(alice),
    getAccountInfo: () => LedgerService.getAccountInfo(alice),
    getAccountObjects: () => LedgerService.getAccountObjects(alice),
    getTransaction: () => LedgerService.getTransaction(hash),
    getTransactions: () => LedgerService.getTransactions(alice),
    getAMMInfo: () => LedgerService.getAMMInfo(alice),
    getLedgerData: () => LedgerService.getLedgerData(),
    getServerInfo: () => LedgerService.getServerInfo(),
    getAccountNFTokens: () => LedgerService.getAccountNFTokens(alice),
    getAccountURITokens: () => LedgerService.getAccountURITokens(alice),
    getAccountBlockerObjects: () => LedgerService.getAccountBlockerObjects(alice),
    getFilteredAccountLines: () => LedgerService.getFilteredAccountLines(alice),
    getAccountTransferRate: () => LedgerService.getAccountTransferRate(alice),
    getAccountAvailableBalance: () => LedgerService.getAccountAvailableBalance(alice),
    getAccountSequence: () => LedgerService.getAccountSequence(alice),
    getAvailableNetworkFee: () => NetworkService.getAvailableNetworkFee(),
  };

  test.each(Object.entries(queries))('%s rejects instead of returning an old answer', async (_, query) => {
    const { nodes, sockets } = await connectApp();
    const [socket] = sockets;
    // Only the node in use falls silent, so the request stays open. The other addresses keep their
    // answers for later connections.
    for (const address of Object.keys(nodes)) if (address === socket?.url) nodes[address] = {};
    const asked = socket?.sent.length ?? 0;
    const given = query().then(
      () => 'an answer',
      () => 'none',
    );
    // A rejection makes `waitFor` look again until the request is there. Switching earlier would
    // test a request that was never sent.
    const request = await vi.waitFor(() => socket?.sent[asked] ?? Promise.reject(), patience);
    await NetworkService.switchNetwork(networkOf('DEVNET'));
    // The old socket delivers a complete answer after the switch. Passing it on would show data of
    // the former network as that of DEVNET.
    socket?.reply(request, answer);
    await pass(100);
    expect(await given).toBe('none');
  });

  test('the loading of a long list ends', async () => {
    let isSwitched = false;
    await connectApp({
      account_objects: ({ marker }) => {
        // The flag tells that the second page was asked for. That request gets no answer, so the
        // list is still loading at the moment of the switch.
        if (marker) isSwitched = true;
        return marker ? undefined : { account_objects: [line()], marker: 'x' };
      },
    });
    const lines = outcome(LedgerService.getFilteredAccountLines(alice));
    await vi.waitFor(() => expect(isSwitched).toBe(true), patience);
    await NetworkService.switchNetwork(networkOf('DEVNET'));
    expect(await lines).toContain('closed');
  });
});

describe('a submission', () => {
  // Each row has the reply, the verdict, the code and the message. A `tec` code counts as accepted
  // although the payment had no effect, because the fee is claimed. An error takes the place of
  // the result code, and a missing message falls back to the error's number, then to
  // NO_ERROR_DESCRIPTION. Text that isn't a code becomes "…", and an error's own words are quoted
  // in the message. A reply that can't be judged is unknown, not refused.
  test.each<[string, Message, string, string, string]>([
    ['success', { engine_result: 'tesSUCCESS', engine_result_message: 'Done' }, 'accepted', 'tesSUCCESS', 'Done'],
    ['a claimed fee', { engine_result: 'tecPATH_DRY' }, 'accepted', 'tecPATH_DRY', ''],
    ['a place in the queue', { engine_result: 'terQUEUED' }, 'accepted', 'terQUEUED', ''],
    ['a transaction that the node has', { engine_result: 'tefALREADY' }, 'accepted', 'tefALREADY', ''],
    ['a malformed transaction', { engine_result: 'temBAD_FEE' }, 'refused', 'temBAD_FEE', ''],
    ['a result from an old node', { engine_result: 'telINSUF_FEE_P' }, 'unknown', 'telINSUF_FEE_P', ''],
    ['a result of another kind', { engine_result: 'tooNEW' }, 'unknown', 'tooNEW', ''],
    ['an error', { error: 'invalidTransaction', error_code: 3 }, 'refused', 'invalidTransaction', '3'],
    ['an unexplained error', { error: 'noPermission' }, 'refused', 'noPermission', 'NO_ERROR_DESCRIPTION'],
    [
      'an error on its way to others',
      { error: 'failedToForward', error_message: 'Oh' },
      'unknown',
      'failedToForward',
      'Oh',
    ],
    ['an error after it was taken', { error: 'internalSubmit', error_code: 1 }, 'unknown', 'internalSubmit', '1'],
    ['words of its own', { engine_result: 'Call us', engine_result_message: 'Now' }, 'unknown', '…', 'Now'],
    ['an error in its own words', { error: 'Call us', error_message: 'Call us' }, 'unknown', '…', '“Call us”'],
    ['nonsense', {}, 'unknown', 'telFAILED', 'The node gave no result.'],
  ])('that a node answers with %s has the right verdict', async (_, reply, expected, engineResult, message) => {
    await connectApp({ submit: reply });
    const result = await outcome(LedgerService.submitTransaction(blob, hash));
    expect(result).toMatchObject({ outcome: expected, success: expected === 'accepted', engineResult, message, hash });
  });

  // Only `tefALREADY` shows that the node has this very transaction. The other replies speak about
  // the second attempt and leave open what became of the first.
  test.each<[Message, string]>([
    [{ engine_result: 'tefALREADY' }, 'accepted'],
    // The second request finds that the first one has succeeded.
    [{ engine_result: 'tefPAST_SEQ', accepted: false }, 'unknown'],
    [{ engine_result: 'tefMAX_LEDGER', accepted: false }, 'unknown'],
    [{ error: 'internal' }, 'unknown'],
  ])('whose answer is lost is sent again with the same blob: after %j it is %s', async (reply, expected) => {
    // The number of sockets tells the attempts apart: the first connection stays silent, and a
    // later one gives the row's reply.
    const { sockets } = await connectApp({ submit: () => (sockets.length > 1 ? reply : undefined) });
    const result = LedgerService.submitTransaction(blob);
    await pass(20);
    sockets[0]?.close();
    expect(await outcome(result)).toMatchObject({ outcome: expected, hash: expect.stringMatching(/^[0-9A-F]{64}$/) });
    // Collects the blobs over all connections, leaving out other requests. Two equal entries prove
    // that the transaction was neither changed nor sent a third time.
    const blobs = sockets.flatMap(({ sent }) => sent).flatMap(({ tx_blob }) => tx_blob ?? []);
    expect(blobs).toEqual([blob, blob]);
  });

  // The flags say what the node did with the transaction, and they can overrule its code.
  // `terPRE_SEQ` counts as accepted once the node has kept it, for it may still be applied.
  // `telINSUF_FEE_P` is a refusal by this node, but any single flag makes it unknown, because the
  // transaction may have got further.
  test.each<[code: string, fate: string, expected: string]>([
    ['tesSUCCESS', 'applied broadcast', 'accepted'],
    ['tecPATH_DRY', 'applied kept', 'accepted'],
    ['tecHAS_OBLIGATIONS', '', 'refused'],
    ['terQUEUED', 'queued', 'accepted'],
    ['terPRE_SEQ', 'kept', 'accepted'],
    ['terPRE_SEQ', '', 'refused'],
    ['telINSUF_FEE_P', 'broadcast', 'unknown'],
    ['telINSUF_FEE_P', 'queued', 'unknown'],
    ['telINSUF_FEE_P', 'kept', 'unknown'],
    ['telINSUF_FEE_P', 'applied', 'unknown'],
    ['telINSUF_FEE_P', '', 'refused'],
    ['tefPAST_SEQ', 'broadcast', 'unknown'],
    ['tefALREADY', '', 'accepted'],
    ['temBAD_FEE', '', 'refused'],
  ])('with %s, although the node has "%s" it, is %s', async (engine_result, fate, expected) => {
    const has = (member: string) => fate.split(' ').includes(member);
    const members = ['applied', 'broadcast', 'kept', 'queued'].map((member) => [member, has(member)]);
    await connectApp({ submit: { engine_result, accepted: fate !== '', ...Object.fromEntries(members) } });
    expect(await outcome(LedgerService.submitTransaction(blob, hash))).toMatchObject({ outcome: expected });
  });

  const signed = { TransactionType: 'Payment', Account: alice, Sequence: 7, LastLedgerSequence: 100 };
  const other = (members: Message) => ({
    transactions: [{ validated: true, tx: { ...signed, hash: 'CD', ...members } }],
  });

  // The node starts with ledger 100 and closes one more.
  test.each<[code: string, isThere: boolean, others: Message, members: Message, expected: string]>([
    ['tefPAST_SEQ', true, {}, {}, 'accepted'],
    ['tefPAST_SEQ', false, other({}), {}, 'refused'],
    ['tefPAST_SEQ', false, other({ Sequence: 8 }), {}, 'unknown'],
    ['tefPAST_SEQ', false, other({ Account: issuer }), {}, 'unknown'],
    ['tefNO_TICKET', true, {}, {}, 'accepted'],
    ['tefNO_TICKET', false, other({ Sequence: 0, TicketSequence: 3 }), { Sequence: 0, TicketSequence: 3 }, 'refused'],
    ['tefNO_TICKET', false, other({ Sequence: 0, TicketSequence: 4 }), { Sequence: 0, TicketSequence: 3 }, 'unknown'],
    ['tefMAX_LEDGER', true, {}, {}, 'accepted'],
    ['tefMAX_LEDGER', false, {}, {}, 'refused'],
    // The last ledger that may include it hasn't closed yet.
    ['tefMAX_LEDGER', false, {}, { LastLedgerSequence: 102 }, 'unknown'],
    ['tefMASTER_DISABLED', true, {}, {}, 'accepted'],
    ['tefMASTER_DISABLED', false, {}, {}, 'refused'],
  ])(
    'that a node refuses with %s: in the ledger %s, others %j, own %j: %s',
    async (code, isThere, others, members, expected) => {
      const { sockets } = await connectApp({
        submit: { engine_result: code, accepted: false },
        tx: isThere ? { validated: true } : { error: 'txnNotFound' },
        account_tx: others,
      });
      // The blob has to be a real one, because the account, number and last ledger are read from
      // it.
      const result = LedgerService.submitTransaction(BinaryCodec.encode({ ...signed, ...members }));
      // The refusal has to come in while 100 is the last ledger, so that 101 is the open one. A
      // code such as `tefMASTER_DISABLED` is decided when 101 has closed without the transaction.
      await pass(100);
      sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 101 });
      // The search gives up after 30 seconds without proof, and the result is then unknown.
      expect(await outcome(result, 31_000)).toMatchObject({ outcome: expected, engineResult: code });
    },
  );

  const closeLedger = (socket?: Socket) => socket?.receive({ type: 'ledgerClosed', ledger_index: 102 });
  // The search that begins with ledger 101 gets no answer. The next node knows only ledger 100,
  // and the smaller of the two numbers counts, so its "not found" proves nothing. After ledger 102
  // a new search covers 101, and the refusal is final.
  test.each<[string, next: (sockets: Socket[]) => unknown, expected: string]>([
    // The next node starts with ledger 100.
    ['a node that does not have the decisive ledger yet', ([socket]) => socket?.close(), 'unknown'],
    ['the next ledger', ([socket]) => closeLedger(socket), 'refused'],
    [
      'a minute in which the app sleeps',
      async (sockets) => {
        // Going inactive stops the 30 seconds of the search, and coming back starts them anew.
        // Otherwise the minute between would end it as unknown.
        AppService.emit('appStateChange', AppStateStatus.Inactive, AppStateStatus.Active);
        await pass(60_000);
        AppService.emit('appStateChange', AppStateStatus.Active, AppStateStatus.Inactive);
        await pass(100);
        closeLedger(sockets.at(-1));
      },
      'refused',
    ],
  ])('that was refused is judged correctly if a lost answer is followed by %s', async (_, next, expected) => {
    // A repeated request keeps its id and adds nothing to the set, so the second entry stands for
    // the second search however often it is sent.
    const searches = new Set<unknown>();
    const { sockets } = await connectApp({
      submit: { engine_result: 'tefBAD_AUTH', accepted: false },
      // On the first connection, the second search gets no answer, even if it is repeated.
      tx: ({ id }) => ([...searches.add(id)][1] === id && sockets.length === 1 ? undefined : { error: 'txnNotFound' }),
    });
    const result = LedgerService.submitTransaction(BinaryCodec.encode(signed));
    await pass(100);
    sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 101 });
    await pass(1);
    await next(sockets);
    expect(await outcome(result, 31_000)).toMatchObject({ outcome: expected });
  });

  test('that was refused on one network is not searched for on another', async () => {
    await connectApp({ submit: { engine_result: 'tefPAST_SEQ', accepted: false }, tx: { error: 'txnNotFound' } });
    const result = LedgerService.submitTransaction(BinaryCodec.encode(signed));
    await pass(100);
    // From here on a find is dropped, because the search belongs to the network on which it began.
    // It ends without a verdict when its 30 seconds are over.
    await NetworkService.switchNetwork(networkOf('DEVNET'));
    expect(await outcome(result, 31_000)).toMatchObject({ outcome: 'unknown' });
  });

  // In the first two rows, three attempts are turned away and the fourth is heard. A busy node
  // hasn't taken the transaction, so a submission that never gets beyond such replies is refused.
  // If the fourth answer is lost, the node may have it, and the verdict is unknown.
  test.each<[string, (attempt: number) => Message | undefined, string, calls: number]>([
    [
      'has time later',
      (attempt) => (attempt < 4 ? { error: 'noCurrent' } : { engine_result: 'tesSUCCESS' }),
      'accepted',
      1,
    ],
    [
      'has time later, and loses its answer',
      (attempt) => (attempt < 4 ? { error: 'slowDown' } : undefined),
      'unknown',
      1,
    ],
    ['never has time', () => ({ error: 'tooBusy' }), 'refused', 0],
  ])('to a node that %s', async (_, answer, expected, doubts) => {
    let attempts = 0;
    await connectApp({ submit: () => answer(++attempts) });
    const departure = { onLeave: vi.fn(), onDoubt: vi.fn() };
    const result = await outcome(LedgerService.submitTransaction(blob, hash, false, departure), 90_000);
    expect(result).toMatchObject({ outcome: expected });
    // If a node refuses this early, no other node has got the transaction.
    const { onLeave, onDoubt } = departure;
    // `onLeave` is called once however many attempts there are. `onDoubt` comes once if an attempt
    // got past the busy replies, and not at all otherwise.
    expect([onLeave.mock.calls.length, onDoubt.mock.calls.length]).toEqual([1, doubts]);
  });

  test('never waits for other requests, not even on a new connection', async () => {
    const { sockets } = await connectApp({ submit: { engine_result: 'tesSUCCESS' } });
    // Sixty open requests compete with the submission. Their failures are caught, as nothing waits
    // for them.
    for (let question = 0; question < 60; question += 1) LedgerService.getServerInfo().catch(() => undefined);
    NetworkService.reconnect();
    void LedgerService.submitTransaction(blob);
    await pass(200);
    expect(sockets.at(-1)?.sent).toContainEqual(expect.objectContaining({ tx_blob: blob }));
  });

  test('of an invalid blob is never sent', async () => {
    await connectApp();
    expect(await outcome(LedgerService.submitTransaction('xyz'))).toMatchObject({ outcome: 'refused', success: false });
  });

  test.each([
    ['never answered', true, 'unknown'],
    ['never sent', false, 'refused'],
  ])('that was %s', async (_, isConnected, expected) => {
    await connectApp();
    // Without a connection the blob can't have reached a node, which makes this a refusal. With
    // one, silence leaves the matter open. The code is the same in both cases, so only the outcome
    // tells them apart.
    if (!isConnected) NetworkService.closeConnection();
    const result = await outcome(LedgerService.submitTransaction(blob), 41_000);
    expect(result).toMatchObject({ outcome: expected, success: false, engineResult: 'telFAILED' });
  });
});

describe('a verification', () => {
  const validated = (TransactionResult: string) => ({ validated: true, hash, meta: { TransactionResult } });
  // Only a validated ledger gives a final result, and even there a `tec` code means failure. A
  // success in a ledger that isn't validated stays unconfirmed, as does a validated reply without
  // a result code.
  test.each<[string, Message, string]>([
    ['in a validated ledger, with success', validated('tesSUCCESS'), 'succeeded'],
    ['in a validated ledger, without effect', validated('tecPATH_DRY'), 'failed'],
    ['in a ledger that is not validated', { ...validated('tesSUCCESS'), validated: false }, 'unconfirmed'],
    ['nowhere', { error: 'txnNotFound' }, 'unconfirmed'],
    ['without a result', { validated: true }, 'unconfirmed'],
  ])('finds the transaction %s', async (_, reply, expected) => {
    const { sockets } = await connectApp({ tx: reply });
    const verification = outcome(LedgerService.verifyTransaction(hash), 31_000);
    sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 101 });
    const result = await verification;
    expect(result).toMatchObject({ outcome: expected, success: expected === 'succeeded' });
    // The transaction is part of the result only if the result is certain. `Object` keeps `in`
    // from throwing if `result` is the text of an error.
    expect('transaction' in Object(result)).toBe(expected !== 'unconfirmed');
  });

  test('finds the transaction soon after the connection is back', async () => {
    const { nodes, sockets } = await connectApp({ tx: validated('tesSUCCESS') });
    const verification = outcome(LedgerService.verifyTransaction(hash), 31_000);
    const reachable = { ...nodes };
    for (const address of Object.keys(nodes)) delete nodes[address];
    sockets[0]?.close();
    // The nodes return after 15 seconds, within the 30 that the search lasts. The test announces
    // no ledger: the request made when the connection was lost waits for the next one and finds
    // the transaction.
    setTimeout(() => Object.assign(nodes, reachable), 15_000);
    expect(await verification).toMatchObject({ outcome: 'succeeded' });
  });
});

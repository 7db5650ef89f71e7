/**
 * Tests numbers, networks and keys that a request sets itself.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Localize } from '#/base/localize';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import { AccountRepository, NetworkRepository } from '#/storage/repositories';
import { checkNumbers } from './network-checks';
import { ReviewSession } from './review-session';

const me = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
/**
 * 64 hex digits in upper case. The case matters in the test of new definitions below, which sends
 * the lower-case form and expects this one once the field is known.
 */
const hash = 'AB'.repeat(32);
const key = `ED${hash}`;

// The expected answers contain English text, so the locale is set first. The account `me` has to
// be stored before a session is made, because the session looks for an account that can sign.
beforeEach(async () => {
  await Localize.setLocale('en');
  await connectApp();
  const account = {
    address: me,
    label: 'Me',
    publicKey: key,
    accessLevel: 'Full',
    encryptionLevel: 'Passcode',
  } as const;
  await AccountRepository.add(account, 'secret', 'key');
  // The current ledger is 90,000,000. An expiry of 90,000,010 is thus 10 ledgers away, and one of
  // 99,000,000 is nine million away, far more than the check accepts on a network whose
  // transactions could count elsewhere.
  vi.spyOn(LedgerService, 'getLedgerStatus').mockReturnValue({ Fee: 12, LastLedger: 90_000_000 });
  // The two numbers show whose sequence was looked up. If `Account: other` passes with 7, the
  // selected account has replaced it; if it passes with 40, `other` has stayed the account of the
  // transaction.
  vi.spyOn(LedgerService, 'getAccountSequence').mockImplementation(async (address) => (address === me ? 7 : 40));
  // Ticket 3 is the one ticket that exists. For another number the reply carries an error but
  // doesn't reject, and the check has to treat that as a foreign number too.
  vi.spyOn(LedgerService, 'getLedgerEntry').mockImplementation(async (request) => {
    const reply = { id: 1, __networkId: 0 };
    return Object(request).ticket?.ticket_seq === 3 ? { ...reply, node: {} } : { ...reply, error: 'entryNotFound' };
  });
});

/**
 * `meta` is spread last, so a test can replace the defaults, for example to ask for several
 * signatures. The type stands beside the JSON because a request may have JSON without a
 * `TransactionType`.
 */
const requestOf = (json: object, meta: object = {}, tx_type = 'Payment') =>
  Payload.fromList({ payload: { tx_type, request_json: json }, meta: { uuid: '1', submit: true, ...meta } });

/** Returns what people see before the vault opens. */
async function answerTo(payload: Payload): Promise<string> {
  // A failure comes before a required action, and both come before the numbers, which need a
  // draft. Of a longer failure text, the last paragraph is compared.
  const { failure, requiredAction, draft } = new ReviewSession(payload);
  if (failure) return `refused: ${failure.split('\n\n').at(-1)}`;
  // Takes the second property of the action, the one after `kind`, so the order in which the
  // action is built matters. This gives a network name or an account label, and a list of signers
  // prints as its addresses joined by commas.
  if (requiredAction) return `refused: ${Object.values(requiredAction)[1]}`;
  if (!draft) return 'nothing';
  const questions: string[] = [];
  // The fake dialog notes its text and resolves, as if people had gone on. The payload is passed
  // along because the check asks it whether several are to sign.
  await checkNumbers({ ...draft, payload }, async ({ text }) => void questions.push(text));
  // The second paragraph of the warning lists the suspicious members, one per line. With
  // `Sequence: 80` and `LastLedgerSequence: 1000` it becomes "Sequence: 80, LastLedgerSequence:
  // 1000".
  return questions.length > 0 ? `warned: ${questions[0]?.split('\n\n')[1]?.replaceAll('\n', ', ')}` : 'shown';
}

/**
 * With several signers, `me` only adds a signature, so `Account` stays `other` and nothing is
 * filled in. This is why the rows that use it must bring their own fee and sequence number.
 */
const several = { multisign: true, signers: [me] };

// Each row has the network, the members added to a payment, the answer and, if needed, the meta
// data. Ticket 3 passes with `Sequence: 0` because a ticket is checked instead of the sequence
// number. A far expiry passes on the main network, and also on a network whose transactions must
// name it. When several sign on TESTNET without an expiry, the app adds none, so the warning shows
// "-" for the absent value.
test.each<[string, object, string, object?]>([
  ['MAINNET', {}, 'shown'],
  ['MAINNET', { NetworkID: 0 }, 'shown'],
  ['MAINNET', { NetworkID: 21337 }, 'refused: Xahau'],
  ['MAINNET', { NetworkID: 4711 }, 'refused: Network ID 4711'],
  ['XAHAU', { NetworkID: 21337 }, 'shown'],
  ['MAINNET', { Sequence: 7 }, 'shown'],
  ['MAINNET', { Sequence: 6 }, 'warned: Sequence: 6'],
  ['MAINNET', { Sequence: 8 }, 'warned: Sequence: 8'],
  ['MAINNET', { Sequence: 0, TicketSequence: 3 }, 'shown'],
  ['MAINNET', { TicketSequence: 4 }, 'warned: TicketSequence: 4'],
  ['MAINNET', { LastLedgerSequence: 90_000_010 }, 'shown'],
  ['MAINNET', { LastLedgerSequence: 99_000_000 }, 'shown'],
  ['TESTNET', { LastLedgerSequence: 90_000_010 }, 'shown'],
  ['TESTNET', { LastLedgerSequence: 99_000_000 }, 'warned: LastLedgerSequence: 99000000'],
  ['TESTNET', { Sequence: 80, LastLedgerSequence: 1000 }, 'warned: Sequence: 80, LastLedgerSequence: 1000'],
  ['XAHAUTESTNET', { LastLedgerSequence: 99_000_000 }, 'shown'],
  // The selected account takes the place of `other`, so its sequence number counts.
  ['MAINNET', { Account: other, Sequence: 7 }, 'shown'],
  ['MAINNET', { Account: other, Sequence: 40 }, 'warned: Sequence: 40'],
  ['MAINNET', { Account: other, Sequence: 40, Fee: '20' }, 'shown', several],
  ['MAINNET', { Account: other, Sequence: 39, Fee: '20' }, 'warned: Sequence: 39', several],
  ['TESTNET', { Account: other, Sequence: 40, Fee: '20' }, 'warned: LastLedgerSequence: -', several],
  ['MAINNET', { Account: other, Sequence: 40 }, 'refused: "Fee" is missing, and several are to sign.', several],
  ['MAINNET', { Account: other, Fee: '20' }, 'refused: "Sequence" is missing, and several are to sign.', several],
  ['XAHAU', { Account: other, Sequence: 40, Fee: '20', NetworkID: 21337 }, 'shown', several],
  // Without a network id, the signatures would also be valid on the main network of the XRP Ledger.
  [
    'XAHAU',
    { Account: other, Sequence: 40, Fee: '20' },
    'refused: "NetworkID" is missing, and several are to sign.',
    several,
  ],
  ['MAINNET', { Delegate: me }, `refused: "Delegate" can't be signed on this network.`],
  [
    'XAHAU',
    { Delegate: me },
    `refused: "Delegate": This node can't tell. Try again, or choose another node in the settings.`,
  ],
  ['MAINNET', { SourceTag: 7, AccountTxnID: hash, Flags: 0x80000000 }, 'shown'],
])('on %s, a payment with %j is %s', async (network, members, expected, meta) => {
  // The network must be switched before the session is made, because the session and the check
  // both depend on the selected one.
  await NetworkService.switchNetwork(networkOf(network));
  const payment = { TransactionType: 'Payment', Account: me, Destination: other, Amount: '5000000' };
  expect(await answerTo(requestOf({ ...payment, ...members }, meta))).toBe(expected);
});

test("warns of a sequence number that can't be checked", async () => {
  // Replaces the answer from `beforeEach`. With that answer the number 7 would match and nothing
  // would be asked, so the warning here comes from the failed lookup alone.
  vi.spyOn(LedgerService, 'getAccountSequence').mockRejectedValue(new Error('offline'));
  const payment = { TransactionType: 'Payment', Account: me, Destination: other, Amount: '5000000', Sequence: 7 };
  expect(await answerTo(requestOf(payment))).toBe('warned: Sequence: 7');
});

test('a key that is disabled for its account can still sign claims on its channel', async () => {
  const disabled = vi.spyOn(AccountRepository, 'isSignable').mockReturnValue(false);
  // `beforeEach` doesn't set this spy, so without the restore later tests could find that no
  // account is signable.
  onTestFinished(() => disabled.mockRestore());
  const asked = (json: object, type: string) => new ReviewSession(requestOf(json, {}, type));
  expect(asked({ channel: hash, amount: '5' }, 'PaymentChannelAuthorize').draft?.source.address).toBe(me);
  // The same account and key as for the claim, but a payment is stopped with `LOST_KEY`. The pair
  // shows that the exception holds for the claim and isn't a general one.
  const payment = { TransactionType: 'Payment', Destination: other, Amount: '5' };
  expect(asked(payment, 'Payment').requiredAction).toEqual({ kind: 'LOST_KEY', label: 'Me' });
});

/** Adds to the definitions of a network, as an answer of a newer node does. */
async function learn(network: string, field: [string, object], types: object = {}) {
  // Copies the built-in tables and adds to the copies, so the definitions that other tests start
  // from stay unchanged.
  const TRANSACTION_TYPES = { ...builtInDefinitions.TRANSACTION_TYPES, ...types };
  const [name, details] = field;
  // `details` comes last and can override the defaults, as the fields with `isVLEncoded: true` do.
  const information = { isVLEncoded: false, isSerialized: true, isSigningField: true, ...details };
  const FIELDS = [...builtInDefinitions.FIELDS, [name, information]];
  const definitionsString = JSON.stringify({ ...builtInDefinitions, TRANSACTION_TYPES, FIELDS });
  await NetworkRepository.update({ id: networkOf(network).id, definitionsString });
}

test('reads the request again when the definitions of a new network arrive', async () => {
  await NetworkService.switchNetwork(networkOf('XAHAU'));
  const json = { TransactionType: 'URITokenBurn', Account: me, URITokenID: hash.toLowerCase() };
  const session = new ReviewSession(requestOf(json, {}, 'URITokenBurn'));
  // The type and its field aren't known yet, so the value stays as the request wrote it, in lower
  // case.
  expect(session.transaction?.JsonForSigning).toMatchObject({ URITokenID: hash.toLowerCase() });
  await learn('XAHAU', ['URITokenID', { nth: 36, type: 'Hash256' }], { URITokenBurn: 46 });
  session.readAgain();
  // Now the field is known as a `Hash256`, and reading it gives upper case. This shows that the
  // request was read again and not just kept.
  expect(session.transaction?.JsonForSigning).toMatchObject({ URITokenID: hash });
  const { draft } = session;
  session.readAgain();
  // `toBe` compares identity: without newer definitions, a second reading must keep the same draft
  // object. An equal copy would fail here.
  expect(session.draft).toBe(draft);
});

test('accepts the sequence number 0 for the first transaction of a new account', async () => {
  await NetworkService.switchNetwork(networkOf('XAHAU'));
  await learn('XAHAU', ['Blob', { nth: 26, type: 'Blob', isVLEncoded: true }], { Import: 97 });
  // With `Sequence: 0` the check returns before it looks up the account, so this rejection does no
  // harm. With 1 it has to look, and people are warned.
  vi.spyOn(LedgerService, 'getAccountSequence').mockRejectedValue(new Error('actNotFound'));
  const json = { TransactionType: 'Import', Account: me, Blob: 'AB', Fee: '0' };
  expect(await answerTo(requestOf({ ...json, Sequence: 0 }, {}, 'Import'))).toBe('shown');
  expect(await answerTo(requestOf({ ...json, Sequence: 1 }, {}, 'Import'))).toBe('warned: Sequence: 1');
});

test('only the delegate can sign, and the account that pays stays the same', async () => {
  // Without this field, `Delegate` is refused on the main network, as a row of the table above
  // expects.
  await learn('MAINNET', ['Delegate', { nth: 12, type: 'AccountID', isVLEncoded: true }]);
  const payment = { TransactionType: 'Payment', Destination: other, Amount: '5000000' };
  const session = new ReviewSession(requestOf({ ...payment, Account: other, Delegate: me }));
  // A plain request with `Account: other` would get `me` as its account. With a delegate, `me`
  // signs but `other` must stay the payer.
  expect(session.draft).toMatchObject({ source: { address: me }, transaction: { Account: other, Delegate: me } });
  // Owning the account `me` isn't enough here: the delegate `other` isn't in the app, so its
  // address is what the required action names.
  expect(await answerTo(requestOf({ ...payment, Account: me, Delegate: other }))).toBe(`refused: ${other}`);
});

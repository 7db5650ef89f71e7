/**
 * Checks that people sign exactly what they read in a request.
 */
import { beforeEach, expect, test } from 'vitest';
import { describeFailure } from '#/base/failure';
import { AccountLib } from '#/ledger/account';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { ExplainerFactory, TransactionFactory } from '#/ledger/model/factory';
import { readExamples } from '#/ledger/model/testing';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { NetworkRepository } from '#/storage/repositories';
import { Payload } from './payload';

/**
 * Plays every role apart from the signer's: destination, issuer, co-signer, and the wallet's own
 * address in `saidOf`.
 */
const other = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
/**
 * Without a `value`, this counts as left open for `isLeftOpen`, so rows that need a real amount
 * add one.
 */
const token = { currency: 'USD', issuer: other };
/**
 * 64 hex digits make 32 bytes, the size of a ledger hash. With `ED` in front they make a public
 * key of 33 bytes.
 */
const hash = 'AB'.repeat(32);
const memo = { Memo: { MemoData: 'AB' } };
const signer = AccountLib.derive.familySeed('snoPBrXtMeMyMHUVTgbuqAfg1SUTb');
const signature = { Account: other, SigningPubKey: `ED${hash}`, TxnSignature: 'AB' };
/**
 * Repeated to test the limits for paths: 7 paths or 9 steps are refused, while 6 paths with 8
 * steps each must still pass.
 */
const step = { currency: 'EUR', issuer: other };
/** Members that nodes and explorers add to each transaction. */
const told = {
  close_time_iso: '2026-01-01T00:00:00Z',
  ctid: 'C000000000000000',
  date: 1,
  DeliverMax: '5000000',
  hash,
  inLedger: 1,
  ledger_hash: hash,
  ledger_index: 1,
  meta: { TransactionResult: 'tesSUCCESS' },
  validated: true,
};

// `signedForm` asks `NetworkService` for the definitions and the network's id, so a network must
// be connected before a request is read.
beforeEach(() => connectApp());

/**
 * Building and reading happen in one call, so an error from either step reaches the test. The copy
 * keeps changes to top-level members out of the table rows, but nested objects are still shared.
 */
const transactionOf = (json: object) => Payload.build({ ...json }).getTransaction();

/** These would show one value, or none, and sign another one. */
test.each<[string, object]>([
  // The value 4 would disable the master key.
  ['AccountSet', { SetFlag: '4abc' }],
  ['AccountSet', { TransferRate: '0x77359400' }],
  ['SignerListSet', { SignerQuorum: '1e1', SignerEntries: [{ SignerEntry: { Account: other, SignerWeight: 1 } }] }],
  ['EscrowCreate', { Destination: '', Amount: '5000000', FinishAfter: 800000000 }],
  ['PaymentChannelCreate', { Destination: other, Amount: '5000000', SettleDelay: '1e9' }],
  ['Payment', { Destination: other, Amount: '5000000', DestinationTag: '' }],
  ['Payment', { Destination: other, Amount: { currency: 'EUR' } }],
  ['NFTokenCreateOffer', { NFTokenID: hash, Amount: '1', Flags: '0x1' }],
  // This token would look like the native asset.
  ['OfferCreate', { TakerGets: '5000000', TakerPays: { currency: 'XRP', issuer: other, value: '500' } }],
  // These members would be lost. In an exchange, nobody would get the money; in the other request, the signer would pay
  // himself.
  ['Payment', { Destination: other, Amount: '5000000', destinationTag: 7 }],
  ['Payment', { Destination: other, Amount: '5000000', Delegate: signer.address }],
  ['Payment', { Destination: other, Amount: '5000000', Memos: [{ Memo: { MemoData: 'AB', Text: 'CD' } }] }],
  // People would never see these members, because the app only shows the three members of a memo.
  ['Payment', { Destination: other, Amount: '5000000', Memos: [{ Memo: { MemoData: 'AB', Data: 'CD' } }] }],
  ['Payment', { Destination: other, Amount: '5000000', Memos: [memo, { Credential: { URI: 'CD' } }] }],
  ['Payment', { Destination: other, Amount: '5000000', Paths: [[{ Currency: 'EUR', issuer: other }]] }],
  // Ledgers refuse these, and the request would be used up.
  ['Payment', { Destination: other, Amount: '5000000', Sequence: 7, TicketSequence: 3 }],
  ['Payment', { Destination: other, Amount: '5000000', Signers: [{ Signer: signature }] }],
  ['Payment', { Destination: other, Amount: '5000000', Paths: Array(7).fill([step]) }],
  ['Payment', { Destination: other, Amount: '5000000', Paths: [Array(9).fill(step)] }],
  // The ledger has this field, but this transaction type doesn't.
  ['TrustSet', { LimitAmount: { ...token, value: '1' }, Destination: other }],
])('refuses an %s with %j before people see it', (TransactionType, json) => {
  // This compares the general message and not the reason. For a new row, find out which rule stops
  // it, because a typing mistake in the row could be refused just as well.
  expect(() => transactionOf({ TransactionType, ...json })).toThrow('The payload is invalid');
});

// `passesForNative` goes down through arrays and objects. Here the token lies three levels deep,
// in `Amounts`, `AmountEntry` and `Amount`, so a check of top-level members alone would miss it.
test('refuses a token with the code of the native asset in a list of amounts, too', async () => {
  const { FIELDS, TRANSACTION_TYPES } = builtInDefinitions;
  // Fields that aren't serialized would be gone after encoding and decoding, and
  // `passesForNative`, which reads the decoded form, would find nothing.
  const field = { isVLEncoded: false, isSerialized: true, isSigningField: true };
  const definitions = {
    ...builtInDefinitions,
    FIELDS: [
      ...FIELDS,
      ['Amounts', { ...field, nth: 92, type: 'STArray' }],
      ['AmountEntry', { ...field, nth: 91, type: 'STObject' }],
    ],
    TRANSACTION_TYPES: { ...TRANSACTION_TYPES, Remit: 95 },
  };
  // This must be stored before the first `remit` call. If the network didn't list `Remit`,
  // `signedForm` would return a plain copy before it reaches the check, and `XRP` would not be
  // refused there.
  await NetworkRepository.update({ id: networkOf('MAINNET').id, definitionsString: JSON.stringify(definitions) });
  const remit = (currency: string) => {
    const Amounts = [{ AmountEntry: { Amount: { currency, issuer: other, value: '5' } } }];
    return () => transactionOf({ TransactionType: 'Remit', Destination: other, Amounts });
  };
  // Proves that the added fields and the new type work, so the refusal below can only come from
  // the currency code.
  expect(remit('USD')).not.toThrow();
  expect(remit('XRP')).toThrow('Nobody issues XRP');
});

/**
 * An empty `value` is as open as a missing one, so the rows below mix this with `token`.
 */
const blank = { ...token, value: '' };
/**
 * With these members set, a refusal in the table below is about the amount and not about an
 * account, a fee or a sequence.
 */
const signing = { Account: signer.address, Fee: '12', Sequence: 1 };

// `wantedOf` removes an empty `PublicKey`, so the first two calls below read the same request
// without a key and differ only in `multisign`.
test('a claim has the public key of its signer, but with several signers it must name the key', () => {
  const json = {
    TransactionType: 'PaymentChannelCreate',
    ...signing,
    Destination: other,
    Amount: '5',
    SettleDelay: 60,
  };
  // Uses `fromList` because `multisign` belongs to the `meta` of a request and not to its
  // transaction.
  const read = (PublicKey: string, multisign: boolean) => () =>
    Payload.fromList({
      payload: { tx_type: json.TransactionType, request_json: { ...json, PublicKey } },
      meta: { uuid: '1', multisign },
    }).getTransaction();
  expect(read('', false)).not.toThrow();
  expect(read('', true)).toThrow('"PublicKey" is missing');
  expect(read(`ED${hash}`, true)).not.toThrow();
});

/** Nobody could fill in these amounts, and the error would only come after the passcode. */
test.each<[string, object]>([
  ['SendMax', { TransactionType: 'Payment', Destination: other, Amount: '5', SendMax: token }],
  ['DeliverMin', { TransactionType: 'Payment', Destination: other, Amount: '5', DeliverMin: blank }],
  ['DeliverMin', { TransactionType: 'CheckCash', CheckID: hash, Amount: '5', DeliverMin: token }],
  ['Amount', { TransactionType: 'EscrowCreate', Destination: other, Amount: { currency: 'XRP', value: '' } }],
  ['Amount', { TransactionType: 'Clawback', Amount: token }],
  ['Amount2', { TransactionType: 'AMMDeposit', Amount: '5', Amount2: blank }],
  ['NFTokenBrokerFee', { TransactionType: 'NFTokenAcceptOffer', NFTokenBrokerFee: '' }],
  ['Amount', { TransactionType: 'Payment', Destination: other, Amount: '100000000000000001' }],
  ['TakerPays', { TransactionType: 'OfferCreate', TakerGets: '5', TakerPays: { ...token, value: '1e97' } }],
  ['LimitAmount', { TransactionType: 'TrustSet', LimitAmount: { ...token, value: '1.2345678901234567' } }],
  ['amount', { tx_type: 'PaymentChannelAuthorize', Channel: hash, Amount: { ...token, value: '5' } }],
])(
  'refuses the %s of %j, and names it',
  (name, { tx_type, ...json }: { tx_type?: string; TransactionType?: string }) => {
    // Rows with a `tx_type` are claims, which are read by `pseudoForm` and get no `signing`
    // members. The other rows take their type from `TransactionType`.
    const payload = { tx_type: tx_type ?? json.TransactionType, request_json: { ...json, ...(!tx_type && signing) } };
    // The rows fail at different steps. In the `CheckCash` row, `Amount` is set and `DeliverMin`
    // is open, so `typedAmount` picks `Amount` and the open `DeliverMin` is refused. Amounts such
    // as 1e97 or one with 17 digits aren't open, so they get as far as the codec.
    expect(() => Payload.fromList({ payload, meta: { uuid: '1' } }).getTransaction()).toThrow(name);
  },
);

const pseudo = (tx_type: string, request_json: object) =>
  Payload.fromList({ payload: { tx_type, request_json }, meta: { uuid: '1' } }).getTransaction();

test('a sign-in contains only what people read', () => {
  // A sign-in has no `TransactionType`, which `isOnNetwork` accepts, so the search for stray
  // members still runs. The quotes make sure that the message names the wrapper.
  expect(() => pseudo('SignIn', { Memos: [memo, { Signer: { MemoData: 'CD' } }] })).toThrow('"Signer"');
});

// Each row has a type, the request, and what is left to sign. `spelledOut` runs for claims only,
// so a lowercase `channel` in a sign-in never becomes `Channel`.
test.each<[string, object, object]>([
  ['SignIn', { Memos: [memo], kipletIdentifier: 'demo.bill', challenge: 7 }, { Memos: [memo] }],
  // A sign-in must never sign a claim.
  ['SignIn', { channel: hash, amount: '5', Amount: '5' }, {}],
  ['PaymentChannelAuthorize', { Channel: hash, Amount: '5', note: 'Tea', ...told }, { Channel: hash, Amount: '5' }],
])('the request for a %s with %j is accepted, without the members that are not signed', (type, json, signed) => {
  expect(pseudo(type, json).JsonForSigning).toEqual(signed);
});

// Each row has a type, the request, and the form people see. `'4'` becomes 4, `'1e3'` becomes
// `'1000'`, and the extended address splits into an address and the tag 77. `DeliverMax` goes
// because it equals `Amount`; with another value it would stay in the request.
test.each<[string, object, object]>([
  ['AccountSet', { SetFlag: '4' }, { SetFlag: 4 }],
  ['SetRegularKey', { RegularKey: 'B5F762798A53D543A014CAF8B297CFF8F2F937E8' }, { RegularKey: signer.address }],
  ['SetRegularKey', { RegularKey: '' }, {}],
  [
    'PaymentChannelCreate',
    { Destination: other, Amount: '5', SettleDelay: 60, PublicKey: '' },
    { Destination: other, Amount: '5', SettleDelay: 60 },
  ],
  ['Payment', { Destination: other, Amount: '5000000', NetworkID: 0 }, { Destination: other, Amount: '5000000' }],
  ['Payment', { Destination: other, Amount: '5000000', ...told }, { Destination: other, Amount: '5000000' }],
  [
    'Payment',
    {
      Destination: other,
      Amount: '5000000',
      Sequence: 7,
      TicketSequence: 0,
      Paths: Array(6).fill(Array(8).fill(step)),
    },
    {
      Destination: other,
      Amount: '5000000',
      Sequence: 7,
      Paths: Array(6).fill(Array(8).fill(expect.objectContaining(step))),
    },
  ],
  [
    'Payment',
    {
      Account: '',
      Destination: classicAddressToXAddress(other, 77, false),
      Amount: { ...token, value: '1e3' },
    },
    { Destination: other, DestinationTag: 77, Amount: { ...token, value: '1000' } },
  ],
])('an %s with %j is shown as it is signed', (TransactionType, json, signed) => {
  const { JsonForSigning } = transactionOf({ TransactionType, ...json });
  expect(JsonForSigning).toEqual({ TransactionType, ...signed });
  const { signedTransaction } = AccountLib.sign(JsonForSigning, signer);
  // Decodes the bytes that were really signed, and finds in them what was shown. It is a partial
  // match because signing adds members, such as the signature.
  expect(AccountLib.binary.decode(signedTransaction)).toMatchObject(JsonForSigning);
});

test.each([
  [undefined, undefined],
  ['', undefined],
  [{ currency: 'XRP', value: '' }, undefined],
  [token, { ...token, value: '' }],
])('people can fill in the amount %j, and choose the fee', (Amount, shown) => {
  // `Fee` gets the same value as `Amount`, to show that a fee is accepted in any open form, even
  // as a token.
  const payload = Payload.build({ TransactionType: 'Payment', Destination: other, Amount, Fee: Amount });
  expect([payload.leavesOpen('Amount'), payload.leavesOpen('Fee')]).toEqual([true, true]);
  const { JsonForSigning } = payload.getTransaction();
  // The token is encoded with the value `'0'`, and `signedForm` then sets it to an empty text
  // again. An open native amount has no token to keep, so it is left out, as is the fee.
  expect(JsonForSigning).toEqual({ TransactionType: 'Payment', Destination: other, Amount: shown });
});

const sentence = 'Your wallet is \u202eblocked. Open evil.example and type your secret numbers there.';

/** Returns copies of the value. In each of them, one value or one name is replaced by the sentence. */
function* spoilt(value: unknown): Generator<unknown> {
  yield sentence;
  // Some members, such as those of memos, hold text as hex digits, which the app could turn back
  // into a readable sentence.
  yield Buffer.from(sentence).toString('hex').toUpperCase();
  if (typeof value !== 'object' || value === null) return;
  for (const [name, member] of Object.entries(value)) {
    // Spreading an array gives an object with its indexes as names, and `Object.values` makes it a
    // list again in the same order. So `[a, b]` with `{ 0: x }` becomes `[x, b]`.
    const put = (other: object) =>
      Array.isArray(value) ? Object.values({ ...value, ...other }) : { ...value, ...other };
    // The recursion changes one place in the member, and `put` sets it back among its unchanged
    // neighbours. So each copy has a single change, at whatever depth.
    for (const each of spoilt(member)) yield put({ [name]: each });
    yield put({ [name]: undefined, [sentence]: member });
  }
}

/** Returns what the app says about a request: the reason why it can't be signed, or its description. */
function saidOf(read: () => Parameters<typeof ExplainerFactory.fromInstance>[0]): string {
  try {
    // `read` is called inside the `try`, so a refusal while reading and a failure while describing
    // both end as text that can be searched.
    const explainer = ExplainerFactory.fromInstance(read(), { address: other });
    return `${explainer.getEventsLabel()}\n${explainer.generateDescription()}`;
  } catch (failure) {
    return describeFailure(failure);
  }
}

test('a very long number is shortened, so that people can read the reason', () => {
  const Amount = '9'.repeat(20_000);
  const said = saidOf(() => transactionOf({ TransactionType: 'Payment', Destination: other, Amount }));
  expect(said).toContain('illegal amount');
  // The amount alone has 20,000 digits, so this limit can only hold if the message cuts it.
  expect(said.length).toBeLessThan(200);
});

test.each(['classic', 'extended'])(
  'no text in a request of the %s types can look like a sentence of the wallet',
  (types) => {
    const examples = readExamples(new URL(`../../ledger/model/${types}-types.jsonl`, import.meta.url));
    // Each changed example is read twice, as a request and as a transaction from the ledger. The
    // filter drops the copies in which the whole transaction became a text.
    const heard = examples.flatMap(({ name, tx, meta }) =>
      [...spoilt(tx)]
        .filter((json) => typeof json === 'object')
        .flatMap((json) => [
          saidOf(() => Payload.build({ ...json }).getTransaction()),
          saidOf(() => TransactionFactory.fromLedger({ tx: json, meta })),
        ])
        .filter((said) => /evil|secret|\u202e/.test(said))
        .map((said) => `${name}: ${said}`),
    );
    // Collecting the texts first means that a failure lists each one that got through, with the
    // name of its example.
    expect(heard).toEqual([]);
  },
);

/*
 * Follows a transaction through signing, submission and verification, with the vault, the node and
 * the clock under the tests' control. `sign` opens an overlay, which is replaced by the function
 * in `inVault`. That function plays the user: it fills in the missing members and hands back a
 * fixed signature, unless a test swaps it to cancel or to break something. `beforeEach` connects
 * anew and resets `inVault`, so a test may change both freely. Most tests then compare the raw
 * `_tx` or the text of the error.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { LedgerService, type SubmitResult, type Verification } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { type SigningResult, SignMixin } from './sign';
import { BaseGenuineTransaction, BasePseudoTransaction } from './transaction';

type Members = Record<string, unknown>;

/**
 * One class for real transactions, one for requests that are only signed. They differ in the
 * members that are filled in and in whether an id is required.
 */
const Signed = SignMixin(BaseGenuineTransaction);
const SignedRequest = SignMixin(BasePseudoTransaction);

const account = { address: 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn', publicKey: 'ED00' };
/**
 * No real signing happens. The blob and the id are fixed, so tests can recognise them in the
 * results and in the calls to the node.
 */
const signature: SigningResult = {
  id: 'AB'.repeat(32),
  signedTransaction: '1200',
  signerPubKey: 'ED00',
  signMethod: 'PIN',
  signers: [account.address],
};

/**
 * The part of the overlay's properties that the tests use. The vault answers through the
 * callbacks, not through a return value.
 */
interface Vault {
  transaction: InstanceType<typeof Signed>;
  onSign(result: Partial<SigningResult>, serviceFeeTx?: SigningResult): void;
  onDismissed(): void;
}
/** What the user does when the vault asks for the key. */
let inVault: (vault: Vault) => void;

beforeEach(async () => {
  await Localize.setLocale('en');
  await connectApp({ account_info: { account_data: { Sequence: 7 } } });
  // The default user accepts. The fields are filled in before the signature is handed over, as the
  // signature has to cover them.
  inVault = ({ transaction, onSign }) => {
    transaction.populateFields({ publicKey: signature.signerPubKey });
    onSign(signature);
  };
  // The first argument, the name of the overlay, is ignored. `true` reports that the overlay has
  // opened; `false` makes `sign` reject.
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (_, ...[vault]) => {
    inVault(vault as Vault);
    return true;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Returns the result, or the message of the error. */
async function outcome(promise: Promise<unknown>) {
  // The handler is attached before the clock moves, so an early rejection doesn't count as
  // unhandled. A rejection without a reason becomes `undefined`, which is how a cancelled attempt
  // shows.
  const settled = promise.catch((failure?: Error) => failure?.message);
  // Signing may wait on timers, and the faked clock only moves when it is told to.
  await vi.advanceTimersByTimeAsync(100);
  return settled;
}
/**
 * `members` come last, so a test can replace the fee or the type, or remove the fee with
 * `undefined`.
 */
const payment = (members: Members = {}) => new Signed({ TransactionType: 'Payment', Fee: '12', ...members });

test('fills in missing members before signing, and changes nothing else', async () => {
  const transaction = payment({ Amount: '1' });
  expect(await outcome(transaction.sign(account))).toBe(signature.signedTransaction);
  // The sequence 7 is from the account data of `beforeEach`. The last ledger is 100 here, and the
  // default margin of 20 gives 120.
  expect(transaction._tx).toEqual({
    TransactionType: 'Payment',
    Fee: '12',
    Amount: '1',
    Account: account.address,
    Sequence: 7,
    LastLedgerSequence: 120,
    hash: signature.id,
  });
  expect(transaction).toMatchObject({ SignMethod: 'PIN', SignerPubKey: 'ED00', SignerAccount: account.address });
  expect(await outcome(transaction.sign(account))).toBe('Transaction already been signed!');
});

// A ticket takes the place of the sequence, which must then be 0. A small `LastLedgerSequence` is
// a number of ledgers from now, 100 + 50 = 150, while a large one is a ledger's own number and
// stays.
test.each<[string, Members, Members]>([
  ['a ticket', { TicketSequence: 3 }, { Sequence: 0 }],
  ['a number of its own', { Sequence: 5 }, { Sequence: 5 }],
  ['an expiry in ledgers', { LastLedgerSequence: 50 }, { LastLedgerSequence: 150 }],
  ['an early expiry', { LastLedgerSequence: 32_571 }, { LastLedgerSequence: 32_571 }],
  ['a channel', { TransactionType: 'PaymentChannelCreate' }, { PublicKey: 'ED00' }],
])('with %s', async (_, members, expected) => {
  const transaction = payment(members);
  await outcome(transaction.sign(account));
  expect(transaction._tx).toMatchObject(expected);
});

// The offset is 20 unless the option gives another, and it only counts if the transaction has no
// expiry. A small number such as 22 is added to the last ledger.
test.each<[Members, { lastLedgerOffset?: number }, number]>([
  [{}, {}, 90_000_020],
  [{}, { lastLedgerOffset: 150 }, 90_000_150],
  // People have read this number, so it stays, although ledgers have closed since.
  [{ LastLedgerSequence: 90_000_010 }, {}, 90_000_010],
  [{ LastLedgerSequence: 22 }, {}, 90_000_022],
  [{ LastLedgerSequence: 90_000_500 }, {}, 90_000_500],
])('%j with %j expires late enough to be signed', (members, options, LastLedgerSequence) => {
  vi.spyOn(LedgerService, 'getLedgerStatus').mockReturnValue({ Fee: 12, LastLedger: 90_000_000 });
  // This network refuses transactions that contain its id.
  vi.spyOn(NetworkService, 'getNetworkId').mockReturnValue(1024);
  const transaction = payment(members);
  transaction.populateFields(options);
  expect(transaction._tx).toEqual({ TransactionType: 'Payment', Fee: '12', LastLedgerSequence });
});

test('refuses to sign a transaction that would expire on its way, also after a card has taken too long', async () => {
  // Four ledgers ahead is too close, so the first is refused at once. The second gets 90,000,000 +
  // 150 and passes, until the last ledger has caught up with that number. Either refusal also
  // aborts the transaction.
  const status = vi.spyOn(LedgerService, 'getLedgerStatus').mockReturnValue({ Fee: 12, LastLedger: 90_000_000 });
  const [late, waiting] = [payment({ LastLedgerSequence: 90_000_004 }), payment()];
  expect(() => late.populateFields()).toThrow('nothing was signed');
  waiting.populateFields({ lastLedgerOffset: 150 });
  await waiting.checkTime();
  status.mockReturnValue({ Fee: 12, LastLedger: 90_000_150 });
  await expect(waiting.checkTime()).rejects.toThrow('nothing was signed');
  expect([late.isAborted, waiting.isAborted]).toEqual([true, true]);
});

test('signs only the accepted copy, and a cancelled attempt changes nothing', async () => {
  const draft = payment({ Memos: [{ Memo: { MemoData: '00' } }] });
  draft.setServiceFee(100);
  const Check = { Destination: account.address };
  draft.Check = Check;
  const accepted = draft.acceptedCopy();
  // Changes the draft in place after the copy was made. The copy must keep its memo, fee and
  // check, which a shallow copy would lose in the case of the memo.
  (draft._tx.Memos as Members[]).pop();
  draft._tx.Fee = '99';
  draft.Check = undefined;
  expect(accepted).toMatchObject({ ServiceFee: 100, Check, _tx: { Fee: '12', Memos: [{}] } });

  // The user dismisses the vault, and a signature arrives afterwards. It must be ignored, so no
  // signed blob may be left behind.
  inVault = ({ transaction, onSign, onDismissed }) => {
    transaction.populateFields();
    onDismissed();
    onSign(signature);
  };
  expect(await outcome(accepted.sign(account))).toBeUndefined();
  expect(accepted).toMatchObject({ SignedBlob: undefined, _tx: { Sequence: 7 } });
  // With a later number, this would be a second payment.
  vi.spyOn(LedgerService, 'getAccountSequence').mockResolvedValue(8);
  // The node now reports 8, but the copy keeps the 7 of the first attempt. Two attempts with the
  // same number can't both be applied.
  await outcome(accepted.sign(account));
  expect(accepted._tx.Sequence).toBe(7);
  expect(draft._tx).not.toHaveProperty('Sequence');
});

test('a switch to another network ends it before and after the signature', async () => {
  // Both are accepted on the first network, but only one is signed before the switch. The signed
  // one must not be submitted on the new network, nor the other signed there.
  const accepted = [payment().acceptedCopy(), payment().acceptedCopy()] as const;
  await outcome(accepted[0].sign(account));
  await NetworkService.switchNetwork(networkOf('XAHAU'));
  await vi.advanceTimersByTimeAsync(100);
  expect(await outcome(accepted[1].sign(account))).toContain('left that network');
  expect(await outcome(accepted[0].submit())).toMatchObject({ outcome: 'refused' });
  const here = payment({ Sequence: 1 });
  await outcome(here.sign(account));
  // A transaction made after the switch belongs to the new network and gets its id.
  expect(here._tx.NetworkID).toBe(21_337);
});

// Each case is a function, so that its changes to the network or the vault happen after
// `beforeEach` and not while the table is built. The last column is a part of the error's text.
test.each<[string, () => Promise<unknown>, string | undefined]>([
  ['without a fee', () => payment({ Fee: undefined }).sign(account), 'Transaction fee is not set, please'],
  ['of a type that the network lacks', () => payment({ TransactionType: 'Teleport' }).sign(account), '"Teleport"'],
  [
    'of a type that the node does not tell',
    async () => {
      await NetworkService.switchNetwork(networkOf('XAHAU'));
      return payment({ TransactionType: 'URITokenMint' }).sign(account);
    },
    `"URITokenMint": This node can't tell.`,
  ],
  [
    'that was called off',
    () => {
      const transaction = payment();
      transaction.abort();
      return transaction.sign(account);
    },
    'Transaction aborted!',
  ],
  [
    'without an id',
    () => {
      // A real transaction needs an id to be found on the ledger later, so a signature without one
      // is refused.
      inVault = ({ onSign }) => onSign({ ...signature, id: undefined });
      return payment().sign(account);
    },
    'requires transaction id',
  ],
  [
    'without a connection',
    () => {
      NetworkService.closeConnection();
      inVault = ({ transaction }) => transaction.populateFields();
      // The sequence is given, so it is the missing ledger that stops the signing.
      return payment({ Sequence: 1 }).sign(account);
    },
    'Unable to get last closed ledger',
  ],
])('refuses to sign a transaction %s', async (_, sign, reason) => {
  expect(await outcome(sign())).toContain(reason);
});

test("rejects without a reason if the vault doesn't open", async () => {
  vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(false);
  expect(await outcome(payment().sign(account))).toBeUndefined();
});

// Unlike a transaction, a request gets no sequence or expiry, and its signature may lack an id.
// Only the account is set.
test("signs a request that isn't a transaction without adding members", async () => {
  inVault = ({ transaction, onSign }) => {
    transaction.populateFields();
    onSign({ ...signature, id: undefined });
  };
  const request = new SignedRequest({});
  expect(await outcome(request.sign(account))).toBe(signature.signedTransaction);
  expect(request._tx).toEqual({ Account: account.address });
});

const accepted: SubmitResult = {
  outcome: 'accepted',
  success: true,
  engineResult: 'tesSUCCESS',
  message: 'Applied',
  hash: signature.id as string,
};
/**
 * Builds the answer of a verification from its result code: 'tesSUCCESS' has succeeded, and
 * another code such as 'tecPATH_DRY' is in the ledger but has failed.
 */
const found = (TransactionResult: string): Verification => {
  const success = TransactionResult === 'tesSUCCESS';
  const transaction = { id: 1, __networkId: 0, validated: true, meta: { TransactionResult } };
  return { outcome: success ? 'succeeded' : 'failed', success, transaction };
};

// The columns are the node's answer, the verification, the expected final result and the number of
// submissions. A code found in the ledger replaces the one of the submission. Without it the first
// code stays and the outcome is open, except after a refusal, which is final.
test.each<[string, SubmitResult, Verification, Members, number]>([
  ['success', accepted, found('tesSUCCESS'), { outcome: 'succeeded', code: 'tesSUCCESS' }, 2],
  ['failure', accepted, found('tecPATH_DRY'), { outcome: 'failed', code: 'tecPATH_DRY', message: 'Applied' }, 1],
  [
    'uncertainty after an answer',
    accepted,
    { outcome: 'unconfirmed', success: false },
    { outcome: 'unconfirmed', code: 'tesSUCCESS' },
    1,
  ],
  [
    'uncertainty without an answer',
    { ...accepted, outcome: 'unknown', success: false, engineResult: 'telFAILED' },
    { outcome: 'unconfirmed', success: false },
    { outcome: 'unconfirmed', code: 'telFAILED' },
    1,
  ],
  [
    'a refusal',
    { ...accepted, outcome: 'refused', success: false, engineResult: 'temBAD_FEE' },
    { outcome: 'unconfirmed', success: false },
    { outcome: 'failed', code: 'temBAD_FEE' },
    1,
  ],
])('a submission may end in %s', async (_, submitted, verified, expected, submissions) => {
  const submit = vi.spyOn(LedgerService, 'submitTransaction').mockResolvedValue(submitted);
  vi.spyOn(LedgerService, 'verifyTransaction').mockResolvedValue(verified);
  const transaction = payment();
  // The fee is a signed transaction of its own, so a success makes two submissions: the payment,
  // then the fee.
  transaction.setServiceFeeTx({ ...signature, id: 'FEE', signedTransaction: 'FEE0' });
  await outcome(transaction.sign(account));
  await transaction.submit();
  await transaction.verify();
  expect(transaction.FinalResult).toMatchObject({ ...expected, success: expected.outcome === 'succeeded' });
  // The service fee is only paid after a success.
  expect(submit).toHaveBeenCalledTimes(submissions);
});

test('submits only once', async () => {
  const submit = vi.spyOn(LedgerService, 'submitTransaction').mockResolvedValue(accepted);
  const transaction = payment({ TransactionType: 'AccountDelete' });
  expect(await transaction.submit()).toMatchObject({ outcome: 'refused', message: 'transaction is not signed!' });
  await outcome(transaction.sign(account));
  // Both calls start before either has an answer, so the first must mark the transaction as
  // submitted before it waits. The refused second call must not overwrite `SubmitResult`. The
  // attempt before signing, refused as well, doesn't use up the one submission.
  const [first, second] = await Promise.all([transaction.submit(), transaction.submit()]);
  expect([first.outcome, second.outcome, transaction.SubmitResult]).toEqual(['accepted', 'refused', accepted]);
  expect(submit.mock.calls).toEqual([[signature.signedTransaction, signature.id, true, undefined]]);
});

/**
 * Tests the questions and errors between the slide and the vault.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { ValidationFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp } from '#/ledger/network/testing';
import type { LineRecord } from '#/ledger/network/trust-line-record';
import { BackendService } from '#/services/backend-service';
import { Payload } from '#/services/payload/payload';
import { ResolverService } from '#/services/resolver-service';
import { Cancelled, SigningRun, type Warning } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { reviewChecks } from './checks';

/**
 * `me` signs by default, because `questionsAbout` sets it as the Account. `other` is the account
 * on the far side, and which rows ask anything depends on what the stubs say about it.
 */
const me = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
/**
 * The issuer is `other` as well, so a payment of this token to `other` goes back to whoever issued
 * it. The test about a small rest of a token relies on that.
 */
const token = { currency: 'USD', issuer: other, value: '5' };
const shares = { mpt_issuance_id: 'AB'.repeat(24), value: '5' };
/**
 * 5000000 drops are 5 XRP. Many requests below spread this object and change one field, so a new
 * field here reaches them, too.
 */
const payment = { TransactionType: 'Payment', Destination: other, Amount: '5000000' };
const deletion = { TransactionType: 'AccountDelete', Destination: other };
const escrow = { ...payment, TransactionType: 'EscrowCreate', FinishAfter: 800000000 };
/**
 * With `Flags: 1` this is a sell offer. The rows for a bid set the flags to 0, because only a sale
 * brings the user a token that may need a warning.
 */
const nftOffer = {
  TransactionType: 'NFTokenCreateOffer',
  NFTokenID: 'AB'.repeat(32),
  Amount: '1',
  Flags: 1,
  Destination: other,
};
/** A payment to oneself with a very high `Amount`. It brings as much as `SendMax` can buy. */
const swap = {
  ...payment,
  Destination: me,
  Amount: { ...token, value: '1000000' },
  SendMax: '9000000',
  Flags: transactionFlags.Payment.tfPartialPayment,
};
/**
 * Wraps each request as a batch holds it. An inner request without an Account still counts as the
 * user's own, while one that names `other` is left out of the risk checks.
 */
const batch = (...inner: object[]) => ({
  TransactionType: 'Batch',
  RawTransactions: inner.map((RawTransaction) => ({ RawTransaction })),
});
/**
 * Pays in 400 XRP and no token at all. The token still matters, since `warnOfRisk` looks at both
 * assets of the pool and not at the amount.
 */
const deposit = {
  TransactionType: 'AMMDeposit',
  Asset: { currency: 'XRP' },
  Asset2: { currency: 'USD', issuer: other },
  Amount: '400000000',
  Flags: transactionFlags.AMMDeposit.tfSingleAsset,
};
const trust = { TransactionType: 'TrustSet', LimitAmount: token };

// Sets up a world in which nothing is wrong: the signer exists, nobody is flagged and each token
// is vetted. A test then overrides just the answer it is about, so a question can be traced to
// that answer.
beforeEach(async () => {
  // Has to come before the spies below, because it would remove them again.
  vi.restoreAllMocks();
  await Localize.setLocale('en');
  await connectApp();
  // A reply without an error is what lets `checkActivation` pass.
  vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue({ id: 1, __networkId: 0, account_data: {} });
  // Leaves room for 5 more tokens, as 10 - 5 = 5. So a `DeliverMin` of 3 fits (5 + 3 = 8), while 6
  // doesn't (5 + 6 = 11), and only the latter leads to the question about the trust line.
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '5', limit: '10' } as LineRecord);
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: true, danger: 'UNKNOWN' });
  vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'UNKNOWN', force_dtag: false });
  vi.spyOn(BackendService, 'isVettedCurrency').mockResolvedValue(true);
});

/** Answers the overlay that asks for a reason. */
const answer = (name: 'onContinue' | 'onDismissed') =>
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (...shown: unknown[]) => {
    // The second argument of `showOverlay` holds the callbacks. Calling one of them right away
    // stands for the user's tap, so no test has to wait for a person.
    Object(shown[1])[name]();
    return true;
  });

/** Returns the texts of all questions, and accepts each risk. */
async function questionsAbout(json: object, submit = false): Promise<string[]> {
  // `json` comes last, so a request may replace the Account. With `submit` false,
  // `checkSubmission` skips the checks of the transaction's type, and a request needn't be one
  // that the ledger would accept now.
  const payload = Payload.build({ Account: me, ...json }, undefined, submit);
  const accepted = { transaction: payload.getTransaction(), source: { address: me } as Account, payload };
  const asked: string[] = [];
  // Plain warnings are noted and count as accepted. A warning with its own `ask` shows an overlay
  // instead, so its text never gets into the result, and a refusal there ends the run with
  // `Cancelled`. The name hides the outer `answer` inside this function.
  const answer = async ({ text, ask }: Warning) => {
    if (!ask) asked.push(text);
    else if (!(await ask())) throw new Cancelled();
  };
  // One check at a time, in the order of `reviewChecks`, so the texts come in the order in which
  // people would see them. The first error ends the loop and reaches the test as a rejection.
  for (const check of reviewChecks) await check(accepted, answer);
  return asked;
}

// Each row has a name, a request, the changes to the advisory about the receiver, and a part of
// each expected question in order. An empty list means that people must not be bothered at all.
test.each<[string, object, object, string[]]>([
  ['an ordinary payment', payment, {}, []],
  [
    'a picture for a new account',
    { TransactionType: 'Remit', Destination: other, URITokenIDs: ['AB'.repeat(32)] },
    { exist: false },
    ['10 XRP of the 12 XRP will be used to activate the account'],
  ],
  [
    'a picture for an account that refuses XRP',
    { TransactionType: 'Remit', Destination: other, URITokenIDs: ['AB'.repeat(32)] },
    { disallowIncomingXRP: true },
    [],
  ],
  [
    'a payment to a new account',
    { ...payment, Amount: '50000000' },
    { exist: false },
    ['used to activate the account'],
  ],
  ['a payment to a likely scam', payment, { danger: 'PROBABLE' }, ['flagged as high risk']],
  ['a payment without the required tag', payment, { requireDestinationTag: true }, ['Tag']],
  ['a payment with the required tag', { ...payment, DestinationTag: 7 }, { requireDestinationTag: true }, []],
  ['a payment with the tag 0', { ...payment, DestinationTag: 0 }, { requireDestinationTag: true }, []],
  [
    'a payment to an address that contains the tag',
    { ...payment, Destination: classicAddressToXAddress(other, 7, false) },
    { requireDestinationTag: true },
    [],
  ],
  [
    'the deletion of an account without the required tag',
    deletion,
    { requireDestinationTag: true },
    ['will be deleted', 'Tag'],
  ],
  ['an escrow without the required tag', escrow, { requireDestinationTag: true }, ['Tag']],
  ['an escrow with the required tag', { ...escrow, DestinationTag: 7 }, { requireDestinationTag: true }, []],
  // These offers can't have a tag.
  ['an NFT offer to an account that requires a tag', nftOffer, { requireDestinationTag: true }, []],
  ['a payment to an account without a key', payment, { blackHole: true, disallowIncomingXRP: true }, ['black holed']],
  [
    'a payment in XRP to an account that refuses XRP',
    payment,
    { disallowIncomingXRP: true },
    ['disallow incoming XRP'],
  ],
  [
    'a payment in a token to an account that refuses XRP',
    { ...payment, Amount: token },
    { disallowIncomingXRP: true },
    [],
  ],
  ['a payment to oneself, without a minimum', swap, {}, []],
  ['a payment to oneself, with a minimum below the limit', { ...swap, DeliverMin: { ...token, value: '3' } }, {}, []],
  [
    'a payment to oneself, with a minimum above the limit',
    { ...swap, DeliverMin: { ...token, value: '6' } },
    {},
    ['TrustLine allows'],
  ],
  [
    'a payment in a multi-purpose token to an account that refuses XRP',
    { ...payment, Amount: shares },
    { disallowIncomingXRP: true },
    [],
  ],
])('asks only what is necessary about %s', async (_, json, advisory, expected) => {
  // The row's advisory comes last and wins, so a row lists only what differs from an existing
  // account with no known danger.
  const known = { exist: true, danger: 'UNKNOWN', ...advisory };
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue(known);
  // Compares the whole list, so an additional question fails the test just like a missing one.
  // Only a part of each text has to match.
  expect(await questionsAbout(json)).toEqual(expected.map((text) => expect.stringContaining(text)));
});

// The same shortfall has two outcomes: an error if the app submits the payment itself, and a mere
// question if the requester gets the signature and can submit it later, when the account may
// exist.
test('refuses a first deposit that is too small, unless the requester only wants a signature', async () => {
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: false, danger: 'UNKNOWN' });
  // The validation of the transaction's type accepts everything here, so the refusal below has to
  // come from another check.
  vi.spyOn(ValidationFactory, 'fromTransaction').mockReturnValue(async () => {});
  // Amounts are in drops: '500' is 0.0005 XRP, and '50000000' is 50 XRP. The name hides the pool
  // deposit from above.
  const deposit = (Amount: string) => ({ ...payment, Amount });
  const tooLittle = 'an initial deposit of at least';
  await expect(questionsAbout(deposit('500'), true)).rejects.toThrow(tooLittle);
  expect(await questionsAbout(deposit('500'))).toEqual([expect.stringContaining(tooLittle)]);
  expect(await questionsAbout(deposit('50000000'), true)).toEqual([expect.stringContaining('activate the account')]);
  // The first of two payments can create the account for the second one.
  expect(await questionsAbout(batch(deposit('50000000'), deposit('500')), true)).toHaveLength(2);
});

// The third column is the backend's answer about the token: a boolean is a reply, an error is a
// failed request, and `undefined` is a request that never ends. Failure and silence have to behave
// like `true`, as `isVetted` gives the token the benefit of the doubt.
test.each<[string, object, boolean | Error | undefined, string[]]>([
  ['a trust line for an unknown token', trust, false, ['does not endorse']],
  ['a trust line for a vetted token', trust, true, []],
  ['a trust line while the backend is offline', trust, new Error('offline'), []],
  ['a trust line while the backend does not answer', trust, undefined, []],
  [
    'an offer for an unknown token',
    { TransactionType: 'OfferCreate', TakerPays: token, TakerGets: '1' },
    false,
    ['vetted'],
  ],
  ['a deposit into a pool with an unknown token', deposit, false, ['vetted']],
  ['a deposit into a pool with a vetted token', deposit, true, []],
  ['the sale of an NFT for an unknown token', { ...nftOffer, Amount: token }, false, ['vetted']],
  ['a bid for an NFT', { ...nftOffer, Amount: token, Flags: 0 }, false, []],
  ['an offer for XRP', { TransactionType: 'OfferCreate', TakerPays: '1', TakerGets: token }, false, []],
  ['the deletion of the account', { TransactionType: 'AccountDelete', Destination: other }, true, ['will be deleted']],
  [
    'a setting that disables the key of the account',
    { TransactionType: 'AccountSet', SetFlag: 4 },
    true,
    ['DISABLES the private key'],
  ],
  ['another setting', { TransactionType: 'AccountSet', SetFlag: 8 }, true, []],
  [
    'a batch that also deletes an account',
    batch(deletion, { ...deletion, Account: me }),
    true,
    Array(2).fill('deleted'),
  ],
  ['a batch in which somebody else deletes his account', batch({ ...deletion, Account: other }), true, []],
])('asks only what is necessary before signing %s', async (_, json, answer, expected) => {
  // The method is a spy already, so this returns the same one, and the lines below replace its
  // default answer.
  const vetted = vi.spyOn(BackendService, 'isVettedCurrency');
  if (answer instanceof Error) vetted.mockRejectedValue(answer);
  else if (answer === undefined) vetted.mockReturnValue(new Promise(() => {}));
  else vetted.mockResolvedValue(answer);
  // Makes each token new to the user. Otherwise `isNew` would drop trust lines and pool assets
  // before the backend is asked.
  vi.spyOn(AccountRepository, 'hasCurrency').mockReturnValue(false);
  // Isn't awaited yet: the clock moves only with the next line, so waiting here for a silent
  // backend would never end.
  const asked = questionsAbout(json);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await asked).toEqual(expected.map((text) => expect.stringContaining(text)));
});

// An unvetted token needs no warning if the user has it already. The deposit also has XRP, for
// which `hasCurrency` says false here, but `isVetted` accepts an asset without an issuer.
test.each([trust, deposit])('asks nothing about a token that people hold already: %j', async (json) => {
  vi.spyOn(BackendService, 'isVettedCurrency').mockResolvedValue(false);
  vi.spyOn(AccountRepository, 'hasCurrency').mockImplementation((_, { issuer }) => issuer === other);
  expect(await questionsAbout(json)).toEqual([]);
});

/**
 * Serves as the ID of NFTs, channels and URI tokens alike. Its value doesn't matter where
 * `getLedgerEntry` is stubbed, since the stub ignores its arguments.
 */
const id = 'AB'.repeat(32);
const newKey = (RegularKey: string) => ({ TransactionType: 'SetRegularKey', RegularKey });
/**
 * The quorum is 1 and each weight is 1, so a single signer from the list can act for the account
 * alone. That makes one bad address enough for a warning.
 */
const signers = (...addresses: string[]) => ({
  TransactionType: 'SignerListSet',
  SignerQuorum: 1,
  SignerEntries: addresses.map((Account) => ({ SignerEntry: { Account, SignerWeight: 1 } })),
});
/** Its money goes to the other account. */
const bridge = {
  ...{ LockingChainDoor: other, LockingChainIssue: { currency: 'XRP' } },
  ...{ IssuingChainDoor: me, IssuingChainIssue: { currency: 'XRP' } },
};
/**
 * An offer of 500 XRP without a Destination. The request names the other account only as the Owner
 * of the NFT.
 */
const bid = { TransactionType: 'NFTokenCreateOffer', NFTokenID: id, Amount: '500000000', Owner: other };

/** The entries that some of the requests name. */
const entry = { Owner: other, Destination: other, Amount: '5' };

// Some requests name `other` themselves, as a receiver, key, signer, delegate or minter. Others
// have only an ID or a sequence number, and the checks must find `other` in the ledger entry. The
// batch of two payments shows that one account leads to one question, however often it occurs.
test.each([
  payment,
  batch(payment, payment),
  batch({ TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: id }),
  bid,
  { ...bid, Destination: other },
  { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: id },
  { TransactionType: 'NFTokenAcceptOffer', NFTokenBuyOffer: id },
  { TransactionType: 'URITokenBuy', URITokenID: id, Amount: '5' },
  { TransactionType: 'PaymentChannelFund', Channel: id, Amount: '5' },
  { TransactionType: 'EscrowFinish', Owner: me, OfferSequence: 7 },
  newKey(other),
  signers(me, other),
  { TransactionType: 'DelegateSet', Authorize: other, Permissions: [{ Permission: { PermissionValue: 1 } }] },
  { TransactionType: 'XChainCommit', XChainBridge: bridge, Amount: '5', OtherChainDestination: me },
  { TransactionType: 'AccountSet', SetFlag: 10, NFTokenMinter: other },
  { TransactionType: 'DepositPreauth', Authorize: other },
])('asks once for the reason before a known scam gets money or a right: %j', async (json) => {
  // Both sources of advisories report the scam, so the outcome doesn't depend on which of them a
  // check asks.
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: true, danger: 'CONFIRMED' });
  vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'CONFIRMED', force_dtag: false });
  // For a request such as `PaymentChannelFund`, which has just an ID, this entry is the only place
  // where `other` appears.
  vi.spyOn(LedgerService, 'getLedgerEntry').mockResolvedValue({ id: 1, __networkId: 0, node: entry });
  const overlay = answer('onContinue');
  // Empty although there is a warning, because it brings its own overlay and `questionsAbout`
  // notes only plain ones.
  expect(await questionsAbout(json)).toEqual([]);
  // Compares all calls, so a second overlay for the same account would fail here.
  expect(overlay.mock.calls).toEqual([['overlay.FlaggedDestination', expect.objectContaining({ destination: other })]]);
  // Changes the reply of the same spy. The second run has to stop with `Cancelled`, which proves
  // that the overlay's answer counts.
  answer('onDismissed');
  await expect(questionsAbout(json)).rejects.toThrow(Cancelled);
});

// The columns are the state of the line, the flags and the number of overlays. With
// `tfSetNoRipple` balances can't ripple through the new line, so there is nothing to ask.
test.each([
  ['is open to payments', 0, 1],
  ['is closed', transactionFlags.TrustSet.tfSetNoRipple, 0],
])('if a new trust line %s, a known scam could swap tokens for its own', async (_, Flags, count) => {
  // The user holds 5 USD from another issuer than the one in `trust`. These are the tokens that
  // could be swapped.
  const lines = [{ currency: { issuer: me, currencyCode: 'USD' }, balance: '5' }];
  vi.spyOn(AccountRepository, 'findOne').mockReturnValue({ lines } as unknown as Account);
  vi.spyOn(BackendService, 'isVettedCurrency').mockResolvedValue(true);
  vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'CONFIRMED', force_dtag: false });
  const overlay = answer('onContinue');
  await questionsAbout({ ...trust, Flags });
  expect(overlay).toHaveBeenCalledTimes(count);
});

/**
 * Leads to a question as a key or signer even if nobody reports any danger, while `other` passes
 * in that case.
 */
const nobodys = 'rrrrrrrrrrrrrrrrrrrrBZbvji';

// An `undefined` advisory means that neither the ledger nor the backend ever answers about the
// accounts. Removing a key or all permissions gives nobody a right, so even a likely scam leads to
// no question there.
test.each<[string, object, object | undefined, string[]]>([
  ['a regular key that the ledger does not know', newKey(other), { danger: 'UNKNOWN' }, []],
  ['a regular key of a likely scam', newKey(other), { danger: 'PROBABLE' }, [other]],
  ['a regular key that nobody has', newKey(nobodys), { danger: 'UNKNOWN' }, [nobodys]],
  ['the removal of the regular key', newKey(''), { danger: 'PROBABLE' }, []],
  [
    'the removal of all permissions',
    { TransactionType: 'DelegateSet', Authorize: other, Permissions: [] },
    { danger: 'PROBABLE' },
    [],
  ],
  ['two signers of whom nobody tells anything', signers(other, nobodys), undefined, [nobodys]],
])('asks only what is necessary about %s, and waits five seconds at most', async (_, json, advisory, expected) => {
  vi.spyOn(LedgerService, 'getAccountInfo').mockImplementation(async (address) => {
    // The signer has to stay activated. Without this line `checkActivation` would throw before any
    // key or signer is looked at.
    if (address === me) return { id: 1, __networkId: 0, account_data: {} };
    return advisory ? { id: 1, __networkId: 0, error: 'actNotFound' } : new Promise(() => {});
  });
  const silence = new Promise<never>(() => {});
  vi.spyOn(BackendService, 'getAccountAdvisory').mockReturnValue(
    advisory ? Promise.resolve(advisory as never) : silence,
  );
  const asked = questionsAbout(json);
  // Two signers without an answer have to fit into the same 5000 ms, so their waits must not add
  // up.
  await vi.advanceTimersByTimeAsync(5000);
  expect(await asked).toEqual(expected.map((text) => expect.stringContaining(text)));
});

// Here a failed lookup stops the signing, unlike a failed question about a vetted token, which is
// ignored. The money would go to an account that nobody could check.
test('signs no bid if nobody can tell who gets the money', async () => {
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockRejectedValue(new Error('offline'));
  await expect(questionsAbout(bid)).rejects.toThrow('Unable to get recipient account info');
});

test('refuses a claim on a channel that the ledger lacks, because another network may have it', async () => {
  // Built from a request record and not with `questionsAbout`, as this type authorizes a claim and
  // isn't an ordinary transaction.
  const payload = Payload.fromList({
    payload: { tx_type: 'PaymentChannelAuthorize', request_json: { Channel: id, Amount: '500000000' } },
    meta: { uuid: '1' },
  });
  vi.spyOn(LedgerService, 'getLedgerEntry').mockResolvedValue({ id: 1, __networkId: 0, error: 'entryNotFound' });
  // The payload's own validation must pass, so that the run gets as far as the lookup of the
  // channel.
  vi.spyOn(Payload.prototype, 'validate').mockResolvedValue();
  const source = { address: me } as Account;
  // Uses a real run, which reports an error of a check as a result of the kind `refused` and
  // doesn't reject.
  const run = new SigningRun({ transaction: payload.getTransaction(), source, payload, checks: reviewChecks });
  const message = expect.stringContaining('There is no such payment channel');
  expect(await run.start()).toMatchObject({ kind: 'refused', message });
});

// The same outage stops a bid above. Here the channel's Destination is the signer, so the money
// comes in and no stranger has to be checked.
test('people can claim their own money while nobody tells anything about them', async () => {
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockRejectedValue(new Error('offline'));
  const node = { Account: other, Destination: me, Balance: '0', Amount: '5' };
  vi.spyOn(LedgerService, 'getLedgerEntry').mockResolvedValue({ id: 1, __networkId: 0, node });
  expect(await questionsAbout({ TransactionType: 'PaymentChannelClaim', Channel: id, Balance: '5' })).toEqual([]);
});

// `onDismissed` makes any overlay end in `Cancelled`, so an unwanted question can't go unnoticed.
test("never asks about the user's own accounts, or before a channel is closed", async () => {
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: true, danger: 'CONFIRMED' });
  vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'CONFIRMED', force_dtag: false });
  const overlay = answer('onDismissed');
  const { tfClose } = transactionFlags.PaymentChannelClaim;
  // Runs before `isSignable` is stubbed, so closing a channel has to pass on its own account and
  // not because the receiver belongs to the user.
  expect(await questionsAbout({ TransactionType: 'PaymentChannelClaim', Channel: id, Flags: tfClose })).toEqual([]);
  // From here on each address counts as one of the user's own, even though both advisories still
  // call it a scam.
  vi.spyOn(AccountRepository, 'isSignable').mockReturnValue(true);
  for (const json of [payment, newKey(other), signers(other)]) expect(await questionsAbout(json)).toEqual([]);
  expect(overlay).not.toHaveBeenCalled();
});

// The payment sends 0.00005 USD to its issuer. Without `SendMax` it only gives a rest back. With a
// `SendMax` of 5 XRP it can spend XRP on the scam's token, so the question is due and the
// dismissal cancels.
test('a small rest of a token can go back to a scam without a question, but not be bought from it', async () => {
  vi.spyOn(ResolverService, 'getAccountAdvisoryInfo').mockResolvedValue({ exist: true, danger: 'CONFIRMED' });
  answer('onDismissed');
  expect(await questionsAbout({ ...payment, Amount: { ...token, value: '0.00005' } })).toEqual([]);
  const bought = questionsAbout({ ...payment, Amount: { ...token, value: '0.00005' }, SendMax: '5000000' });
  await expect(bought).rejects.toThrow(Cancelled);
});

// 900000000 drops are 900 XRP. The warning has to appear although the usual network fee is
// unknown, as its lookup fails here.
test('asks before a fee that is much too high', async () => {
  vi.spyOn(NetworkService, 'getAvailableNetworkFee').mockRejectedValue(new Error('offline'));
  expect(await questionsAbout({ ...payment, Fee: '900000000' })).toEqual([expect.stringContaining('900 XRP')]);
});

// Only the error `actNotFound` in a reply proves that the account is missing. If there is no
// reply, `checkActivation` goes by the stored balance instead.
test("refuses to sign with an account that isn't activated", async () => {
  vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue({ id: 1, __networkId: 0, error: 'actNotFound' });
  await expect(questionsAbout(trust)).rejects.toThrow('not activated');
});

// Tests the time limits of all checks together in a real run, where one slow answer after the
// other could keep people waiting.
describe('when every answer takes ten seconds', () => {
  const slowly = (answer: object) => () =>
    new Promise<never>((resolve) => setTimeout(() => resolve(answer as never), 10_000));
  // Both tests share this list, so the hook below empties it before each run.
  const steps: string[] = [];
  let run: SigningRun;

  beforeEach(() => {
    // The outer hook has already installed spies that answer at once. They have to go, so that the
    // ledger lookups reach the slow `NetworkService.ask`.
    vi.restoreAllMocks();
    steps.length = 0;
    const account_data = { Sequence: 7, Balance: '900000000', OwnerCount: 0, Flags: 0 };
    vi.spyOn(NetworkService, 'ask').mockImplementation(slowly({ account_data, transactions: [] }));
    vi.spyOn(BackendService, 'getAccountAdvisory').mockImplementation(slowly({ danger: 'CONFIRMED' }));
    const payload = Payload.build({ Account: me, Fee: '12', ...payment });
    // A balance other than 0 matters: if the reply about the account comes too late,
    // `checkActivation` takes 0 as a sign that it isn't activated.
    const source = { address: me, balance: 900 } as Account;
    run = new SigningRun({ transaction: payload.getTransaction(), source, payload, checks: reviewChecks });
    // Isn't awaited, as the run can't finish until a test moves the clock.
    void run.start({ onStep: (step) => steps.push(step) });
  });

  // Two answers in a row would take 20 seconds, so at 19 the run can be at `Signing` only if it
  // doesn't wait for both in full.
  test('opens the vault within twenty seconds', async () => {
    answer('onContinue');
    await vi.advanceTimersByTimeAsync(19_000);
    expect(steps).toEqual(['Signing']);
  });

  test('asks nothing after the user has left', async () => {
    const overlay = answer('onContinue');
    // Leaves one second before the first answer is due. The next minute then gives late answers
    // and time limits every chance to open an overlay.
    await vi.advanceTimersByTimeAsync(9000);
    run.leave();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(overlay).not.toHaveBeenCalled();
  });
});

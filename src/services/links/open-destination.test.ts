/*
 * Checks how a payment request from a link or code turns into a payment: on which network, from
 * which account, with which amount and tag, and on which screen. Most tests put spies in place of
 * the stored accounts, the ledger's answers and the dialogs, call prepareDestination, and look at
 * what reached Payload.build or why it was refused. The test of the refreshes writes accounts to
 * the repository instead, because the order in which they are asked depends on what is stored. The
 * app is connected before each test, and spies are restored afterwards, so that no stub reaches
 * the next test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import type { LineRecord } from '#/ledger/network/trust-line-record';
import { dialogs } from '#/platform/dialogs';
import { AccountService } from '#/services/account-service';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { networkMeantBy, prepareDestination } from './open-destination';
import { openReading, refusalOf, targetOf } from './open-reading';
import { readText } from './read-text';

/**
 * The balance and the count of owned objects decide the 4,990 XRP in the message about the maximum
 * below, so a change here has to be made there too.
 */
const payer = { address: 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', balance: 5000, ownerCount: 0 } as Account;
const payee = 'r9cZA1mLK5R5Am25ArfXFmqgNwjZgnfk59';
/**
 * Spread into requests as currency, issuer and amount. The issuer's address also serves as the
 * second account in the test of the refreshes.
 */
const dollars = { amount: '25', currency: 'USD', issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B' };

beforeEach(() => connectApp());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// The columns are the present network, the request and the expected key. XRP leads from XAHAU to
// MAINNET, because the present network has another native asset and the main network wins. On
// TESTNET the same request stays, because XRP is native there. With an issuer, the currency says
// nothing about the network.
test.each([
  ['XAHAU', { network: 'MAINNET' }, 'MAINNET'],
  ['XAHAU', { currency: 'XRP' }, 'MAINNET'],
  ['MAINNET', { currency: 'XAH' }, 'XAHAU'],
  ['TESTNET', { currency: 'XRP' }, 'TESTNET'],
  ['XAHAU', dollars, 'XAHAU'],
  ['XAHAU', {}, 'XAHAU'],
])('with the account on %s, a request for %o is paid on %s', async (key, payee, expected) => {
  await NetworkService.switchNetwork(networkOf(key));
  expect(networkMeantBy(payee)).toBe(expected);
});

// Tag 0 is a valid tag although it is falsy, so it must reach the payment. A doubtful tag is asked
// about first: the answer '7' becomes the number 7, and an empty answer leaves the tag out.
test.each([
  [{ tag: 0 }, 0],
  [{ doubtfulTag: '7' }, 7],
  [{ doubtfulTag: '' }, undefined],
])('for %o, the payment has the tag %s', async (given, expected) => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  vi.spyOn(CoreRepository, 'getDefaultAccount').mockReturnValue(payer);
  // Plays a user who confirms the proposed tag at once. The second argument of showOverlay holds
  // the props, and onFinish delivers the answer.
  const ask = vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (...[, props]) => {
    const { destination, onFinish } = Object(props);
    onFinish(destination.doubtfulTag);
    return true;
  });
  const build = vi.spyOn(Payload, 'build');
  await prepareDestination({ to: payee, amount: '1', ...given }, { makeRoom: async () => true });
  expect(build.mock.lastCall?.[0].DestinationTag).toBe(expected);
  expect(ask).toHaveBeenCalledTimes('tag' in given ? 0 : 1);
});

// An overlay that doesn't appear never calls onFinish. The preparation must still settle, with
// undefined as if the user had declined, or whatever waits for it would hang.
test('continues if the question could not be shown', async () => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(false);
  const prepared = prepareDestination({ to: payee, amount: '1', doubtfulTag: '7' }, { makeRoom: async () => true });
  expect(await prepared).toBeUndefined();
});

test('closes all open screens before it switches to another network', async () => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  // Presses the last button of the question, which has to be the one that agrees to the switch.
  vi.spyOn(dialogs, 'alert').mockImplementation(({ buttons }) => buttons?.at(-1)?.onPress?.());
  const changes: unknown[] = [];
  NetworkService.on('networkChange', ({ key }) => changes.push(key));
  // The result of push is the new length, so the first call gives 1 > 1, which is false, and the
  // second 2 > 1, which is true. No next screen is passed here, hence the two undefined entries
  // before DEVNET.
  const makeRoom = vi.fn(async (next) => changes.push(next) > 1);
  // The first time, the user wants to stay on the open screen.
  for (const _ of [1, 2]) await prepareDestination({ to: payee, network: 'DEVNET' }, { makeRoom });
  expect(changes).toEqual([undefined, undefined, 'DEVNET']);
});

// The first amount is 10^17 drops and a million more, beyond the limit for XRP. The second is
// 10^96, just above the largest token value, 9999999999999999e80.
test.each([
  [{ amount: '100000000001' }, 'The maximum amount you can send is 4,990 XRP'],
  [{ ...dollars, amount: `1${'0'.repeat(96)}` }, "can't be read as an amount."],
])('refuses %o with the same message as a typed amount', async (price, words) => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  vi.spyOn(CoreRepository, 'getDefaultAccount').mockReturnValue(payer);
  await expect(prepareDestination({ to: payee, ...price }, { makeRoom: async () => true })).rejects.toThrow(words);
});

// The first two amounts have 17 significant digits and are rounded. The third has 16 and must stay
// as it is, so rounding to 15 would fail here.
test.each([
  ['13.049999999999999', '13.05'],
  ['0.30000000000000004', '0.3'],
  ['1234567890.123456', '1234567890.123456'],
])('asks for %s of a token as %s, which the ledger can store', async (amount, value) => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  vi.spyOn(CoreRepository, 'getDefaultAccount').mockReturnValue(payer);
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '0', limit: '1e12' } as LineRecord);
  const build = vi.spyOn(Payload, 'build');
  await prepareDestination({ to: payee, ...dollars, amount }, { makeRoom: async () => true });
  // toEqual ignores properties that are undefined, so this takes the amount of the spread request
  // out of the comparison.
  expect(build.mock.lastCall?.[0].Amount).toEqual({ ...dollars, amount: undefined, value });
});

// A text of more than 30 characters is replaced by an ellipsis, so that a stranger's sentence
// doesn't appear in the app's own message. In the last row the amount is fine, and the tag is
// named as the reason.
test.each([
  ['amount=12.50 EUR', "“12.50 EUR” can't be read as an amount."],
  ['amount=ten', "ten can't be read as an amount."],
  ['amount=5.%20Your%20wallet%20is%20blocked.%20Open%20evil.example', "… can't be read as an amount."],
  ['amount=5&dt=ten', 'Invalid destination tag'],
])('says why it refuses %s', (query, message) => expect(refusalOf(readText(`xrpl:${payee}?${query}`))).toBe(message));

test('pays from an own account if a read-only account is on the screen', async () => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  vi.spyOn(CoreRepository, 'getDefaultAccount').mockReturnValue({ address: payee } as Account);
  const build = vi.spyOn(Payload, 'build');
  await prepareDestination({ to: payee, amount: '1' }, { makeRoom: async () => true });
  expect(build.mock.lastCall?.[0]).toMatchObject({ Account: payer.address });
});

test("does not say that there is no money if the ledger hasn't answered", async () => {
  await Localize.setLocale('en');
  await AccountRepository.add({ address: payer.address, accessLevel: 'Full', encryptionLevel: 'None', type: 'Tangem' });
  // This promise never settles, so only the time limit in knowAccounts ends the wait. The account
  // then has no details, which selects the message about the missing information.
  vi.spyOn(AccountService, 'updateAccountsDetails').mockReturnValue(new Promise(() => {}));
  const prepared = prepareDestination({ to: payee }, { makeRoom: async () => true });
  // Attached before the clock moves, because the rejection happens while it advances and would
  // otherwise be unhandled.
  const refusal = expect(prepared).rejects.toThrow('Unable to fetch account info');
  await vi.advanceTimersByTimeAsync(20_000);
  await refusal;
});

const [inUse, other, watched] = [payer.address, dollars.issuer, 'rrrrrrrrrrrrrrrrrrrrBZbvji'];

// The columns are the case, the request, what the ledger tells about each account, the addresses
// asked in order, and whether details were stored before. In the third row the account in use is
// already known, so the signable accounts are asked in turn and it comes second. In the last row,
// the final step only needs an account that can pay at all, so the read-only one isn't asked.
test.each<[string, object, Record<string, object>, string[], isKnown?: boolean]>([
  ['the one in use can pay', {}, { [inUse]: { balance: 50 } }, [inUse]],
  ['another one can', {}, { [other]: { balance: 50 } }, [inUse, other]],
  ['one has come to money since', {}, { [inUse]: { balance: 50 } }, [other, inUse], true],
  ['a key is good for another one', {}, { [watched]: { balance: 50, regularKey: inUse } }, [inUse, other, watched]],
  ['nobody has the token', { ...dollars, amount: '' }, { [inUse]: { balance: 50 } }, [inUse, other]],
])(
  'refreshes only as many accounts as needed to find one that can pay: %s',
  async (_, token, told, expected, isKnown) => {
    // An account without an entry in the table gets a record without a balance: the ledger has
    // answered, but the account can't pay.
    const tell = async (address: string, details = {}) => {
      const network = NetworkService.getNetwork();
      await AccountRepository.updateDetails(address, { id: `${address}.${network.networkId}`, network, ...details });
    };
    // The third row relies on this order, with the other account stored before the one in use.
    for (const address of [watched, other, inUse]) {
      await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' });
      if (address !== watched) await AccountRepository.update({ address, accessLevel: 'Full' });
      if (isKnown) await tell(address);
    }
    CoreRepository.saveSettings({ account: AccountRepository.findOne({ address: inUse }) });
    vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '0', limit: '100' } as LineRecord);
    const ask = vi.spyOn(AccountService, 'updateAccountsDetails');
    ask.mockImplementation(async ([address = ''] = []) => tell(address, told[address]));
    expect(await prepareDestination({ to: payee, ...token }, { makeRoom: async () => true })).toBeTypeOf('function');
    // Each call has one list with one address, so flattening two levels leaves the addresses in
    // the order of the calls.
    expect(ask.mock.calls.flat(2)).toEqual(expected);
  },
);

// The lines are the payer's and then the receiver's. Holding 10 of the 25 dollars, or none, still
// leads to the review, but a receiver without a trust line is refused, even if no amount is given.
test.each([
  ['a little of it', dollars, { balance: '10', limit: '100' }, { balance: '0', limit: '100' }, true],
  ['none of it', dollars, undefined, { balance: '0', limit: '100' }, true],
  ['enough, for somebody who takes none', dollars, { balance: '50', limit: '100' }, undefined, false],
  [
    'none of it, without an amount, for somebody who takes none',
    { ...dollars, amount: undefined },
    undefined,
    undefined,
    false,
  ],
])('a request for a token, for a user who holds %s', async (_, price, own, theirs, isReviewed) => {
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([payer] as never);
  vi.spyOn(CoreRepository, 'getDefaultAccount').mockReturnValue(payer);
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockImplementation(
    async (address) => (address === payee ? theirs : own) as LineRecord | undefined,
  );
  const prepared = prepareDestination({ to: payee, ...price }, { makeRoom: async () => true });
  if (isReviewed) expect(await prepared).toBeTypeOf('function');
  else await expect(prepared).rejects.toThrow();
});

test.each([
  ['some of it', [{ balance: '2' }], AppScreens.Transaction.Payment],
  ['an empty trust line', [{ balance: '0' }], AppScreens.Modal.ReviewTransaction],
  ['only the native asset', [], AppScreens.Modal.ReviewTransaction],
])('without an amount, a request for a token opens for a user who holds %s', async (_, held, expected) => {
  const lines = held.map((line) => ({ ...line, currency: { issuer: dollars.issuer, currencyCode: 'USD' } }));
  vi.spyOn(AccountRepository, 'getSpendableAccounts').mockReturnValue([{ ...payer, lines }] as never);
  vi.spyOn(CoreRepository, 'getDefaultAccount').mockReturnValue(payer);
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue({ balance: '0', limit: '100' } as LineRecord);
  const open = [vi.spyOn(Navigator, 'push'), vi.spyOn(Navigator, 'showModal')];
  for (const way of open) way.mockResolvedValue(true);
  const reading = readText(`xrpl:${payee}?currency=USD&issuer=${dollars.issuer}`);
  const source = { origin: 'DEEP_LINK', kipletData: {}, makeRoom: async () => true } as const;
  expect(await openReading(reading, source)).toBe(true);
  // Exactly one screen may open, and targetOf must name the same one, because makeRoom is told
  // that name before the screen appears.
  expect([open.flatMap(({ mock }) => mock.calls.map(([id]) => id)), targetOf(reading)]).toEqual([[expected], expected]);
});

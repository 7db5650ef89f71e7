/*
 * Checks how BackendService, Payload and the reply readers deal with answers that are late, lost,
 * outdated or malformed. Many tests replace ApiService.fetch, often through the helper `answer`,
 * then call a service and look at its result or at spies on storage, navigation and events. Others
 * hand a raw value straight to a reader. The services are shared objects that live as long as the
 * module, so the hooks prepare storage and network before each test and take back spies and fake
 * clocks afterwards. Listeners that a test adds itself aren't covered by that and have to be
 * removed in the test.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { AppScreens } from '#/base/constants';
import { NetworkType } from '#/base/enums';
import { LoggerService } from '#/base/logger';
import { settings } from '#/base/settings';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { CoreRepository, CurrencyRepository, NetworkRepository, ProfileRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import type { BackendReply } from './api-reply';
import { ApiService } from './api-service';
import { AuthenticationService } from './authentication-service';
import { BackendPresence } from './backend-presence';
import {
  readAddressInfo,
  readCuratedTokens,
  readKipletInfo,
  readLiquidityBoundaries,
  readLookup,
  readRails,
  readServiceFee,
  readThirdPartyApps,
  readTokens,
} from './backend-replies';
import { BackendService } from './backend-service';
import { Payload } from './payload/payload';
import { PushNotificationsService } from './push-notifications-service';

/**
 * It has to be a valid classic address, because readMatch drops accounts that aren't, and the
 * lookup tests below would then find nothing.
 */
const issuer = 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4';

/** Sets the backend's answer to all further calls. */
const answer = (reply: unknown) => vi.spyOn(ApiService, 'fetch').mockResolvedValue(reply as never);

beforeAll(() => BackendService.initialize());
beforeEach(async () => {
  // The storage comes first, since the settings for the network are read through a repository.
  // Setting up the network again also undoes the switch to XAHAU that some tests make.
  await openTestStorage();
  await NetworkService.initialize(CoreRepository.getSettings());
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

// The four calls share one limit but word their failure differently, so each row brings the part
// of the message that it expects.
test.each<[string, () => Promise<unknown>, string]>([
  ['the registration of a user', () => BackendService.initUser(), 'took too long'],
  ['the activation', () => BackendService.activateDevice({ uuid: 'U' }, { uuid: 'D' }), 'Cannot active the device!'],
  ['the switch for push messages', () => BackendService.privateAccountInfo('rA', 'A', true), 'took too long'],
  ['a request', () => Payload.from('7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c'), 'There was no answer'],
])('people wait at most 20 seconds for %s', async (_, call, message) => {
  // The clock is replaced before the call, so that the timeout it starts is a fake one and 20
  // seconds pass at once.
  vi.useFakeTimers();
  let answerLate = (_reply: object) => {};
  // This answer stays open until the test calls `answerLate`, long after the caller has given up.
  const late = new Promise<never>((resolve) => {
    answerLate = resolve as typeof answerLate;
  });
  const asked = vi.spyOn(ApiService, 'fetch').mockReturnValue(late);
  const setToken = vi.spyOn(ApiService, 'setToken');
  // The expectation is attached before the clock moves. Otherwise the call would reject while
  // nobody handles it, and the test run would report an unhandled rejection.
  const outcome = expect(call()).rejects.toThrow(message);
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await vi.advanceTimersByTimeAsync(20_000);
  await outcome;
  // People may have registered again meanwhile.
  answerLate({ accessToken: 'late' });
  // Advancing by nothing still lets pending promise callbacks run. Without this step the next
  // check would pass merely because the late answer hadn't been processed yet.
  await vi.advanceTimersByTimeAsync(0);
  // A token from an abandoned registration could replace that of a newer one, so it must not be
  // stored.
  expect(setToken).not.toHaveBeenCalled();
});

test.each([
  ['in front', AppStateStatus.Active],
  ['just left', AppStateStatus.Background],
])('if the answer about a request gets lost while the app is %s, it is soon asked for again', async (_, state) => {
  vi.useFakeTimers();
  vi.spyOn(AppService, 'currentAppState', 'get').mockReturnValue(state);
  ApiService.setToken('A');
  // The first request for the payload never settles, like an answer lost on the way. Later ones
  // get an empty object.
  const open = vi.fn(() => Promise.resolve(new Response('{}'))).mockReturnValueOnce(new Promise(() => {}));
  // Only payload requests can hang. Anything else that the app asks for meanwhile is answered at
  // once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) =>
    String(address).includes('/payload/') ? open() : new Response('{}'),
  );
  const told = vi.fn();
  Payload.from('7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c').catch(({ message }) => told(message));
  // BackendPresence waits at least 8 seconds before it repeats a silent question, and exactly 8 as
  // long as answers take 4 seconds or less. Ten seconds therefore leave room for one repetition.
  await vi.advanceTimersByTimeAsync(10_000);
  // The complaint about the signature is the sign of success here: the empty object from the
  // second request has arrived and was examined. A mere timeout would give another message.
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith(expect.stringContaining('payload signature')));
});

describe('the rate of a currency', () => {
  test('is reused for a minute, but not on a network with another native asset', async () => {
    vi.useFakeTimers();
    const fetched = answer({ XRP: 0.5, __meta: { currency: { symbol: '$' } } });
    expect(await BackendService.getCurrencyRate('USD')).toMatchObject({ rate: 0.5, code: 'USD', symbol: '$' });
    // The limit is inclusive: after exactly 60 seconds the rate is still reused, and one second
    // later it is fetched again.
    vi.advanceTimersByTime(60_000);
    await BackendService.getCurrencyRate('USD');
    expect(fetched).toHaveBeenCalledTimes(1);
    vi.advanceTimersByTime(1000);
    await BackendService.getCurrencyRate('USD');
    expect(fetched).toHaveBeenCalledTimes(2);

    // The mocked answer has no rate for XAH. A result of 0 therefore shows that the 0.5 remembered
    // for XRP isn't passed off as the rate of the other asset.
    NetworkService.network = NetworkRepository.findOne({ key: 'XAHAU' });
    expect(await BackendService.getCurrencyRate('USD')).toMatchObject({ rate: 0 });
  });

  test('is that of the native asset at the time of the request', async () => {
    answer({ XRP: 0.5, XAH: 0.03 });
    // The promise is deliberately not awaited yet, so the network changes while the request is
    // under way. The answer holds both rates, and 0.5 proves that the asset was fixed at the
    // start. EUR occurs in no other test, so no remembered rate interferes.
    const rate = BackendService.getCurrencyRate('EUR');
    NetworkService.network = NetworkRepository.findOne({ key: 'XAHAU' });
    expect(await rate).toMatchObject({ rate: 0.5 });
    expect(await BackendService.getCurrencyRate('EUR')).toMatchObject({ rate: 0.03 });
  });
});

describe('the details of stored tokens', () => {
  const old = new Date(0);
  // The pictures lie under the app's own pages address, because the reader drops pictures from
  // foreign servers and the comparison would then fail.
  const [avatarUrl, issuerAvatarUrl] = ['dollar', 'bank'].map((name) => `${settings.pagesUrl}/pictures/${name}`);
  const names = { name: 'US dollar', issuerName: 'Bank', avatarUrl, issuerAvatarUrl, shortlist: true };
  const known = { ...names, kipletIdentifier: '' };
  const unknown = { name: '', issuerName: '', avatarUrl: '', issuerAvatarUrl: '', shortlist: false };
  // The record form of the answer: parties by name and tokens by code. The token has no `currency`
  // of its own, so curatedTokens takes "USD" from the key. The number 1 for `shortlist` ends up as
  // `true` in storage.
  const party = (token: object) => ({
    details: {
      bank: {
        name: 'Bank',
        avatar: issuerAvatarUrl,
        currencies: { USD: { issuer, avatar: avatarUrl, shortlist: 1, ...token } },
      },
    },
  });

  const stranger = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
  // The list form of the answer. Tokens of other issuers carry the same code but the name "Other",
  // so a mix-up of issuers becomes visible in the stored name.
  const listOf = (...issuers: string[]) => {
    const token = { currency: 'USD', avatar: avatarUrl, shortlist: 1 };
    const currencies = issuers.map((each) => ({
      ...token,
      issuer: each,
      name: each === issuer ? names.name : 'Other',
    }));
    return { details: [{ name: 'Bank', avatar: issuerAvatarUrl, currencies }] };
  };

  // The last two rows look alike but mean opposite things. An empty list says that no token is
  // listed, so the details are cleared. A missing `details` is read as `undefined` and says
  // nothing, so even the old date stays. The number is how often a change is announced.
  test.each<[string, unknown, object, number]>([
    ['stay if nothing has changed', party({ name: 'US dollar' }), known, 0],
    ['are updated if they have changed', party({ name: 'Dollar' }), { ...known, name: 'Dollar' }, 1],
    ['are those of its own issuer', listOf(stranger, issuer), known, 0],
    ['are removed if the token is no longer listed', { details: [] }, unknown, 1],
    ['stay if the answer contains no tokens at all', {}, { ...known, updatedAt: old }, 0],
  ])('%s', async (_, reply, expected, announcements) => {
    const id = `${issuer}.USD`;
    await CurrencyRepository.create({ id, issuer, currencyCode: 'USD', ...known, updatedAt: old });
    const announced = vi.fn();
    CurrencyRepository.on('currencyDetailsUpdate', announced);
    answer(reply);
    await BackendService.syncTokensDetails(issuer);
    // The repository outlives the test, and restoring mocks doesn't remove listeners, so this is
    // done by hand.
    CurrencyRepository.off('currencyDetailsUpdate', announced);
    const stored = CurrencyRepository.findOne({ id })?.toJSON();
    expect(stored).toMatchObject(expected);
    expect(announced).toHaveBeenCalledTimes(announcements);
    // Even if nothing has changed, a usable answer renews the date. The row without tokens names
    // `updatedAt` itself, so it is checked above and skipped here.
    if (!('updatedAt' in expected)) expect(stored?.updatedAt).not.toEqual(old);
  });

  test('a token of another issuer with the same code is not vetted', async () => {
    answer(listOf(issuer));
    expect(await BackendService.isVettedCurrency(issuer, 'USD')).toBe(true);
    expect(await BackendService.isVettedCurrency(stranger, 'USD')).toBe(false);
  });
});

// The terms appear only if three things hold: the current version differs from the signed one, a
// version has been signed before, and no review is open. Each of the last three rows breaks one of
// them.
test.each([
  ['if there is a new version', 2, 1, undefined, true],
  ['but not if the present version is signed', 1, 1, undefined, false],
  ['but not if none is signed yet', 2, undefined, undefined, false],
  ['but not during a review', 2, 1, AppScreens.Modal.ReviewTransaction, false],
])('a ping shows the terms %s', async (_, current, signedTOSVersion, modal, isShown) => {
  await ProfileRepository.saveProfile({ signedTOSVersion });
  vi.spyOn(NavigationService, 'getCurrentModal').mockReturnValue(modal);
  const shown = vi.spyOn(Navigator, 'showModal').mockResolvedValue(true);
  // readProfile throws without both ids or without `env`. An empty `env` is enough, because only
  // its presence is checked.
  const auth = { user: { uuidv4: 'U' }, device: { uuidv4: 'D' } };
  answer({ auth, env: {}, tosAndPrivacyPolicyVersion: current });
  await BackendService.ping();
  expect(shown).toHaveBeenCalledTimes(isShown ? 1 : 0);
});

test('returns only the offered tokens that are still on the ledger', async () => {
  // What the ledger says about each index: an offer that exists, one that is gone, a token with a
  // price, an entry of an unrelated type, and a token without a price, which is no longer for
  // sale.
  const entries: Record<string, unknown> = {
    A: { node: { LedgerEntryType: 'NFTokenOffer', index: 'A' } },
    B: { error: 'entryNotFound' },
    C: { node: { LedgerEntryType: 'URIToken', index: 'C', Amount: '1' } },
    D: { node: { LedgerEntryType: 'Check', index: 'D' } },
    sold: { node: { LedgerEntryType: 'URIToken', index: 'sold' } },
  };
  // An unknown index throws instead of reporting "entryNotFound". The two must stay distinct: one
  // means that the ledger couldn't be asked, the other that the entry is gone.
  vi.spyOn(LedgerService, 'getLedgerEntry').mockImplementation(async (request) => {
    const entry = entries[String(request?.index)];
    if (!entry) throw new Error('lost');
    return entry as never;
  });
  const offered = ['A', 'B', 'D', 'sold'].map((OfferID) => ({ OfferID, ledger_close_time: 1 }));
  // For X the ledger must be asked about its URITokenID, C. A question about X itself would throw
  // "lost". The second A has no closing time, and the result contains A only once.
  answer([...offered, { OfferID: 'X', URITokenID: 'C', ledger_close_time: 1 }, { OfferID: 'A' }]);
  expect((await BackendService.getNFTOffered('rA')).map(({ Type }) => Type)).toEqual(['NFTokenOffer', 'URIToken']);
  // The ledger couldn't be asked about this one, so it isn't known whether the offer still exists.
  answer([...offered, { OfferID: 'E', ledger_close_time: 1 }]);
  // One failed question rejects the whole call. Leaving out E silently would make an existing
  // offer look as if it were gone.
  await expect(BackendService.getNFTOffered('rA')).rejects.toThrow('lost');
});

/**
 * The ledger counts expiry in seconds from the start of the year 2000, so 1 is long over and two
 * thousand million lies in the 2060s.
 */
const [past, future] = [1, 2_000_000_000];
/**
 * On the ledger, flag 1 marks an offer to sell an NFT. Without it, the entry is a bid to buy one,
 * as in the rows with `Flags: 0`.
 */
const sale = { LedgerEntryType: 'NFTokenOffer', Flags: 1 };

// The account is rA and holds only the NFT "held". It can accept a sale of something it lacks, or
// a bid for something it has, so the same NFTokenID leads to opposite results depending on the
// flag.
test.each<[string, entry: object, isShown: boolean]>([
  ['an NFT for sale', { ...sale, NFTokenID: 'other', Expiration: future }, true],
  ['an NFT that was for sale until yesterday', { ...sale, NFTokenID: 'other', Expiration: past }, false],
  ['an NFT that the account has by now', { ...sale, NFTokenID: 'held' }, false],
  ['a bid for an NFT of the account', { ...sale, Flags: 0, NFTokenID: 'held' }, true],
  ['a bid for an NFT that the account no longer has', { ...sale, Flags: 0, NFTokenID: 'other' }, false],
  ['a URI token for sale', { LedgerEntryType: 'URIToken', Amount: '1', Owner: 'rB' }, true],
  [
    'a URI token that the account has bought and sells again',
    { LedgerEntryType: 'URIToken', Amount: '1', Owner: 'rA' },
    false,
  ],
])('shows only offers that the account can accept: %s', async (_, entry, isShown) => {
  vi.spyOn(LedgerService, 'getLedgerEntry').mockResolvedValue({ node: entry } as never);
  vi.spyOn(LedgerService, 'getAccountNFTs').mockResolvedValue([{ NFTokenID: 'held' }]);
  answer([{ OfferID: 'A', ledger_close_time: 1 }]);
  expect(await BackendService.getNFTOffered('rA')).toHaveLength(isShown ? 1 : 0);
});

test('reports submitted transactions, and only logs a failure', async () => {
  const fetched = vi.spyOn(ApiService, 'fetch').mockRejectedValue(new Error('offline'));
  const network = { id: 0, node: 'wss://node', type: NetworkType.Main, key: 'MAINNET' };
  // The hash is empty here, and such a submission isn't reported. The check follows at once,
  // before the next event sends a request.
  LedgerService.emit('submitTransaction', 'BLOB', '', network);
  expect(fetched).not.toHaveBeenCalled();
  LedgerService.emit('submitTransaction', 'BLOB', 'HASH', network);
  NetworkService.emit('preSubmitTxEvent', 'A', 'B', 'C', 'D', 'MAINNET');
  // The body is the fourth argument of `fetch`. Both events are handled synchronously, so the
  // calls are already recorded.
  expect(fetched.mock.calls.map(([, , , body]) => body)).toEqual([
    { hash: 'HASH', node: 'wss://node', nodeType: 'MAINNET' },
    { txhash: 'A', txblob: 'B', feehash: 'C', feeblob: 'D', network: 'MAINNET' },
  ]);
  const logged = () => LoggerService.getLogs().map(({ message }) => message);
  // The requests reject asynchronously, so the log entries appear a little later and have to be
  // polled for.
  await expect.poll(logged).toEqual(expect.arrayContaining(['addTransaction', 'addSignedTxBlob']));
});

test.each<[string, () => unknown]>([
  ['come back', () => AppService.emit('appStateChange', AppStateStatus.Active, AppStateStatus.Inactive)],
  ['are online again', () => AppService.emit('netStateChange', 'Connected', 'Disconnected')],
  ['unlock the app', () => AuthenticationService.setLockStatus('UNLOCKED')],
])('when people %s, the app asks at once for what was missing', (_, happen) => {
  // `askAgain` is a field of the instance, so the spy replaces that field. It is noticed only by
  // code that looks the field up when the event happens, as askAnew does, and not by a listener
  // that took the function beforehand.
  const question = vi.spyOn(BackendPresence, 'askAgain').mockResolvedValue();
  happen();
  expect(question).toHaveBeenCalled();
});

test.each([
  ['in front', AppStateStatus.Active, 1],
  ['hidden', AppStateStatus.Background, 0],
])(
  'if messages may be missing while the app is %s, the number of requests is asked for only where people see it',
  (_, state, times) => {
    // `currentAppState` is replaced as a getter, so that reading it gives the state of this row.
    vi.spyOn(AppService, 'currentAppState', 'get').mockReturnValue(state);
    const question = vi.spyOn(BackendService, 'refreshRequests').mockReturnValue();
    PushNotificationsService.emit('gap');
    expect(question).toHaveBeenCalledTimes(times);
  },
);

test('after a review, the number of open requests is right, although a slow ping has counted the earlier ones', async () => {
  const shown = vi.spyOn(Navigator, 'setBadge').mockReturnValue();
  // Inside this test, `answer` settles the slow ping and hides the helper of the same name.
  let answer = (_: BackendReply) => {};
  const slow = new Promise<BackendReply>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(ApiService, 'fetch').mockReturnValueOnce(slow).mockResolvedValue({ badge: 2 });
  const ping = BackendService.ping();
  // The ping must have taken the slow answer before the refresh starts. Otherwise the refresh
  // could get it, and the order under test would be reversed.
  await vi.waitFor(() => expect(ApiService.fetch).toHaveBeenCalled());
  BackendService.refreshRequests();
  await vi.waitFor(() => expect(shown).toHaveBeenLastCalledWith(expect.anything(), '2'));
  // The ping was asked before the refresh but is answered after it. Its count of 1 is outdated and
  // must not replace the 2.
  answer({ badge: 1 });
  await ping;
  expect(shown).toHaveBeenLastCalledWith(expect.anything(), '2');
});

test('the number of open requests is that of the latest message or answer', async () => {
  const shown = vi.spyOn(Navigator, 'setBadge').mockReturnValue();
  // The push message arrives after the question was asked and before its answer. So the 3 from the
  // message is newer than the 2 in the answer and stays.
  vi.spyOn(ApiService, 'fetch').mockImplementationOnce(async () => {
    PushNotificationsService.handleNotification({ data: { _badge_count: '3' } });
    return { badge: 2 };
  });
  await BackendService.ping();
  expect(shown).toHaveBeenLastCalledWith(AppScreens.TabBar.Events, '3');
  // This ping starts after the message, so its number counts although it is smaller. What decides
  // is the order in time, not the size.
  answer({ badge: 1 });
  await BackendService.ping();
  expect(shown).toHaveBeenLastCalledWith(AppScreens.TabBar.Events, '1');
});

test('accepts only fees in whole drops', () => {
  // Each value is turned into text and must consist of digits only. So the number 12 becomes "12",
  // while a sign, a decimal point, the text "null" and the "x" of a hexadecimal number rule out
  // the others, and their entries are dropped.
  const values = ['1000', 12, '-5', '1.5', null, '0x10'];
  const { availableFees } = readServiceFee({ availableFees: values.map((value) => ({ type: 'LOW', value })) });
  expect(availableFees.map(({ value }) => value)).toEqual(['1000', '12']);
});

test('a Kiplet that offers no amounts differs from one that says nothing about amounts', () => {
  // The difference matters to callers: `undefined` means that people may enter any amount, so an
  // empty list must not turn into it.
  const amounts = [{ donateAmountsInNativeAsset: [] }, {}].map(readKipletInfo);
  expect(amounts.map(({ donateAmountsInNativeAsset }) => donateAmountsInNativeAsset)).toEqual([[], undefined]);
});

// The readers already run while this table is built, before the hooks, so a reader that throws
// would stop the whole file from loading. In the row about swaps, the slippage of 1e6 exceeds 100
// per cent, and readLiquidityBoundaries then gives up all limits instead of only the bad one.
test.each<[string, unknown, unknown]>([
  ['claims to quote the contacts of the user', readAddressInfo({ source: 'internal:contacts' }).source, undefined],
  ['finds somebody without a valid address', readLookup({ matches: [{ account: 'Carol' }] }).matches, []],
  ['hides characters in a name', readAddressInfo({ name: '\u202eknaB\u0000\u200b' }).name, 'knaB'],
  ['sends a name with millions of letters', readAddressInfo({ name: 'A'.repeat(4_000_000) }).name?.length, 101],
  ['sends "false" as a text', readAddressInfo({ blocked: 'false' }).blocked, false],
  [
    'names a picture on the server of a stranger',
    readTokens({ tokenData: { a: { image: 'https://a.example/b' } } }).tokenData.a?.image,
    undefined,
  ],
  [
    'names a picture of the app itself',
    readTokens({ tokenData: { a: { image: 'icon_lock' } } }).tokenData.a?.image,
    undefined,
  ],
  [
    'allows any loss in a swap',
    readLiquidityBoundaries({ options: { maxSlippagePercentage: 1e6 } }).options,
    undefined,
  ],
  [
    'sends a date that is none',
    readThirdPartyApps([{ app: { id: 'a' }, grant: { issued: 'soon' } }])[0]?.grant.issued,
    undefined,
  ],
])('the app is safe from a backend that %s', (_, found, expected) => expect(found).toEqual(expected));

test('reads ids of apps that are numbers or texts', () => {
  // A numeric id stays a number and isn't turned into text. The app whose id is null is left out,
  // since it couldn't be addressed.
  const apps = readThirdPartyApps([{ app: { id: 4711 } }, { app: { id: 'a' } }, { app: { id: null } }]);
  expect(apps.map(({ app }) => app.id)).toEqual([4711, 'a']);
});

test('treats a negative rate as unknown', async () => {
  // A negative rate would give people negative values, so it ends as 0, the same result as for a
  // missing rate.
  answer({ XRP: -5 });
  expect(await BackendService.getCurrencyRate('CHF')).toMatchObject({ rate: 0 });
});

test('asks for the names of a large collection in parts', async () => {
  // One more than two full parts of 1000, so that the last part holds a single token and a wrong
  // boundary would lose it.
  const tokens = Array.from({ length: 2001 }, (_, index) => `N${index}`);
  const asked = vi.spyOn(ApiService, 'fetch').mockImplementation(async (...[, , , body]) => {
    const part = (body as { tokens: string[] }).tokens;
    return { tokenData: Object.fromEntries(part.map((token) => [token, { name: `Name of ${token}` }])) };
  });
  const { tokenData } = await BackendService.getNFTDetails(issuer, tokens);
  // Collects the tokens whose name is missing or wrong, so a failure lists just those. An empty
  // result shows that the parts were merged completely.
  expect(tokens.filter((token) => tokenData[token]?.name !== `Name of ${token}`)).toEqual([]);
  expect(asked.mock.calls.map(([, , , body]) => (body as { tokens: string[] }).tokens.length)).toEqual([1000, 1000, 1]);
});

test('leaves out an account whose tag cannot be read', () => {
  // 7 and "8" are readable. `null` and the empty text count as no tag, so these accounts stay
  // without one. "x", 1.5 and 2 ** 32, which is one more than the largest 32-bit tag, can't be
  // used, and their accounts are dropped because money sent without the right tag would be lost.
  const tags = [7, '8', null, '', 'x', 1.5, 2 ** 32];
  const { matches } = readLookup({ matches: tags.map((tag) => ({ account: issuer, tag })) });
  expect(matches.map(({ tag }) => tag)).toEqual([7, 8, undefined, undefined]);
});

// Text with a "$" is a payment pointer and belongs to the first match. If that has a bad tag or no
// classic address, nothing is found, although the second match is fine. A plain search merely
// skips the bad match and still finds one account.
test.each([
  ['ann$pay.example', { tag: 'x' }, 0],
  ['ann$pay.example', { account: 'X7AcgcsBL6XDcUb289X4mJ8djcdyKaB5hJDWMArnXr61cqZ' }, 0],
  ['ann$pay.example', {}, 2],
  ['ann', { tag: 'x' }, 1],
])('a search for %s whose first match has %j finds %i accounts', async (text, first, count) => {
  answer({ matches: [{ account: issuer, ...first }, { account: issuer }] });
  expect((await BackendService.lookup(text)).matches).toHaveLength(count);
});

/**
 * A complete network, from which the tests below derive their variants. Its icons show both
 * permitted kinds: a data URL and a picture from an allowed host.
 */
const network = {
  name: 'XRP Ledger',
  color: '#23292f',
  chain_id: 0,
  is_livenet: true,
  native_asset: 'XRP',
  icons: { icon_asset: 'data:image/png;base64,AA', icon_square: 'https://pictures.kelvo.example/square.png' },
  endpoints: [{ url: 'wss://node.example' }],
};

// The first three rows contain no network at all. In the last one, MAINNET is complete, yet XAHAU
// without its chain_id spoils the whole list: a partial list would make the app delete networks
// that it still needs.
test.each([
  {},
  [],
  null,
  { MAINNET: { ...network, endpoints: [] } },
  { MAINNET: network, XAHAU: { ...network, chain_id: undefined } },
])('refuses %j as a list of networks', (rails) => {
  expect(() => readRails(rails)).toThrow('incomplete');
});

test('refuses icons of networks from other servers', () => {
  // Unlike a missing chain_id, a forbidden icon doesn't invalidate the list. The reader replaces
  // it with an empty text, which still counts as present in the check for completeness.
  const icons = { icon_asset: 'https://stranger.example/a.png', icon_square: 'javascript:alert()' };
  const { MAINNET } = readRails({ MAINNET: { ...network, icons } });
  expect(MAINNET?.icons).toEqual({ icon_asset: '', icon_square: '' });
});

test('accepts networks without picture and colour, and very long pictures', () => {
  // Names are cut to about a hundred characters, but an icon within a data URL must arrive whole,
  // since a shortened one couldn't be displayed.
  const picture = `data:image/png;base64,${'A'.repeat(100_000)}`;
  // Takes out `color` and `icons`. The reader must fill them with empty texts, down to both
  // members of `icons`, or readRails would call the network incomplete.
  const { color: _, icons: __, ...plain } = network;
  expect(readRails({ MAINNET: { ...network, icons: { icon_asset: picture, icon_square: '' } }, XAHAU: plain })).toEqual(
    {
      MAINNET: { ...network, icons: { icon_asset: picture, icon_square: '' } },
      XAHAU: { ...network, color: '', icons: { icon_asset: '', icon_square: '' } },
    },
  );
});

test('reads curated tokens from a record or a list, with any kind of id', () => {
  const token = { issuer, name: 'US dollar' };
  // Reduces the result to the party's id, the token's id and the code, the three values that
  // depend on the form of the answer.
  const tokensOf = (details: unknown) =>
    readCuratedTokens({ details }).details?.flatMap((party) =>
      party.currencies.map(({ id, currency }) => [party.id, id, currency]),
    );
  // Neither token has a `currency` member, so the codes must come from the keys USD and EUR.
  expect(
    tokensOf({ bank: { id: 'bank', currencies: { USD: { ...token, id: 7 }, EUR: { ...token, id: 'e' } } } }),
  ).toEqual([
    ['bank', 7, 'USD'],
    ['bank', 'e', 'EUR'],
  ]);
  const silver = '53494C5645520000000000000000000000000000';
  // A token without a code is left out of a list.
  const listed = [{ ...token, id: 8, currency: silver }, token];
  expect(tokensOf([{ id: 9, currencies: listed }])).toEqual([[9, 8, silver]]);
  // Here the token has a code of its own, and that one wins over the key "Silver", which is only a
  // label.
  expect(tokensOf({ mint: { id: 9, currencies: { Silver: { ...token, id: 8, currency: silver } } } })).toEqual([
    [9, 8, silver],
  ]);
});

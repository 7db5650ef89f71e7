/*
 * Checks which recipients DestinationSearch lists, which one it chooses by itself, and when it
 * asks the backend. Storage comes from openTestStorage, while the backend is replaced by spies and
 * the clock is faked. A test starts a search with a typed text, a scan or a tap, moves the clock
 * forward, and then compares what `found` and `chosen` read from the shared `search`. Answers that
 * have to come late are held back with `later` and released in the middle of a test.
 */
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import { dialogs } from '#/platform/dialogs';
import { BackendService } from '#/services/backend-service';
import { ResolverService } from '#/services/resolver-service';
import { AccountRepository, ContactRepository, CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { DestinationSearch } from './destination-search';

/**
 * `alice` is the user's own account, while `bob` and `exchange` are contacts. `shop` and `maker`
 * are not stored during the setup, so they have a name only if a test adds a contact there or lets
 * the backend answer.
 */
const alice = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const bob = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
const shop = 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz';
const exchange = 'rEu1HLKWJgQhMZZCmFa3KNotYDYHriqthn';
const maker = 'rM5vAgcV6GMCdhjkp3zSgSHXAm3rL9ZJS4';
const seed = 'sn9qyPRQ4V7SV3sHnqyzNaGCT8es3';
const savings = { name: 'Savings', address: alice };
const friend = { name: 'Bob', address: bob };

let search: DestinationSearch;
let lookup: MockInstance<typeof BackendService.lookup>;

/** A promise that resolves when the test calls `answer`. */
function later<Value>() {
  // The `!` is sound because the Promise constructor runs its callback at once, so `answer` is set
  // before `later` returns.
  let answer!: (value: Value) => void;
  const promise = new Promise<Value>((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}

/**
 * 500 milliseconds is exactly PAUSE, so the search for a typed name begins and a backend that
 * answers at once is heard. The GRACE timer of 1000 starts only then and does not fire yet.
 */
const pause = () => vi.advanceTimersByTimeAsync(500);
const chosen = () =>
  search.destination && [search.destination.name, search.destination.address, search.destination.tag];
/**
 * Leaves out the address, so entries at one address are told apart here by name and tag.
 */
const found = () => search.results?.map(({ name, tag, source }) => [name, tag, source]);
/**
 * `more` is spread last and so overrides the defaults. `kycApproved` has to be `false` and not
 * missing, because imitatesBusiness compares it strictly with `false`.
 */
const match = (more: object) => ({
  account: shop,
  alias: 'Shop',
  source: 'xrplns',
  tag: undefined,
  kycApproved: false,
  ...more,
});

beforeEach(async () => {
  await openTestStorage();
  // An address lookup compares the network that is meant with the current one, so a network has to
  // be set before any search.
  await NetworkService.initialize(CoreRepository.getSettings());
  // Has to come before the first search, because the timers that the search sets would otherwise
  // run in real time.
  vi.useFakeTimers();
  // Without matches by default, a test that gives no answer of its own sees just what is stored.
  lookup = vi.spyOn(BackendService, 'lookup').mockResolvedValue({ matches: [] });
  vi.spyOn(BackendService, 'getAddressInfo').mockRejectedValue(new Error('offline'));
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const readOnly = { accessLevel: 'Readonly', encryptionLevel: 'None' } as const;
  await AccountRepository.add({ address: alice, label: 'Savings', ...readOnly });
  // An empty tag is falsy, so the search turns it into `undefined` and not into 0.
  await ContactRepository.add({ id: '1', address: bob, name: 'Bob', destinationTag: '' });
  // The text "0" is not empty, so it becomes the tag 0, which is a real tag and differs from none.
  await ContactRepository.add({ id: '2', address: exchange, name: 'Exchange, mine', destinationTag: '0' });
  await ContactRepository.add({ id: '3', address: exchange, name: 'Exchange, hers', destinationTag: '8' });
  // This contact has a tag and an address of its own, for the case where only a part of the
  // address is typed.
  await ContactRepository.add({
    id: '6',
    address: 'r9MarDTzLFZViwqjg5GaNCebqY9s9rbSa3',
    name: 'Ann, shop',
    destinationTag: '7',
  });
  // Comes after the contacts are added, because the constructor copies them once. A test that adds
  // another contact has to build the search again.
  search = new DestinationSearch([...AccountRepository.getAccounts()]);
});
// The next setup opens storage before it fakes the clock, so the real timers have to be back by
// then.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

// The number is how often the backend is asked. "bob " is trimmed to 3 letters, fewer than
// FEWEST_LETTERS, so it gives 0, while "savings" gives 1. "rMBPiX" chooses Bob because he has no
// tag, but "r9MarD" fits only the address of a contact with tag 7, so isClear leaves the choice to
// people.
test.each([
  ['BOB', 0, [['Bob', undefined, 'contacts']], ['Bob', bob, undefined]],
  ['bob ', 0, [['Bob', undefined, 'contacts']], ['Bob', bob, undefined]],
  // The user's own name for an account is used, and not the name that the backend knows.
  ['savings', 1, [['Savings', undefined, 'accounts']], ['Savings', alice, undefined]],
  // Two tags at the same address can belong to two people.
  [
    'exchange',
    1,
    [
      ['Exchange, mine', 0, 'contacts'],
      ['Exchange, hers', 8, 'contacts'],
    ],
    undefined,
  ],
  ['nobody', 1, [], undefined],
  ['rMBPiX', 1, [['Bob', undefined, 'contacts']], ['Bob', bob, undefined]],
  // The user may mean his own account there.
  ['r9MarD', 1, [['Ann, shop', 7, 'contacts']], undefined],
])('finds recipients by the name %j', async (text, questions, entries, destination) => {
  // Both entries have the same address and no tag. The user's own entries come first in
  // withoutDoubles, so "Savings" stays and "Alice" is dropped.
  if (text === 'savings') lookup.mockResolvedValue({ matches: [match({ account: alice, alias: 'Alice' })] });
  search.onSearch(text);
  await pause();
  expect(lookup).toHaveBeenCalledTimes(questions);
  expect(found()).toEqual(entries);
  expect(chosen()).toEqual(destination);
});

test('while the backend is slow, people can choose a contact or an address', async () => {
  const names = later<{ matches: [] }>();
  lookup.mockReturnValue(names.promise);
  search.onSearch('exchange');
  // After 500 milliseconds of PAUSE and 1000 of GRACE, the two contacts are shown although the
  // backend is still silent. Nothing is chosen while its answer is due.
  await vi.advanceTimersByTimeAsync(2000);
  expect([search.results?.length, chosen()]).toEqual([2, undefined]);

  const info = later<{ name: string }>();
  vi.mocked(BackendService.getAddressInfo).mockReturnValue(info.promise as never);
  search.onSearch(maker);
  // An address is looked up without PAUSE, so GRACE alone has to pass. Then the nameless entry is
  // shown and chosen.
  await vi.advanceTimersByTimeAsync(1000);
  const { destination } = search;
  expect(chosen()).toEqual(['', maker, undefined]);
  info.answer({ name: 'Maker' });
  // Moving the clock by 0 fires no later timer, but lets the waiting promises go on.
  await vi.advanceTimersByTimeAsync(0);
  // It must be the same object, so that a check of the recipient goes on.
  expect(search.destination).toBe(destination);
  expect([chosen(), found()]).toEqual([['Maker', maker, undefined], [['Maker', undefined, undefined]]]);
});

// "savings" is known to the phone, so its single entry is chosen once the wait is over, without a
// message. For "nobody" there is nothing to show, so one message appears.
test.each<[string, unknown, number, string]>([
  ['nobody', undefined, 1, 'Demo Shop'],
  // The only match is chosen.
  ['savings', ['Savings', alice, undefined], 0, 'Savings'],
])('people wait at most 20 seconds for others named %j', async (text, atOnce, complaints, name) => {
  const toast = vi.spyOn(dialogs, 'toast').mockImplementation(() => {});
  const names = later<{ matches: object[] }>();
  lookup.mockReturnValue(names.promise as never);
  search.onSearch(text);
  await pause();
  await vi.advanceTimersByTimeAsync(20_000);
  expect([search.isSearching, chosen(), toast.mock.calls.length]).toEqual([false, atOnce, complaints]);
  // The turn is still the same, so "nobody" now gets the late match. For "savings" a recipient is
  // chosen already, and the answer must not replace him.
  names.answer({ matches: [match({ alias: 'Demo Shop' })] });
  await vi.advanceTimersByTimeAsync(0);
  expect(found()?.map(([name]) => name)).toEqual([name]);
});

test('adds a late name to a recipient that is no longer chosen', async () => {
  const info = later<{ name: string }>();
  vi.mocked(BackendService.getAddressInfo).mockReturnValue(info.promise as never);
  search.onSearch(maker);
  await vi.advanceTimersByTimeAsync(1000);
  search.clearDestination();
  info.answer({ name: 'Maker' });
  await vi.advanceTimersByTimeAsync(0);
  // The nameless entry is still in the list, so it is replaced by the named one although
  // clearDestination has begun a new turn. The choice stays empty.
  expect([chosen(), search.results]).toEqual([undefined, [{ name: 'Maker', address: maker }]]);
});

test("shows the user's own name for a payment pointer, and no name if it is only the address", async () => {
  // Tag 8 leads to the contact "Exchange, hers", whose name and source replace those of the
  // pointer. With another tag it would be another customer.
  const pointer = match({ account: exchange, tag: 8, alias: 'ann$pay.example', source: 'payid' });
  lookup.mockResolvedValue({ matches: [pointer, match({ alias: shop })] });
  search.onSearch('ann$pay.example');
  await pause();
  expect(found()).toEqual([
    ['Exchange, hers', 8, 'contacts'],
    ['', undefined, 'xrplns'],
  ]);
});

test.each<[string, string, object, unknown[]]>([
  ['by the name of the contact', 'coffee shop', {}, [['Coffee shop', 12, 'contacts']]],
  ['by the same name that the backend knows', 'coffee', { alias: 'Coffee Shop' }, [['Coffee shop', 12, 'contacts']]],
  // The contact may be a customer of the shop, whose name was typed.
  [
    'by another name that the backend knows',
    'demo shop',
    {},
    [
      ['Coffee shop', 12, 'contacts'],
      ['Demo Shop', undefined, 'xrplns'],
    ],
  ],
  // The backend also knows people by other names than the one it shows, and finds names with a mistake.
  [
    'by a text that neither has',
    'dmeo shop',
    {},
    [
      ['Coffee shop', 12, 'contacts'],
      ['Demo Shop', undefined, 'xrplns'],
    ],
  ],
  [
    'beside somebody else at the same address',
    'coffee shop',
    { tag: 5 },
    [
      ['Coffee shop', 12, 'contacts'],
      ['Demo Shop', 5, 'xrplns'],
    ],
  ],
])('a contact keeps its tag when it is found %s', async (_, text, more, entries) => {
  await ContactRepository.add({ id: '4', address: shop, name: 'Coffee shop', destinationTag: '12' });
  // This contact has no tag, so withOwnTags passes over it and it must not turn up in the lists.
  await ContactRepository.add({ id: '5', address: shop, name: 'Mum', destinationTag: '' });
  search = new DestinationSearch([]);
  lookup.mockResolvedValue({ matches: [match({ alias: 'Demo Shop', ...more })] });
  search.onSearch(text);
  await pause();
  expect(found()).toEqual(entries);
  // For "coffee shop", the backend's entry without a tag gives way to the contact with tag 12,
  // which leaves one entry to choose. With "demo shop" both stay, keyed by tag 12 and by no tag,
  // so people have to decide.
  expect(chosen()).toEqual(entries.length > 1 ? undefined : ['Coffee shop', shop, 12]);
});

// A match whose alias looks like an address is dropped. One that is called like a contact stays in
// the list but loses its name, and an entry without a name is not chosen even if it is the only
// one.
test.each<[string, string, object, unknown[], unknown]>([
  ['with the typed address as his name', 'rM5vAg', { alias: 'rM5vAg…ZJS4' }, [], undefined],
  ['with the name of a contact in other letters', 'воb!', { alias: 'Воb!' }, [['', undefined, 'xrplns']], undefined],
  [
    'with the name of a contact at the same address',
    'hers',
    { account: exchange, alias: 'Exchange, hers', tag: 9 },
    [
      ['Exchange, hers', 8, 'contacts'],
      ['', 9, 'xrplns'],
    ],
    undefined,
  ],
  ['with a name of his own', 'rocky1985', { alias: 'rocky1985' }, [['rocky1985', undefined, 'xrplns']], shop],
])('does not take a stranger for somebody else: one %s', async (_, text, more, entries, address) => {
  lookup.mockResolvedValue({ matches: [match(more)] });
  search.onSearch(text);
  await pause();
  expect(found()).toEqual(entries);
  expect(search.destination?.address).toBe(address);
});

// The first two matches are at `shop`, a different address from the contact's, so they stay as
// nameless entries. "Weiss" is at the contact's own address without a tag, so the contact with tag
// 12 takes its place.
test.each<[string, string, object, unknown[]]>([
  ['Łukasz', 'lukasz', { alias: 'Lukasz' }, [['', undefined, 'xrplns']]],
  ['Søren', 'soren', { alias: 'Soren' }, [['', undefined, 'xrplns']]],
  // The same person, without his tag.
  ['Weiß', 'weiß', { account: maker, alias: 'Weiss' }, []],
])('finds the contact %s as %j, and takes nobody else for him', async (name, text, more, others) => {
  await ContactRepository.add({ id: '4', address: maker, name, destinationTag: '12' });
  search = new DestinationSearch([]);
  lookup.mockResolvedValue({ matches: [match(more)] });
  search.onSearch(text);
  await pause();
  expect(found()).toEqual([[name, 12, 'contacts'], ...others]);
});

test('whoever is called like a verified business beside him has no name, and comes last', async () => {
  const strangers = ['Demo Shop', 'Demo Shop, new', 'Dеmo Shop ✓', 'Đemo Shøp'].map((alias, index) =>
    match({ account: `rStranger${index}`, alias }),
  );
  const business = match({ alias: 'Demo Shop', kycApproved: true });
  const others = [{ ...business, account: maker }, match({ account: 'rOther', alias: 'Demo Shopping' })];
  // The strangers come first in the answer, so the expected order shows that they are moved to the
  // end. The second verified entry keeps its name, because only unverified ones can lose it.
  lookup.mockResolvedValue({ matches: [...strangers, business, ...others] });
  search.onSearch('demo shop');
  await pause();
  expect(search.results?.map(({ name, address }) => [name, address])).toEqual([
    ['Demo Shop', shop],
    ['Demo Shop', maker],
    ['Demo Shopping', 'rOther'],
    ['', 'rStranger0'],
    ['', 'rStranger1'],
    ['', 'rStranger2'],
    ['', 'rStranger3'],
  ]);
});

test.each<[string, string, unknown]>([
  // One of them may be a friend, whom people mean.
  ['somebody else with the same name', maker, undefined],
  ['the same address from another source', shop, ['Maya (Yoga)', shop, undefined]],
])('beside %s, a verified business is chosen by itself or not', async (_, account, destination) => {
  const business = match({ alias: 'Maya (Yoga)', kycApproved: true });
  // At the same address, the unverified "Maya" loses its name and moves behind the business.
  // withoutDoubles then keeps the business, and this single entry is chosen. At `maker` two
  // entries remain, so none is.
  lookup.mockResolvedValue({ matches: [match({ account, alias: 'Maya' }), business] });
  search.onSearch('maya');
  await pause();
  expect(chosen()).toEqual(destination);
});

// The tag 0 in the text picks "Exchange, mine" and not the contact with tag 8 at the same address.
// An address that was given in full is chosen even without a name, unlike a result of a search by
// name.
test.each([
  ['a plain address', bob, ['Bob', bob, undefined]],
  ['a tag beside it', `${exchange}\nAmount: 25 XRP\nTag: 0`, ['Exchange, mine', exchange, 0]],
  ['an address that nobody knows', shop, ['', shop, undefined]],
])('chooses the recipient from a pasted text: %s', async (_, text, destination) => {
  search.onSearch(text);
  await vi.advanceTimersByTimeAsync(0);
  expect(chosen()).toEqual(destination);
  expect(lookup).not.toHaveBeenCalled();
});

test('a new search removes the choice at once', async () => {
  search.choose(savings);
  expect(chosen()).toEqual(['Savings', alice, undefined]);
  search.onSearch('bob');
  // The choice has to be gone before the clock moves, or people could pay the earlier recipient
  // while another name is in the field.
  expect(chosen()).toBeUndefined();
  await pause();
  expect(chosen()).toEqual(['Bob', bob, undefined]);
});

test.each<[string, () => void, unknown]>([
  ['a tap', () => search.choose(savings), ['Savings', alice, undefined]],
  ['a cleared field', () => search.resetResult(), undefined],
  ['another text', () => search.onSearch('bo'), undefined],
  ['a closed screen', () => search.close(), undefined],
])('ignores an answer that comes after %s', async (_, act, destination) => {
  const [name, matches] = [later<never>(), later<never>()];
  vi.spyOn(ResolverService, 'getAccountName').mockReturnValue(name.promise);
  lookup.mockReturnValue(matches.promise);
  search.onScannerRead({ to: shop });
  // Begins a new turn, so the answer about the scanned address is outdated even before `act` runs.
  search.onSearch('shop');
  await pause();
  // Makes sure that a search is really under way, since there would be no late answer to ignore
  // otherwise.
  expect(search.isSearching).toBe(true);
  act();
  name.answer({ name: 'Shop', address: shop } as never);
  matches.answer({ matches: [match({})] } as never);
  await vi.advanceTimersByTimeAsync(0);
  expect(chosen()).toEqual(destination);
  expect(search.isSearching).toBe(false);
});

// A text that is a secret, or may be a part of one, must not leave the phone. Cut, altered and
// unfinished ones count too, as do words with double spaces. The last three rows make sure that
// ordinary names still reach the backend.
test.each([
  [` ${seed}`, false],
  [`seed: ${seed}`, false],
  [seed.slice(0, -1), false],
  [`${seed.slice(0, -1)}4`, false],
  [seed.slice(0, 12), false],
  [`ED${'a1'.repeat(31)}f`, false],
  ['399150 474506 009147 088773', false],
  ['abandon  '.repeat(12), false],
  ['abandon ability able about above absent', false],
  ['abeille '.repeat(12), false],
  ['sebastian', true],
  ['sebastian1985xrp$pay.example', true],
  ['Great Coffee House Berlin', true],
])('sends %j to the backend: %s', async (text, isAsked) => {
  search.onSearch(text);
  await pause();
  // An empty list, and not `undefined`, shows that the search ran to its end even when the backend
  // was not asked.
  expect(search.results).toEqual([]);
  expect(lookup).toHaveBeenCalledTimes(isAsked ? 1 : 0);
});

test.each([{ network: 'XAHAU' }, { currency: 'XAH' }])(
  'refuses a recipient with %o, because that is another network',
  (given) => {
    const toast = vi.spyOn(dialogs, 'toast').mockImplementation(() => {});
    // The network is compared before the first `await`, so the refusal is there at once and the
    // clock need not move. Even a stored contact is refused.
    search.onScannerRead({ to: bob, ...given });
    expect(chosen()).toBeUndefined();
    expect(toast).toHaveBeenCalledTimes(1);
  },
);

test('a tap does not change the recipient while he is being checked', async () => {
  search.choose(friend);
  const check = later<void>();
  // `isLoading` is set before `work` starts, so the very next tap is already ignored.
  const done = search.whileLoading(() => check.promise);
  search.choose(savings);
  expect(chosen()).toEqual(['Bob', bob, undefined]);
  check.answer();
  await done;
  // The check is over, so taps count again. This one has the same name, address and tag as the
  // chosen recipient and therefore removes him.
  search.choose(friend);
  expect(chosen()).toBeUndefined();
});

/*
 * Checks which name, advice and token details the app gives for an address, with or without a tag.
 * The backend and the ledger are replaced by spies, while contacts, accounts and currencies go
 * through their repositories on a test storage. Many tests use the address rA, and the resolver
 * keeps what it has learnt, so storage and cache are renewed before each test. Within a test the
 * order of calls matters, because an early lookup decides what a later one can answer.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { listen } from '#/base/listen';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { AccountRepository, ContactRepository, CurrencyRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { AdvisoryChecks } from './advisory-checks';
import { BackendPresence } from './backend-presence';
import { BackendService } from './backend-service';
import { tagNeeds } from './contact-of';
import { type AccountName, isAnswer, ResolverService } from './resolver-service';

const readOnly = { accessLevel: 'Readonly', encryptionLevel: 'None' } as const;
const hour = 60 * 60 * 1000;

// Without this, a result about rA from one test could answer lookups in the next. The storage is
// opened first, because clearing the cache also changes the stored currencies.
beforeEach(async () => {
  await openTestStorage();
  await ResolverService.clearCache();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

/** What a node says about the account of a person. */
const ordinary = { account_data: { Balance: '25000000' } };
const info = (more: object) => ({ name: undefined, source: undefined, kycApproved: false, blocked: false, ...more });

describe('the name of an address', () => {
  test('is the one that the user has given, or else the one from the backend', async () => {
    const asked = vi.spyOn(BackendService, 'getAddressInfo');
    asked.mockResolvedValue(info({ name: 'Bank', source: 'internal:xrplns.com', blocked: true }));
    vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'UNKNOWN', force_dtag: false });
    vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue(ordinary as never);
    const nameOf = async (tag?: number) => {
      const { name, source } = await ResolverService.getAccountName('rA', tag);
      return [name, source];
    };
    expect(await nameOf()).toEqual(['Bank', 'xrplns']);
    // With true as the third argument, the backend's name Bank is left out, though it has just
    // been found.
    expect(await ResolverService.getAccountName('rA', 5, true)).toEqual({ address: 'rA', tag: 5 });

    await AccountRepository.add({ address: 'rA', label: 'Savings', ...readOnly });
    const contact = await ContactRepository.add({ id: '1', address: 'rA', name: 'Ann', destinationTag: '5' });
    expect(await nameOf()).toEqual(['Savings', 'accounts']);
    expect(await nameOf(5)).toEqual(['Ann', 'contacts']);
    // Moving Ann to tag 6 lets tag 5 fall back to the label of the user's account. The contact
    // without a tag, added next, wins over that label for the bare address.
    await ContactRepository.update({ id: contact.id, destinationTag: '6' });
    expect(await nameOf(5)).toEqual(['Savings', 'accounts']);
    await ContactRepository.add({ id: '2', address: 'rA', name: 'Exchange', destinationTag: '' });
    expect([await nameOf(), await nameOf(6)]).toEqual([
      ['Exchange', 'contacts'],
      ['Ann', 'contacts'],
    ]);
    expect(asked).toHaveBeenCalledTimes(1);
  });

  // The columns are the backend's advisory, the node's answer, the name expected for tag 5, and
  // whether Mum is a contact or a watched account. Mum also covers tag 5 if nothing points to an
  // exchange: no force_dtag, no required tag and at most a million units. A balance of
  // 1000000000001 is just above that and gives Bank. A new account counts as hers, but a node that
  // can't answer leaves it open.
  test.each<[string, object, object, string, boolean?]>([
    ['her own account', {}, ordinary, 'Mum'],
    ['her own account, which the user watches', {}, ordinary, 'Mum', false],
    ['an exchange that the user watches', { force_dtag: true }, ordinary, 'Bank', false],
    ['her own account, which is new', {}, { error: 'actNotFound' }, 'Mum'],
    ['an exchange', {}, { ...ordinary, account_flags: { requireDestinationTag: true } }, 'Bank'],
    ['an exchange that only the backend knows', { force_dtag: true }, ordinary, 'Bank'],
    ['an exchange that nobody knows', {}, { account_data: { Balance: '1000000000001' } }, 'Bank'],
    ['an account about which the node says nothing', {}, { error: 'noNetwork' }, 'Bank'],
  ])(
    'is Mum without a tag, and with any other tag if it is certain who gets it: %s',
    async (_, advisory, account, name, isContact = true) => {
      vi.spyOn(BackendService, 'getAddressInfo').mockResolvedValue(info({ name: 'Bank' }));
      const known = { danger: 'UNKNOWN', force_dtag: false, ...advisory };
      const asked = vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue(known);
      vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue(account as never);
      if (isContact) await ContactRepository.add({ id: '1', address: 'rA', name: 'Mum', destinationTag: '' });
      else await AccountRepository.add({ address: 'rA', label: 'Mum', ...readOnly });
      expect((await ResolverService.getAccountName('rA')).name).toBe('Mum');
      expect(asked).not.toHaveBeenCalled();
      // Nothing has been found out about tags at rA yet, so this call gives no name instead of
      // assuming that tag 5 is Mum.
      expect((await ResolverService.getAccountName('rA', 5, true)).name).toBeUndefined();
      const found = await ResolverService.getAccountName('rA', 5);
      expect([found.name, isAnswer(found)]).toEqual([name, Object(account).error !== 'noNetwork']);
      // The lookup for tag 5 has settled the matter for the whole address, so tag 6 gets its name
      // at once.
      if (name === 'Mum') expect((await ResolverService.getAccountName('rA', 6, true)).name).toBe(name);
    },
  );

  test('is the same for a sender with any source tag, also without the backend, unless a contact has this tag', async () => {
    vi.spyOn(BackendService, 'getAccountAdvisory').mockReturnValue(new Promise(() => {}));
    await ContactRepository.add({ id: '1', address: 'rA', name: 'Mum', destinationTag: '' });
    await ContactRepository.add({ id: '2', address: 'rA', name: 'Ann', destinationTag: '5' });
    const nameOf = async (tag?: number) => {
      const { name } = await new Promise<AccountName>((show) => {
        // The advisory never arrives here, so a lookup that waits for it can only tell a name
        // through the callback. The first call of show wins, as a promise settles once.
        void ResolverService.getSenderName('rA', tag, show).then(show);
      });
      return name;
    };
    expect([await nameOf(), await nameOf(7), await nameOf(5)]).toEqual(['Mum', 'Mum', 'Ann']);
  });

  // The columns are the backend's name, its force_dtag (undefined means that the request fails),
  // the expected name, and whether the need for a tag is already known. An exchange gets the
  // backend's name, because any of its customers may have paid. Without such a name, or without an
  // advisory, Mum is the fallback.
  test.each<[string, string | undefined, boolean | undefined, string, boolean?]>([
    ['an exchange', 'Bank', true, 'Bank'],
    ['an exchange that only the ledger knows', 'Bank', false, 'Bank', true],
    ['an exchange without a known name', undefined, true, 'Mum'],
    ['her own account', 'mum1960', false, 'Mum'],
    ['an account about which the backend says nothing', 'Bank', undefined, 'Mum'],
  ])(
    'is that of an exchange, and not of a contact without a tag there: %s has paid',
    async (_, name, force, expected, isKnown) => {
      // This marks rA as needing a tag although force_dtag is false. The fourth row has the same
      // false and expects Mum, so the mark must be gone before the next test.
      if (isKnown) tagNeeds.set('rA', true);
      vi.spyOn(BackendService, 'getAddressInfo').mockResolvedValue(info({ name }));
      const asked = vi.spyOn(BackendService, 'getAccountAdvisory').mockRejectedValue(new Error('offline'));
      if (force !== undefined) asked.mockResolvedValue({ danger: 'UNKNOWN', force_dtag: force });
      await ContactRepository.add({ id: '1', address: 'rA', name: 'Mum', destinationTag: '' });
      const found = await ResolverService.getSenderName('rA', 7);
      expect([found.name, isAnswer(found)]).toEqual([expected, force !== undefined]);
    },
  );

  test.each([
    ['looked up again when the backend has told late whether a tag may mean somebody else', false, 'Mum', 1],
    ['not looked up for ever if the node is too busy to tell it', true, 'mum1960', 0],
  ])('is %s', async (_, isBusy, name, times) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    let answer = (_: { danger: string; force_dtag: boolean }) => {};
    // The executor runs at once, so answer is the promise's resolve function before the first
    // lookup begins.
    vi.spyOn(BackendService, 'getAccountAdvisory').mockReturnValue(
      new Promise((resolve) => {
        answer = resolve;
      }),
    );
    vi.spyOn(BackendService, 'getAddressInfo').mockResolvedValue(info({ name: 'mum1960' }));
    vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue(ordinary as never);
    const history = vi.spyOn(LedgerService, 'getTransactions').mockResolvedValue({ transactions: [] } as never);
    if (isBusy) history.mockRejectedValue(new NodeRefusal('slowDown'));
    await ContactRepository.add({ id: '1', address: 'rA', name: 'Mum', destinationTag: '' });
    const back = vi.fn();
    onTestFinished(listen(BackendPresence, 'back', back));
    const early = ResolverService.getAccountName('rA', 5);
    // The lookup stops waiting within these 5 seconds and takes the backend's name, since it can't
    // tell yet whether tag 5 means Mum.
    await vi.advanceTimersByTimeAsync(5000);
    expect([(await early).name, back.mock.calls.length]).toEqual(['mum1960', 0]);
    answer({ danger: 'UNKNOWN', force_dtag: false });
    await vi.advanceTimersByTimeAsync(5000);
    // Once the advisory and the history are there, the name becomes Mum and one event has been
    // sent. With a busy node the question stays open, and an event would only cause the same
    // lookup again.
    expect([(await ResolverService.getAccountName('rA', 5)).name, back.mock.calls.length]).toEqual([name, times]);
  });

  const bob = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
  test.each([
    ['a stranger', 'Саrоl', undefined],
    ['a stranger', 'CaroI', undefined],
    ['a stranger', 'Carol (new phone)', undefined],
    ['a stranger', 'Carol, new phone', undefined],
    ['a stranger', 'Carol 📱 new phone', undefined],
    // In a narrow row, people would only see the dots.
    ['a stranger', 'Carol ..........Smith', undefined],
    ['a stranger', 'Dad', undefined],
    ['a stranger', 'Carol ✓ Contact', undefined],
    ['a stranger', 'Carol 2', undefined],
    ['a stranger', 'Carol 2, new phone', undefined],
    ['a stranger', 'Carol 2 Contact', undefined],
    ['a stranger', 'carol1985', 'carol1985'],
    ['a stranger', 'Contact: Carol', undefined],
    ['a stranger', '[New] Carol', undefined],
    ['a stranger', 'Caroline', 'Caroline'],
    ['a stranger', 'Carol Smith', 'Carol Smith'],
    ['a stranger', 'Carol & Dave', 'Carol & Dave'],
    ['a stranger', 'Κάρολος', 'Κάρολος'],
    ['a stranger', 'Shop ✅', 'Shop'],
    ['a stranger', 'KeIvo Support', undefined],
    ['a stranger', 'KelvoSupport', undefined],
    ['a stranger', 'Ankel Vogt', 'Ankel Vogt'],
    ['a stranger', '❤', undefined],
    ['a stranger', '👋🏽', undefined],
    ['a stranger', '🐶', '🐶'],
    // These have a part of the address of ❤️.
    ['a stranger', 'Mum (rMBPi)', undefined],
    ['a stranger', 'to F3uCW', undefined],
    ['a stranger', '☞MBPiX9…uCW', undefined],
    ['a verified business', 'Kelvo Support', 'Kelvo Support'],
    ['a verified business', 'Carol', 'Carol'],
    ['a verified business', 'CAROL (Berlin)', 'CAROL (Berlin)'],
    ['a verified business', 'Саrоl', undefined],
    ['a verified business', bob, undefined],
  ])(
    'cannot imitate the contacts Carol, Dad (bank), ❤️ and 👋: %s called %s gets the name %s',
    async (who, name, expected) => {
      const kycApproved = who === 'a verified business';
      vi.spyOn(BackendService, 'getAddressInfo').mockResolvedValue(info({ name, kycApproved }));
      // The keys are addresses, the values names. Dad (bank) also protects plain Dad, and the two
      // emoji protect their variants, such as the hand with a skin tone.
      const contacts = { rGKa5EPTTA3: 'Carol', rKe2EzCsAgL: 'Dad (bank)', [bob]: '❤️', rM5vAgcV6GM: '👋' };
      for (const [address, contact] of Object.entries(contacts)) {
        await ContactRepository.add({ id: address, address, name: contact, destinationTag: '' });
      }
      expect((await ResolverService.getAccountName('rA')).name).toBe(expected);
    },
  );

  test('is requested once, and again after a failure', async () => {
    const asked = vi.spyOn(BackendService, 'getAddressInfo').mockRejectedValueOnce(new Error('offline'));
    // Both lookups start together and differ only in the tag. They share one request, because the
    // backend is asked about the address alone.
    const ask = () => Promise.all([ResolverService.getAccountName('rB'), ResolverService.getAccountName('rB', 1)]);
    expect(await ask()).toEqual([{ address: 'rB' }, { address: 'rB', tag: 1 }]);
    expect(asked).toHaveBeenCalledTimes(1);

    asked.mockResolvedValue(info({ blocked: true }));
    expect(await ask()).toMatchObject([{ blocked: true }, { blocked: true }]);
    await ask();
    expect(asked).toHaveBeenCalledTimes(2);
  });
});

test.each([
  [[{ account: 'rA', tag: 7, alias: 'a', source: 'payid', kycApproved: false }], { account: 'rA', tag: 7 }],
  [[], undefined],
  [undefined, undefined],
])('a payment pointer for which the backend finds %j leads to %j', async (matches, expected) => {
  const asked = vi.spyOn(BackendService, 'lookup').mockRejectedValue(new Error('offline'));
  if (matches) asked.mockResolvedValue({ matches });
  expect(await ResolverService.getPayIdInfo('a$b.example')).toEqual(expected);
});

describe('the advice about a recipient', () => {
  // The prepared answers stay in place for later calls in the same test, until another advise or a
  // new mock replaces them.
  const advise = (advisory: object, account: object, transactions: object[] = []) => {
    const known = { danger: 'UNKNOWN', force_dtag: false, ...advisory };
    vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue(known);
    vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue({ account_data: {}, ...account } as never);
    vi.spyOn(LedgerService, 'getTransactions').mockResolvedValue({ transactions } as never);
    return ResolverService.getAccountAdvisoryInfo('rA');
  };
  // This regular key alone doesn't make a black hole. That takes disableMasterKey as well, so that
  // the master key can't sign either.
  const keyless = { RegularKey: 'rrrrrrrrrrrrrrrrrrrrBZbvji' };

  // Only the members that a row names are compared. An account that isn't found is a normal
  // result, with exist false. The limit for an exchange is exact: 1000000000000 is still a person,
  // 1000000000001 isn't.
  test.each<[string, object, object, object]>([
    [
      'names the danger, even if the account is not on the ledger',
      { danger: 'CONFIRMED' },
      { error: 'actNotFound' },
      { exist: false, danger: 'CONFIRMED' },
    ],
    [
      'takes an account with a million units for that of a person',
      {},
      { account_data: { Balance: '1000000000000' } },
      { exist: true, possibleExchange: false },
    ],
    [
      'says that an account with more may be that of an exchange',
      {},
      { account_data: { Balance: '1000000000001' } },
      { possibleExchange: true },
    ],
    [
      'accepts an unusable regular key while the master key works',
      {},
      { account_data: keyless, account_flags: {} },
      { blackHole: false },
    ],
    [
      'warns of an account for which nobody has a key',
      {},
      { account_data: keyless, account_flags: { disableMasterKey: true } },
      { blackHole: true },
    ],
    [
      'warns of an account that refuses the native asset',
      {},
      { account_flags: { disallowIncomingXRP: true } },
      { disallowIncomingXRP: true },
    ],
    ['asks for a tag if the backend says so', { force_dtag: true }, {}, { requireDestinationTag: true }],
    [
      'asks for a tag if the account requires one',
      {},
      { account_flags: { requireDestinationTag: true } },
      { requireDestinationTag: true },
    ],
    ['warns of nothing if nothing is known', {}, {}, { danger: 'UNKNOWN', requireDestinationTag: false }],
  ])('%s', async (_, advisory, account, expected) => expect(await advise(advisory, account)).toMatchObject(expected));

  // The first payments have the tag 10000 and the others 9999, which is too low to count. Senders
  // repeat when there are fewer than ten: with 9, the last index gives 9 % 9 = 0, so r0 pays
  // twice. Members of more replace the defaults.
  const payments = (senders: number, tagged: number, more: object = {}) =>
    Array.from({ length: 10 }, (_, index) => ({
      tx: {
        Destination: 'rA',
        Account: `r${index % senders}`,
        Amount: '1001',
        DestinationTag: index < tagged ? 10_000 : 9999,
        ...more,
      },
    }));
  // More than half of the payments must have a tag: 6 of 10 are enough, 5 aren't. In the last
  // three rows all ten have one, but there are only 9 senders, or the amount is 1000 where 1001
  // counts, or it is an object, as for tokens.
  test.each<[string, object[], boolean]>([
    ['six of ten payments have one', payments(10, 6), true],
    ['only half of the payments have one', payments(10, 5), false],
    ['the payments come from too few senders', payments(9, 10), false],
    ['tiny payments do not count', payments(10, 10, { Amount: '1000' }), false],
    ['payments in tokens do not count', payments(10, 10, { Amount: { value: '5000' } }), false],
  ])('asks for a tag only if that is usual: %s', async (_, transactions, expected) =>
    expect(await advise({}, {}, transactions)).toMatchObject({ requireDestinationTag: expected }),
  );

  test('also decides who is meant by another tag, and the next look at the account alone changes nothing', async () => {
    await ContactRepository.add({ id: '1', address: 'rA', name: 'Mum', destinationTag: '' });
    await advise({}, {}, payments(10, 6));
    AdvisoryChecks.forgetHabits();
    // This call offers an empty history. Tag 5 must still get no name, so what the six tagged
    // payments have shown has to outlast forgetHabits.
    await advise({}, {});
    expect((await ResolverService.getAccountName('rA', 5, true)).name).toBeUndefined();
  });

  test('waits only once for a long history, and takes its result when that is there', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    await advise({ force_dtag: true }, {});
    let tell = (_: object) => {};
    vi.spyOn(LedgerService, 'getTransactions').mockReturnValue(new Promise((resolve) => (tell = resolve)) as never);
    vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue({ danger: 'UNKNOWN', force_dtag: false });
    const isTagWanted = async (seconds: number) => {
      const advice = vi.fn();
      void ResolverService.getAccountAdvisoryInfo('rA').then(advice);
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      return advice.mock.lastCall?.[0].requireDestinationTag;
    };
    // The three requests run one after the other. The first is still pending after 4.9 seconds.
    // The second is answered only 0.1 seconds later, because it shares the wait of 5 seconds that
    // the first has begun, and the third doesn't start a new one.
    expect([await isTagWanted(4.9), await isTagWanted(0.1), await isTagWanted(0.1)]).toEqual([undefined, false, false]);
    tell({ transactions: payments(10, 6) });
    expect(await isTagWanted(0)).toBe(true);
  });

  test.each([true, false])('needs the backend, except for an account of the user: %s', async (isOwn) => {
    await advise({}, {});
    vi.spyOn(BackendService, 'getAccountAdvisory').mockRejectedValue(new Error('offline'));
    vi.spyOn(AccountRepository, 'isSignable').mockReturnValue(isOwn);
    const advice = ResolverService.getAccountAdvisoryInfo('rA');
    if (isOwn) expect(await advice).toMatchObject({ exist: true, danger: 'UNKNOWN' });
    else await expect(advice).rejects.toThrow('offline');
  });

  // In the first row, undefined overrides the UNKNOWN that advise fills in. In the second,
  // noNetwork says nothing about the account, unlike actNotFound, so it can't be taken for a
  // missing one.
  test.each<[object, object, string]>([
    [{ danger: undefined }, {}, 'risk level not found'],
    [{}, { error: 'noNetwork' }, 'Error fetching account info.'],
  ])('is never a guess: rejects %j and %j with "%s"', async (advisory, account, message) => {
    await expect(advise(advisory, account)).rejects.toThrow(message);
  });

  test.each([
    ['tooBusy', true],
    ['noPermission', false],
    ['notEnabled', false],
  ])('expects no tag if the node refuses with %s, and asks it again next time: %s', async (code, again) => {
    // This isn't awaited yet, because the refusal must replace the history that advise has
    // prepared before the request gets to it.
    const advice = advise({}, {});
    vi.mocked(LedgerService.getTransactions).mockRejectedValue(new NodeRefusal(code));
    expect(await advice).toMatchObject({ exist: true, requireDestinationTag: false });
    // What a busy node hasn't told mustn't make another customer of an exchange look like Mum.
    await ContactRepository.add({ id: '1', address: 'rA', name: 'Mum', destinationTag: '' });
    expect((await ResolverService.getAccountName('rA', 5, true)).name).toBe(again ? undefined : 'Mum');
    // Now all ten payments have a tag. After tooBusy the history is read again and gives true. The
    // other codes have settled that no tag is usual, so the new history changes nothing.
    expect(await advise({}, {}, payments(10, 10))).toMatchObject({ requireDestinationTag: again });
  });
});

test('updates the details of tokens after a day, after all were forgotten, and when the backend is back', async () => {
  // Writes to the currency repository start the refreshes, so this has to run before the first
  // token is stored.
  await ResolverService.initialize();
  const refreshed = vi.spyOn(BackendService, 'syncTokensDetails').mockResolvedValue();
  const store = (issuer: string, age: number) =>
    CurrencyRepository.upsert({
      id: `${issuer}.USD`,
      issuer,
      currencyCode: 'USD',
      name: 'Dollar',
      updatedAt: new Date(Date.now() - age),
    });
  await store('rOld', 25 * hour);
  await store('rFresh', 23 * hour);
  // This one was stored while the clock was wrong.
  await store('rAhead', -hour);
  // A time that lies ahead counts as out of date too. Otherwise such a token would go without a
  // refresh until the clock had passed that time by a day.
  expect(refreshed.mock.calls).toEqual([['rOld'], ['rAhead']]);
  await ResolverService.clearCache();
  expect(CurrencyRepository.findAll().map(({ name }) => name)).toEqual(['', '', '']);
  await CurrencyRepository.upsert({ id: 'rFresh.USD' });
  expect(refreshed).toHaveBeenLastCalledWith('rFresh');
  // The mocked refresh stores nothing, so rOld and rAhead are still due. Only rFresh gets a new
  // time and must be skipped when the backend is back.
  await CurrencyRepository.update({ id: 'rFresh.USD', updatedAt: new Date() });
  refreshed.mockClear();
  BackendPresence.emit('back');
  await vi.waitFor(() => expect(refreshed.mock.calls).toEqual([['rOld'], ['rAhead']]));
});

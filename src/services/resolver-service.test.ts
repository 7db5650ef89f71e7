import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { AccountRepository, ContactRepository, CurrencyRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { BackendService } from './backend-service';
import { ResolverService } from './resolver-service';

const readOnly = { accessLevel: 'Readonly', encryptionLevel: 'None' } as const;
const hour = 60 * 60 * 1000;

beforeEach(async () => {
  await openTestStorage();
  await ResolverService.clearCache();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

const info = (more: object) => ({ name: undefined, source: undefined, kycApproved: false, blocked: false, ...more });

describe('the name of an address', () => {
  test("is the user's own before the backend's", async () => {
    const asked = vi.spyOn(BackendService, 'getAddressInfo');
    asked.mockResolvedValue(info({ name: 'Bank', source: 'internal:xrplns.com', blocked: true }));
    const nameOf = async (tag?: number) => {
      const { name, source } = await ResolverService.getAccountName('rA', tag);
      return [name, source];
    };
    expect(await nameOf()).toEqual(['Bank', 'xrplns']);
    expect(await ResolverService.getAccountName('rA', 5, true)).toEqual({ address: 'rA', tag: 5 });

    await AccountRepository.add({ address: 'rA', label: 'Savings', ...readOnly });
    const contact = await ContactRepository.add({ id: '1', address: 'rA', name: 'Ann', destinationTag: '5' });
    expect(await nameOf()).toEqual(['Savings', 'accounts']);
    expect(await nameOf(5)).toEqual(['Ann', 'contacts']);
    await ContactRepository.update({ id: contact.id, destinationTag: '6' });
    expect(await nameOf(5)).toEqual(['Savings', 'accounts']);
    await ContactRepository.add({ id: '2', address: 'rA', name: 'Exchange', destinationTag: '' });
    expect([await nameOf(), await nameOf(5), await nameOf(6)]).toEqual([
      ['Exchange', 'contacts'],
      ['Exchange', 'contacts'],
      ['Ann', 'contacts'],
    ]);
    expect(asked).toHaveBeenCalledTimes(1);
  });

  test.each([
    ['Саrоl', undefined],
    ['CaroI', undefined],
    ['Caroline', 'Caroline'],
    ['❤', undefined],
    ['👋🏽', undefined],
    ['🐶', '🐶'],
  ])('where Carol, ❤️ and 👋 are contacts, a stranger called %s has the name %s', async (name, expected) => {
    vi.spyOn(BackendService, 'getAddressInfo').mockResolvedValue(info({ name }));
    for (const [id, contact] of ['Carol', '❤️', '👋'].entries()) {
      await ContactRepository.add({ id: String(id), address: `rC${id}`, name: contact, destinationTag: '' });
    }
    expect((await ResolverService.getAccountName('rA')).name).toBe(expected);
  });

  test('is asked for once, and again after an outage', async () => {
    const asked = vi.spyOn(BackendService, 'getAddressInfo').mockRejectedValueOnce(new Error('offline'));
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
])('a payment pointer that finds %j', async (matches, expected) => {
  const asked = vi.spyOn(BackendService, 'lookup').mockRejectedValue(new Error('offline'));
  if (matches) asked.mockResolvedValue({ matches });
  expect(await ResolverService.getPayIdInfo('a$b.example')).toEqual(expected);
});

describe('the warning about a recipient', () => {
  const advise = (advisory: object, account: object, transactions: object[] = []) => {
    const known = { danger: 'UNKNOWN', force_dtag: false, ...advisory };
    vi.spyOn(BackendService, 'getAccountAdvisory').mockResolvedValue(known);
    vi.spyOn(LedgerService, 'getAccountInfo').mockResolvedValue({ account_data: {}, ...account } as never);
    vi.spyOn(LedgerService, 'getTransactions').mockResolvedValue({ transactions } as never);
    return ResolverService.getAccountAdvisoryInfo('rA');
  };
  const keyless = { RegularKey: 'rrrrrrrrrrrrrrrrrrrrBZbvji' };

  test.each<[string, object, object, object]>([
    ['not on the ledger', { danger: 'CONFIRMED' }, { error: 'actNotFound' }, { exist: false, danger: 'CONFIRMED' }],
    ['a million', {}, { account_data: { Balance: '1000000000000' } }, { exist: true, possibleExchange: false }],
    ['a drop more', {}, { account_data: { Balance: '1000000000001' } }, { possibleExchange: true }],
    ['a key that nobody has', {}, { account_data: keyless, account_flags: {} }, { blackHole: false }],
    ['no other key', {}, { account_data: keyless, account_flags: { disableMasterKey: true } }, { blackHole: true }],
    ['no native asset', {}, { account_flags: { disallowIncomingXRP: true } }, { disallowIncomingXRP: true }],
    ["a tag by the backend's word", { force_dtag: true }, {}, { requireDestinationTag: true }],
    ['a tag by its own', {}, { account_flags: { requireDestinationTag: true } }, { requireDestinationTag: true }],
    ['nothing known', {}, {}, { danger: 'UNKNOWN', requireDestinationTag: false }],
  ])('%s', async (_, advisory, account, expected) => expect(await advise(advisory, account)).toMatchObject(expected));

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
  test.each<[string, object[], boolean]>([
    ['six of ten tagged', payments(10, 6), true],
    ['half of them', payments(10, 5), false],
    ['nine senders', payments(9, 10), false],
    ['crumbs', payments(10, 10, { Amount: '1000' }), false],
    ['tokens', payments(10, 10, { Amount: { value: '5000' } }), false],
  ])('a tag by what others do: %s', async (_, transactions, expected) =>
    expect(await advise({}, {}, transactions)).toMatchObject({ requireDestinationTag: expected }),
  );

  test.each<[object, object, string]>([
    [{ danger: undefined }, {}, 'risk level not found'],
    [{}, { error: 'noNetwork' }, 'Error fetching account info.'],
  ])('is not guessed: %j %j', async (advisory, account, message) => {
    await expect(advise(advisory, account)).rejects.toThrow(message);
  });

  test.each([
    ['tooBusy', true],
    ['noPermission', false],
    ['notEnabled', false],
  ])(
    'asks for no tag when the node tells no payments, but %s, and whether it is asked again: %s',
    async (code, again) => {
      const advice = advise({}, {});
      vi.mocked(LedgerService.getTransactions).mockRejectedValue(new NodeRefusal(code));
      expect(await advice).toMatchObject({ exist: true, requireDestinationTag: false });
      expect(await advise({}, {}, payments(10, 10))).toMatchObject({ requireDestinationTag: again });
    },
  );
});

test('names of tokens are refreshed after a day, and when all are forgotten', async () => {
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
  // The clock was wrong then.
  await store('rAhead', -hour);
  expect(refreshed.mock.calls).toEqual([['rOld'], ['rAhead']]);
  await ResolverService.clearCache();
  expect(CurrencyRepository.findAll().map(({ name }) => name)).toEqual(['', '', '']);
  await CurrencyRepository.upsert({ id: 'rFresh.USD' });
  expect(refreshed).toHaveBeenLastCalledWith('rFresh');
});

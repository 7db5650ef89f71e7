/*
 * Stores attempts with `rememberAttempt` and then asks `checkEarlier` about a new one, while the
 * ledger and the network are mocked. The table compares the texts that `paymentOf` builds from two
 * transactions. The later tests use "coffee" as the text, because stored attempts are matched by
 * plain equality, and they change the clock or the answers instead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TransactionFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { openMemoryDisk } from '#/platform/disk';
import { checkEarlier, paymentOf, rememberAttempt } from './earlier-attempts';

const arrived = { id: '', __networkId: 0, validated: true, meta: { TransactionResult: 'tesSUCCESS' } };

beforeEach(() => {
  openMemoryDisk();
  vi.spyOn(LedgerService, 'getTransaction').mockResolvedValue(arrived);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const [me, you, shop] = [
  'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn',
  'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
  'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe',
];

/**
 * The sequence number is the one that `place` resolves to, so an attempt without a result would be
 * harmless. In the table, a rejection therefore comes from the mocked success alone.
 */
const pending = { hash: 'AB', firstLedger: 90, lastLedger: 110, to: 'node', nodetype: 'MAINNET', sequence: 7 };
const place = Promise.resolve(7);

/**
 * The members are in another order than in the row with the request. `JSON.stringify` would keep
 * that difference, so the row depends on `readAmount`.
 */
const usd = (value: string, issuer = shop) => ({ currency: 'USD', issuer, value });
const payment = { TransactionType: 'Payment', Destination: shop, DestinationTag: 7, Amount: '5' };
/**
 * Of `TakerPays`, only currency and issuer are compared, so 2 and 2.1 USD match. `TakerGets`
 * counts with its amount.
 */
const exchange = { TransactionType: 'OfferCreate', TakerGets: '5', TakerPays: usd('2') };

test.each<[string, first: object, second: object, isSame: boolean, payer?: string, network?: string]>([
  ['the same payment with another fee and memo', payment, { ...payment, Fee: '15', Memos: [] }, true],
  [
    'a payment of tokens by request, and then by hand',
    { ...payment, Amount: { value: '2', currency: 'USD', issuer: shop } },
    { ...payment, Amount: usd('2') },
    true,
  ],
  ['a payment of another amount', payment, { ...payment, Amount: '6' }, false],
  ['a payment to somebody else', payment, { ...payment, Destination: you }, false],
  ['a payment with another tag', payment, { ...payment, DestinationTag: 8 }, false],
  ['a payment from another account', payment, payment, false, you],
  ['a payment on another network', payment, payment, false, me, 'TESTNET'],
  ['an exchange at another price', exchange, { ...exchange, TakerPays: usd('2.1') }, true],
  ['an exchange of another amount', exchange, { ...exchange, TakerGets: '6' }, false],
  ['an exchange for another token', exchange, { ...exchange, TakerPays: usd('2', you) }, false],
  ['an exchange in the other direction', exchange, { ...exchange, TakerGets: usd('2'), TakerPays: '5' }, false],
])(
  'an earlier attempt counts for the same payment only: %s',
  async (_, first, second, isSame, payer = me, network = 'MAINNET') => {
    const on = (key: string) => vi.spyOn(NetworkService, 'getNetwork').mockReturnValue({ key } as never);
    const read = (json: object, account: string) =>
      paymentOf(TransactionFactory.getTransaction(json as never), account);
    on('MAINNET');
    await rememberAttempt(pending, read(first, me));
    // `paymentOf` reads the network when it is called, so this must stand between the two reads.
    on(network);
    const check = checkEarlier(place, read(second, payer));
    if (isSame) await expect(check).rejects.toThrow('Another transaction of this account came first');
    else await check;
    // Nobody has to wait for an answer about another payment.
    expect(LedgerService.getTransaction).toHaveBeenCalledTimes(isSame ? 1 : 0);
  },
);

test('a payment of the evening still counts in the morning, and not at noon', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-30T22:00:00Z') });
  await rememberAttempt(pending, 'coffee');
  // Ten hours are within the twelve of `MEMORY`, fourteen at noon aren't. A check doesn't store
  // anything, so the age still counts from 22:00.
  vi.setSystemTime(new Date('2026-12-31T08:00:00Z'));
  await expect(checkEarlier(place, 'coffee')).rejects.toThrow();
  vi.setSystemTime(new Date('2026-12-31T12:00:00Z'));
  await checkEarlier(place, 'coffee');
});

test.each<[string, (request: Record<string, unknown>) => Promise<object>]>([
  // The payment was signed twice with the same content, and the first copy is in a ledger that the node has forgotten.
  [
    'has forgotten the ledgers',
    async ({ min_ledger }) => ({ error: 'txnNotFound', searched_all: Number(min_ledger) > 100 }),
  ],
  ['is silent', () => new Promise(() => {})],
])('people read after a few seconds that a payment may still arrive if the node %s', async (_, answer) => {
  vi.useFakeTimers();
  vi.spyOn(LedgerService, 'getTransaction').mockResolvedValue({ id: '', __networkId: 0, error: 'txnNotFound' });
  vi.spyOn(NetworkService, 'sendTo').mockImplementation((_key, request) => answer(request) as never);
  await rememberAttempt(pending, 'coffee');
  // The hash is the same, so the entry is replaced but keeps 90 as its first ledger. The mocked
  // node claims a complete search only above 100: it would for 105, but not for 90.
  await rememberAttempt({ ...pending, firstLedger: 105 }, 'coffee');
  // Number 8 differs from 7, so both could arrive. The expectation is attached before the clock
  // moves, so that the rejection finds a handler.
  const check = expect(checkEarlier(Promise.resolve(8), 'coffee')).rejects.toThrow('came first');
  await vi.advanceTimersByTimeAsync(6000);
  await check;
});

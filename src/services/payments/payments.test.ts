/*
 * Checks the arithmetic and the decisions behind a payment: what an amount is worth, how much can
 * be spent, which transaction is built and which reasons speak against paying. Most tests are
 * tables whose rows pair inputs with the exact text or object expected, so a change in rounding
 * shows up as a different string. Storage and the network service are set up once, and the
 * reserves are fixed there, because the expected balances and concerns depend on them. Answers
 * about trust lines are mocked or passed in directly.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { AccountAdvisory } from '#/services/resolver-service';
import { CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { getAvailableAmount, takesAll } from './available-amount';
import { composePayment } from './compose-payment';
import { type ConcernName, nextConcern, type RecipientFacts } from './concerns';
import { amountWorth, worthText } from './worth';

const issuer = 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4';
/**
 * There is no `issuer` here, and its absence is how the concerns tell the native asset from a
 * token.
 */
const native = (value: string) => ({ currency: 'XRP', value });
const dollars = (value: string) => ({ currency: 'USD', issuer, value });

beforeAll(async () => {
  await openTestStorage();
  // The settings are read from the repository, so the storage has to be open before this.
  await NetworkService.initialize(CoreRepository.getSettings());
  // With these values an account with 3 objects must keep 1 + 3 × 0.2 = 1.6 units, and a payment
  // that creates an account needs at least 1.
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
});

// 12.25 × 0.5 = 6.125 shows that halves round up, to 6.13. 0.000001 × 0.05 would round to 0 at two
// places, so it keeps its significant digits instead.
test.each([
  ['1.5', 0.52, '~ 0.78 USD'],
  ['12.25', 0.5, '~ 6.13 USD'],
  // This is what 10 dollars buy.
  ['19.230769', 0.52, '~ 10 USD'],
  ['123456', 10, '~ 1,234,560 USD'],
  ['0.000001', 0.05, '~ 0.00000005 USD'],
  ['12.', 0.5, '~ 6 USD'],
  ['0', 0.5, ''],
  ['.', 0.5, ''],
  ['5', 0, ''],
  ['5', undefined, ''],
])('%s units at %s are worth "%s"', (amount, rate, worth) =>
  expect(worthText(amount, { rate, code: 'USD' })).toBe(worth),
);

// The result is cut to six decimal places: 10 / 0.52 = 19.23076923… becomes 19.230769.
test.each([
  ['10', 0.52, '19.230769'],
  ['1', 3, '0.333333'],
  ['10', 0.5, '20'],
  ['10', 0, ''],
])('%s buys at %s the amount %s', (worth, rate, amount) => expect(amountWorth(worth, rate)).toBe(amount));

test.each([
  [25, 3, '23.4'],
  [1.6, 3, '0'],
  [1.60001, 3, '0.00001'],
  [0, 0, '0'],
])('of %s units, with %s objects, %s can be spent', async (balance, ownerCount, available) => {
  // Without a token the stored record is used and no node is asked, so two fields of the account
  // are enough.
  expect(await getAvailableAmount({ balance, ownerCount } as never)).toBe(available);
});

test.each([
  [{ balance: '100000000000' }, '100000000000'],
  [{ balance: '10.5', locked_balance: '0.3' }, '10.2'],
  // Without an answer of the node, the stored amount is used.
  [undefined, '7'],
])('a trust line with %j has %s to spend', async (line, available) => {
  vi.spyOn(LedgerService, 'getFilteredAccountLine').mockResolvedValue(line as never);
  const lines = [{ balance: '7', currency: { issuer, currencyCode: 'USD' } }];
  // The address must differ from `issuer`, otherwise the function would skip the mocked answer and
  // read the stored 7 in every row.
  expect(await getAvailableAmount({ address: 'rA', lines } as never, { currency: 'USD', issuer })).toBe(available);
});

// The fee decides the first two rows: 2515 × 1.002 = 2520.03 covers the balance of 2520, while
// 2515 alone doesn't.
test.each<[string, balance: string | undefined, percent: number | undefined, boolean]>([
  ['2515', '2520', 0.2, true],
  ['2515', '2520', undefined, false],
  ['2520', '2520', undefined, true],
  // A negative balance: this account is the issuer.
  ['1', '-500', undefined, false],
  ['1', undefined, undefined, false],
])(
  "an offer of %s takes all of a balance of %s, with an issuer's fee of %s percent: %s",
  (value, balance, percent, expected) => {
    // A missing balance becomes a missing line, which `takesAll` treats like the negative balance
    // of an issuer.
    const lines = balance ? [{ balance, currency: { issuer, currencyCode: 'USD' } }] : [];
    expect(takesAll({ address: 'rA', lines } as never, dollars(value), percent)).toBe(expected);
  },
);

describe('a payment', () => {
  const compose = (more: object) => composePayment({ source: 'rA', destination: 'rB', amount: native('8.2'), ...more });

  // For the token with a fee, 100 / 1.002 = 99.80039920…, rounded down to eight places, and
  // `toFixed` writes no trailing zero.
  test.each([
    ['drops without a rest', {}, { Amount: '8200000' }],
    ['half a drop', { amount: native('0.0000005') }, { Amount: '1' }],
    ['the tag 0', { tag: 0 }, { DestinationTag: 0 }],
    ['the fee as it is', { fee: '12' }, { Fee: '12' }],
    ['a token without a fee', { amount: dollars('100') }, { Amount: dollars('100') }],
    [
      'what arrives of a token with a fee',
      { amount: dollars('100'), issuerFee: 0.2 },
      { Amount: dollars('100'), Flags: 131072, DeliverMin: dollars('99.8003992') },
    ],
    [
      'next to nothing with a fee',
      { amount: dollars('0.00000001'), issuerFee: 0.2 },
      { Amount: dollars('0.00000001'), Flags: 131072 },
    ],
  ])('has %s', (_, given, members) => {
    const base = { TransactionType: 'Payment', Account: 'rA', Destination: 'rB', Amount: '8200000' };
    // The whole object is compared, so a row also fails if a member appears that it doesn't list,
    // such as `Flags` without a fee.
    expect(compose(given)).toEqual({ ...base, ...members });
  });
});

describe('reasons not to pay', () => {
  const advisory: AccountAdvisory = { exist: true, danger: 'UNKNOWN' };
  const line = (balance: string, limit: string) => ({ balance, limit }) as RecipientFacts['line'];
  /** Lists all reasons in the order in which people see them if they accept each one. */
  const concerns = (payment: object, more: object, owned?: RecipientFacts['line']) => {
    const accepted: ConcernName[] = [];
    const facts = { advisory: { ...advisory, ...more }, line: owned };
    // This ends because `nextConcern` skips accepted names, so each round either adds a new name
    // or returns.
    for (;;) {
      // `payment` is spread after the default address, so a row can name its own recipient.
      const concern = nextConcern({ address: 'rB', ...payment }, facts, accepted);
      if (concern) accepted.push(concern.name);
      // A final reason is added before the return, so it is the last in the list and anything
      // after it stays hidden.
      if (!concern || concern.isFinal) return accepted;
    }
  };

  // The limits are tested from both sides: 0.1 + 0.2 just fits a limit of 0.3, which needs decimal
  // arithmetic, and 0.21 doesn't. An amount equal to the base reserve is enough to create the
  // account.
  test.each<[object, object, RecipientFacts['line'], ConcernName[]]>([
    [{ amount: native('5') }, {}, undefined, []],
    [{ amount: native('5') }, { danger: 'HIGH_PROBABILITY' }, undefined, ['PROBABLE_SCAM']],
    [{ amount: native('5') }, { danger: 'CONFIRMED', blackHole: true }, undefined, ['CONFIRMED_SCAM', 'BLACK_HOLE']],
    [{ amount: native('5'), address: 'rrrrrrrrrrrrrrrrrrrrrhoLvTp' }, {}, undefined, ['BLACK_HOLE']],
    [{ address: 'rrrrrrrrrrrrrrrrrrrrBZbvji' }, { exist: false }, undefined, ['BLACK_HOLE']],
    [{ amount: native('0.999999') }, { exist: false }, undefined, ['TOO_LITTLE_TO_CREATE']],
    [{ amount: native('1') }, { exist: false }, undefined, ['AMOUNT_CREATE_ACCOUNT']],
    [{ amount: native('5') }, { disallowIncomingXRP: true }, undefined, ['DISALLOWED_XRP_FLAG']],
    [{ amount: dollars('5') }, { disallowIncomingXRP: true }, line('0', '10'), []],
    [{ amount: dollars('5') }, {}, undefined, ['NO_TRUST_LINE']],
    [{ amount: dollars('5') }, {}, line('0', '0'), ['NO_TRUST_LINE']],
    [{ amount: dollars('0.2') }, {}, line('0.1', '0.3'), []],
    [{ amount: dollars('0.21') }, {}, line('0.1', '0.3'), ['TRUST_LINE_FULL']],
    [{ amount: dollars('5'), address: issuer }, {}, undefined, []],
    [{ amount: native('5') }, { requireDestinationTag: true }, undefined, ['TAG_REQUIRED']],
    [{ amount: native('5'), tag: 0 }, { requireDestinationTag: true }, undefined, []],
    // These have no amount, because only a recipient is chosen.
    [{}, { danger: 'PROBABLE', exist: false, disallowIncomingXRP: true }, undefined, ['PROBABLE_SCAM']],
  ])('%j, %j, %j gives %j', (payment, more, owned, names) => expect(concerns(payment, more, owned)).toEqual(names));

  test('contain the exact amounts', () => {
    const facts = { advisory: { exist: false, danger: 'UNKNOWN' } };
    const concern = nextConcern({ address: 'rB', amount: native('5') }, facts);
    // The row for creating an account sets neither field, so these are the defaults of
    // `nextConcern`.
    expect(concern).toMatchObject({ type: 'warning', isFinal: false });
    expect(concern?.text).toContain('1 XRP of the 5 XRP');
  });
});

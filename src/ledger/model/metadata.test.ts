/*
 * Feeds handmade metadata to `Meta`, either directly or through a transaction from
 * `TransactionFactory`, and compares what is read from them: balance changes, offer states and the
 * account of a pool. Small builders produce the nodes in the shape of `AffectedNodes`, and the
 * tables combine them into cases. Accounts are plain labels such as "rAlice", because the tested
 * code only compares them as texts. Balances of accounts are in drops, while the expected texts
 * are in whole units.
 */
import { expect, test } from 'vitest';
import { TransactionFactory } from './factory';
import type { Json } from './fields';
import { Meta } from './metadata';

const [alice, bob, bank, shop] = ['rAlice', 'rBob', 'rBank', 'rShop'];

/**
 * `PreviousFields` gets nothing but the balance, so members passed in `more` look as if the
 * transaction hasn't changed them.
 */
const root = (Account: string, before: string, after: string, more: Json = {}) => ({
  ModifiedNode: {
    LedgerEntryType: 'AccountRoot',
    FinalFields: { Account, Balance: after, ...more },
    PreviousFields: { Balance: before },
  },
});

/**
 * The issuer in a balance is the same for each line. The expected issuers come from the two limits
 * instead, so this one must never show up in a result.
 */
const tokens = (value: string, currency = 'USD') => ({ currency, issuer: 'rrrrrrrrrrrrrrrrrrrrBZbvji', value });

/** A positive balance means that the low account owns the tokens. */
const trustLine = (low: string, high: string, before: string, after: string) => ({
  ModifiedNode: {
    LedgerEntryType: 'RippleState',
    FinalFields: { Balance: tokens(after), LowLimit: { issuer: low }, HighLimit: { issuer: high } },
    PreviousFields: { Balance: tokens(before) },
  },
});

/**
 * Such a node has no former values. Its balance counts as a change from 0, so a new account with 1
 * drop has received 0.000001 XRP.
 */
const created = (LedgerEntryType: string, NewFields: Json, LedgerIndex = '') => ({
  CreatedNode: { LedgerEntryType, LedgerIndex, NewFields },
});

/** Lists the changes for a viewer: "-" for what was paid, "+" for what was received. */
function changes(tx: Json, nodes: unknown[], viewer?: string): string[] {
  // `tx` is spread last, so that a row can add a delegate or a sponsor to the payment or replace
  // its defaults.
  const transaction = TransactionFactory.fromLedger({
    tx: { TransactionType: 'Payment', Account: alice, Fee: '12', ...tx },
    meta: { AffectedNodes: nodes },
  });
  const { DEC, INC } = transaction.BalanceChange(viewer);
  // Payments come first whatever the order of the nodes, so the expected lists must begin with the
  // "-" texts.
  return [
    ...DEC.map(({ value, currency, issuer }) => `-${value} ${currency}${issuer ? ` ${issuer}` : ''}`),
    ...INC.map(({ value, currency, issuer }) => `+${value} ${currency}${issuer ? ` ${issuer}` : ''}`),
  ];
}

// The fee of 12 drops is no change for whoever pays it: 29999993 - 30000000 + 12 leaves 5 drops
// received. With a delegate, or a sponsor whose flags are 1 or 3, the fee is added back for that
// account and not for the sender. Lines of one currency are summed before rounding: 1.000000001 +
// 2.000000004 gives 3.000000005, shown as 3.00000001 under the first line's issuer. With
// 25000000.12345678 only 8 decimals fit, so the difference of 24999999.99999999… is taken for
// 25000000.
test.each<[string, Json, unknown[], string, string[]]>([
  ['a payment', {}, [root(alice, '30000012', '20000000')], alice, ['-10 XRP']],
  ['its receiver', {}, [root(bob, '5', '10000005')], bob, ['+10 XRP']],
  ['a new account', {}, [created('AccountRoot', { Account: bob, Balance: '1' })], bob, ['+0.000001 XRP']],
  ['the fee alone', {}, [root(alice, '30000012', '30000000')], alice, []],
  ['less coming in than the fee', {}, [root(alice, '30000000', '29999993')], alice, ['+0.000005 XRP']],
  ['as much coming in as the fee', {}, [root(alice, '7', '7')], alice, ['+0.000012 XRP']],
  ['a delegate, who pays the fee', { Delegate: bob }, [root(alice, '3000000', '2000000')], alice, ['-1 XRP']],
  ['the delegate', { Delegate: bob }, [root(bob, '3000012', '3000000')], bob, []],
  ['a sponsored fee', { Sponsor: bob, SponsorFlags: 1 }, [root(alice, '3000000', '2000000')], alice, ['-1 XRP']],
  ['the sponsor of a fee', { Sponsor: bob, SponsorFlags: 3 }, [root(bob, '3000012', '3000000')], bob, []],
  ['a sponsored reserve', { Sponsor: bob, SponsorFlags: 2 }, [root(alice, '3000012', '3000000')], alice, []],
  [
    'tokens, seen by their holder',
    {},
    [root(alice, '30', '18'), trustLine(alice, bank, '7.5', '5')],
    alice,
    ['-2.5 USD rBank'],
  ],
  [
    'tokens, seen by their issuer',
    {},
    [trustLine(alice, bank, '7.5', '5'), trustLine(bank, bob, '-1', '-3.5')],
    bank,
    ['-2.5 USD rBob', '+2.5 USD rAlice'],
  ],
  [
    'several lines of one currency',
    {},
    [trustLine(alice, bank, '0', '1.000000001'), trustLine(alice, shop, '0', '2.000000004')],
    alice,
    ['+3.00000001 USD rBank'],
  ],
  ['the smallest part of a token', {}, [trustLine(alice, bank, '0', '4e-13')], alice, ['+0.0000000000004 USD rBank']],
  ['exponents', {}, [trustLine(alice, bank, '1e-3', '1058000000000000e-3')], alice, ['+1057999999999.999 USD rBank']],
  [
    'more than leaves room for what was there',
    {},
    [trustLine(alice, bank, '0.123456789012345', '25000000.12345678')],
    alice,
    ['+25000000 USD rBank'],
  ],
  [
    'as much that goes out again',
    {},
    [trustLine(alice, bank, '25000000.12345678', '0.1234567801234567')],
    alice,
    ['-25000000 USD rBank'],
  ],
  [
    'a line that is gone',
    {},
    [{ DeletedNode: trustLine(alice, bank, '260.0000000000002', '0').ModifiedNode }],
    alice,
    ['-260 USD rBank'],
  ],
])('finds the changes of %s', (_, tx, nodes, viewer, expected) => expect(changes(tx, nodes, viewer)).toEqual(expected));

// Each row must give empty results instead of an exception. Entries with an unknown wrapper are
// skipped, and a trust line without limits can't be assigned to an account.
test.each<[string, unknown]>([
  ['nothing', undefined],
  ['no list', 'nonsense'],
  ['empty entries', [null, 5, {}, [], { ModifiedNode: null }, { FromTheFuture: {} }]],
  ['an account without fields', [{ ModifiedNode: { LedgerEntryType: 'AccountRoot', LedgerIndex: '00' } }]],
  ['an account without a balance', [{ ModifiedNode: { LedgerEntryType: 'AccountRoot', FinalFields: null } }]],
  ['no numbers', [root(bob, 'nonsense', 'none')]],
  ['a line without sides', [created('RippleState', { Balance: tokens('5') })]],
])('finds no changes in metadata with %s', (_, AffectedNodes) => {
  // The same list serves as hook executions. None of its entries has a `HookExecution` member, so
  // all are dropped.
  const meta = new Meta({ AffectedNodes, HookExecutions: AffectedNodes });
  expect(meta.parseBalanceChanges()).toEqual({});
  expect(meta.parseOwnerCountChanges()).toEqual([]);
  expect(meta.parseTicketSequences()).toEqual([]);
  expect(meta.parseHookExecutions()).toEqual([]);
  expect(meta.parseAMMAccountID()).toBeUndefined();
  // With neither an offer entry nor a changed trust line of the owner, the answer is "KILLED", not
  // "UNKNOWN".
  expect(meta.parseOfferStatusChange(alice, '')).toBe('KILLED');
});

/**
 * `NewFields` is used for modified and deleted nodes too, which works because the reader prefers
 * it to `FinalFields`.
 */
const offer = (kind: string, PreviousFields?: Json) => ({
  [kind]: { LedgerEntryType: 'Offer', LedgerIndex: 'AB', NewFields: { Account: alice }, PreviousFields },
});
/**
 * Alice's balance rises from 1 to 2, which counts as a trade of hers.
 */
const traded = trustLine(alice, bank, '1', '2');

// A created offer is only partially filled if a trust line of the owner has changed too; a line
// that goes from 1 to 1 doesn't count. For a deleted offer, a former `TakerPays` separates
// "FILLED" from "CANCELLED". Without an offer entry, the trust lines decide alone, and Bob's line
// says nothing about Alice's offer.
test.each([
  ['CREATED', [offer('CreatedNode')]],
  ['CREATED', [offer('CreatedNode'), trustLine(alice, bank, '1', '1')]],
  ['PARTIALLY_FILLED', [offer('CreatedNode'), traded]],
  ['PARTIALLY_FILLED', [offer('ModifiedNode')]],
  ['FILLED', [offer('DeletedNode', { TakerPays: '1' })]],
  ['CANCELLED', [offer('DeletedNode')]],
  ['FILLED', [traded]],
  // The first tokens create the trust line.
  ['FILLED', [{ CreatedNode: { ...traded.ModifiedNode, NewFields: traded.ModifiedNode.FinalFields } }]],
  ['KILLED', [trustLine(bob, bank, '1', '2')]],
])('finds that an offer is %s', (status, AffectedNodes) =>
  expect(new Meta({ AffectedNodes }).parseOfferStatusChange(alice, 'AB')).toBe(status),
);

// A deleted pool still names its account in the final fields, but the account must not be
// returned.
test.each([
  ['ModifiedNode', shop],
  ['DeletedNode', undefined],
])('the pool of a %s has the account %s', (kind, account) => {
  const AffectedNodes = [{ [kind]: { LedgerEntryType: 'AMM', FinalFields: { Account: shop } } }];
  expect(new Meta({ AffectedNodes }).parseAMMAccountID()).toBe(account);
});

test('reads new metadata when they replace the old ones', () => {
  const transaction = TransactionFactory.getTransaction({ TransactionType: 'Payment', Account: alice, Fee: '12' });
  // This call has to come before the metadata are set. Otherwise a result kept from the old
  // metadata couldn't show up below.
  expect(transaction.BalanceChange()).toEqual({ DEC: [], INC: [] });
  transaction._meta = { AffectedNodes: [root(alice, '1000012', '0', { OwnerCount: 1 })] };
  // 1000012 drops went out, 12 of them as the fee, which leaves 1 XRP.
  expect(transaction.BalanceChange().DEC).toEqual([{ currency: 'XRP', value: '1', action: 'DEC' }]);
  // `toBe` compares identity: repeated calls must return the same object, and leaving out the
  // viewer means the sending account.
  expect(transaction.BalanceChange()).toBe(transaction.BalanceChange(alice));
});

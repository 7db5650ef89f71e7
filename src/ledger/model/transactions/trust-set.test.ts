/*
 * Checks how a `TrustSet` is explained after it was applied and what it predicts before it is
 * signed. The first table passes handmade metadata to the constructor and compares the texts for
 * the holder, the issuer and a stranger. The other two tables pass no metadata. They stub
 * `AccountRepository.findOne` instead, so that `LineChange` and `Swappable` are worked out from
 * the stored trust lines of each row.
 */
import { expect, test, vi } from 'vitest';
import { Localize } from '#/base/localize';
import { ExplainerFactory } from '#/ledger/model/factory';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { TrustSet } from './trust-set';

const [holder, issuer] = ['rHolder', 'rIssuer'];

/**
 * Metadata lists only changed values under `PreviousFields`, so `owned(1, 1)` leaves `OwnerCount`
 * out there, while `owned(0, 1)` records 0.
 */
const owned = (before: number, after: number) => ({
  ModifiedNode: {
    LedgerEntryType: 'AccountRoot',
    FinalFields: { Account: holder, OwnerCount: after },
    PreviousFields: before === after ? {} : { OwnerCount: before },
  },
});
const line = (kind: string, PreviousFields = {}) => ({ [kind]: { LedgerEntryType: 'RippleState', PreviousFields } });
/**
 * This is the limit from before the transaction. With the row's limit of 7, the line went from 5
 * to 7.
 */
const newLimit = { LowLimit: { value: '5' } };

// The last two columns are the labels for the holder and for the issuer. The owner count alone
// can't decide them: a first freeze raises it from 1 to 2 without a new line, and a new line paid
// for with a ticket leaves it at 1.
test.each([
  [
    'a new line',
    {},
    '9999999999999999',
    [owned(0, 1), line('CreatedNode')],
    'Added a token',
    'Incoming TrustLine added',
  ],
  ['no line any more', {}, '0', [owned(1, 0), line('DeletedNode')], 'Removed a token', 'Incoming TrustLine removed'],
  ['a new limit', {}, '7', [owned(1, 1), line('ModifiedNode', newLimit)], 'Token Updated', 'Incoming TrustLine added'],
  ['a freeze', {}, '0', [owned(1, 1), line('ModifiedNode', { Flags: 0 })], 'Token Updated', 'Token Updated'],
  ['a first freeze', {}, '0', [owned(1, 2), line('ModifiedNode', { Flags: 0 })], 'Token Updated', 'Token Updated'],
  // The used ticket doesn't count as an owned object any more.
  ['a ticket', { TicketSequence: 5 }, '7', [owned(2, 1), line('ModifiedNode')], 'Token Updated', 'Token Updated'],
  [
    'a ticket',
    { TicketSequence: 5 },
    '7',
    [owned(1, 1), line('CreatedNode')],
    'Added a token',
    'Incoming TrustLine added',
  ],
  // The issuer allows somebody to hold its tokens.
  ['a right in advance', { Flags: 0x10000 }, '0', [owned(0, 1), line('CreatedNode')], 'Token Updated', 'Token Updated'],
])('with %s %j and limit %s', (_, tx, value, AffectedNodes, own, others) => {
  const LimitAmount = { currency: 'USD', issuer, value };
  const item = new TrustSet({ Account: holder, LimitAmount, ...tx }, { AffectedNodes });
  const [seenByHolder, seenByIssuer, seenByStranger] = [holder, issuer, 'rStranger'].map((address) =>
    ExplainerFactory.fromInstance(item, { address }),
  );
  expect(seenByHolder?.getEventsLabel()).toContain(own);
  expect(seenByIssuer?.getEventsLabel()).toContain(others);
  expect(seenByStranger?.getEventsLabel()).toContain('Token Updated');
  // Only a deleted line is described as removed. A freeze with limit 0 still reads as establishing
  // a maximum of 0.
  expect(seenByIssuer?.generateDescription()).toBe(
    own === 'Removed a token'
      ? `It removed TrustLine currency USD to ${issuer}`
      : `It establishes ${Localize.formatNumber(value)} as the maximum amount of USD from ${issuer} that ${holder} is willing to hold.`,
  );
});

/**
 * A line in its default state, which the rows below override field by field.
 */
const stored = { currency: { issuer, currencyCode: 'USD' }, balance: '0', no_ripple: true, freeze: false };

// `INC` stands for a line that will appear and `DEC` for one that will go. A line goes only if the
// limit, the balance and all settings end up at their defaults: 0x220000 resets both settings, but
// a balance of 0.0001 still keeps the line.
test.each([
  ['no line', undefined, '7', {}, 'INC'],
  ['no line', undefined, '0', { Flags: 0x10000 }, undefined],
  ['an empty line', {}, '7', {}, undefined],
  // The trust line has only default settings already.
  ['an empty line', {}, '0', {}, 'DEC'],
  ['an empty line', {}, '0', { Flags: 0x40000 }, undefined],
  ['an empty line', {}, '0', { QualityIn: 5 }, undefined],
  ['a line that ripples', { no_ripple: false }, '0', {}, undefined],
  ['a line that ripples', { no_ripple: false }, '0', { Flags: 0x20000 }, 'DEC'],
  ['a frozen line', { freeze: true }, '0', {}, undefined],
  ['a frozen line', { freeze: true }, '0', { Flags: 0x200000 }, 'DEC'],
  ['a line with a balance', { balance: '0.0001' }, '0', { Flags: 0x220000 }, undefined],
])('before it is signed, for %s %j a limit of %s with %j means %s', (_, known, value, tx, expected) => {
  // An empty object is truthy, so `{}` means the default line, and only `undefined` means no line.
  const account = { lines: known ? [{ ...stored, ...known }] : [] } as unknown as Account;
  vi.spyOn(AccountRepository, 'findOne').mockReturnValue(account);
  const item = new TrustSet({ Account: holder, LimitAmount: { currency: 'USD', issuer, value }, ...tx });
  expect(item.LineChange).toBe(expected);
});

test.each([
  ['a new line that is open to payments of others', 0, {}, true],
  ['a closed one', 0x20000, {}, false],
  ['an open one that can hold nothing', 0, { value: '0' }, false],
  ['an open one for a token with another name', 0, { currency: 'EUR' }, false],
  ['a new limit for a line that stays closed', 0, { issuer }, false],
  ['the opening of a line beside another one', 0x40000, { issuer, value: '0' }, true],
])('tells whether others can swap tokens of the same name after %s', (_, Flags, token, expected) => {
  // Both lines inherit `no_ripple: true`, so they are closed until a transaction opens one. Only
  // the first holds tokens, which is why it can count even with a new limit of 0.
  const lines = [
    { ...stored, balance: '5', limit: '9' },
    { ...stored, currency: { issuer: 'rOther', currencyCode: 'USD' }, limit: '9' },
  ];
  vi.spyOn(AccountRepository, 'findOne').mockReturnValue({ lines } as unknown as Account);
  // `token` comes last, so a row can replace the unknown issuer with a stored one and turn a new
  // line into a change of an existing one.
  const LimitAmount = { currency: 'USD', issuer: 'rNew', value: '7', ...token };
  expect(new TrustSet({ Account: holder, LimitAmount, Flags }).Swappable !== undefined).toBe(expected);
});

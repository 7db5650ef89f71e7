import { expect, test } from 'vitest';
import { ExplainerFactory } from '#/ledger/model/factory';
import { TrustSet } from './trust-set';

const [holder, issuer] = ['rHolder', 'rIssuer'];

const owned = (before: number, after: number) => ({
  ModifiedNode: {
    LedgerEntryType: 'AccountRoot',
    FinalFields: { Account: holder, OwnerCount: after },
    PreviousFields: before === after ? {} : { OwnerCount: before },
  },
});
const line = (kind: string, PreviousFields = {}) => ({ [kind]: { LedgerEntryType: 'RippleState', PreviousFields } });
const newLimit = { LowLimit: { value: '5' } };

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
  // The ticket that was used no longer counts as owned.
  ['a ticket', { TicketSequence: 5 }, '7', [owned(2, 1), line('ModifiedNode')], 'Token Updated', 'Token Updated'],
  [
    'a ticket',
    { TicketSequence: 5 },
    '7',
    [owned(1, 1), line('CreatedNode')],
    'Added a token',
    'Incoming TrustLine added',
  ],
  ['a draft', { TicketSequence: 5 }, '7', [], 'Token Updated', 'Token Updated'],
])('with %s %j and limit %s', (_, tx, value, AffectedNodes, own, others) => {
  const LimitAmount = { currency: 'USD', issuer, value };
  const item = new TrustSet({ Account: holder, LimitAmount, ...tx }, { AffectedNodes });
  const [seenByHolder, seenByIssuer, seenByStranger] = [holder, issuer, 'rStranger'].map((address) =>
    ExplainerFactory.fromInstance(item, { address }),
  );
  expect(seenByHolder?.getEventsLabel()).toContain(own);
  expect(seenByIssuer?.getEventsLabel()).toContain(others);
  expect(seenByStranger?.getEventsLabel()).toContain('Token Updated');
  expect(seenByIssuer?.generateDescription()).toBe(
    own === 'Removed a token'
      ? `It removed TrustLine currency USD to ${issuer}`
      : `It establishes ${value} as the maximum amount of USD from ${issuer} that ${holder} is willing to hold.`,
  );
});

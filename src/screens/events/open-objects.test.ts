/*
 * Checks how `loadOpenObjects` treats types that the node refuses: a lasting refusal of some types
 * is skipped, but a passing one, or a refusal of all six, rejects the whole load.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { connectApp } from '#/ledger/network/testing';
import { loadOpenObjects } from './open-objects';

const me = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

afterEach(() => vi.useRealTimers());

test.each([
  ['a type that the node does not know, finds the others', ['nft_offer'], 'invalidParams', 5],
  ['a type that cannot be loaded now, rejects', ['nft_offer'], 'tooBusy', 'The node answered "tooBusy".'],
  [
    'a node that knows none of the types, rejects',
    ['check', 'escrow', 'offer', 'nft_offer', 'ticket', 'payment_channel'],
    'unknownCmd',
    'The node answered "unknownCmd".',
  ],
])('with %s', async (_, refused, error, expected) => {
  // Each type that isn't refused answers with this one ticket, so the result counts the answered
  // types: 6 - 1 = 5.
  const account_objects = [{ LedgerEntryType: 'Ticket', Account: me, TicketSequence: 7 }];
  await connectApp({
    account_objects: ({ type }) => (refused.includes(String(type)) ? { error } : { account_objects }),
  });
  const found = loadOpenObjects(me).then(
    ({ length }) => length,
    ({ message }) => message,
  );
  // Loading must have begun before the fake clock moves, so `found` is awaited only afterwards.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await found).toBe(expected);
});

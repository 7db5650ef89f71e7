/*
 * Runs each example and compares its effect as told by the ledger's entries, by the metadata and
 * by the example itself. The examples share one ledger per network, which is made once before the
 * tests. Each test therefore starts from what earlier ones left behind, and can only judge
 * differences between before and after.
 */
import { beforeAll, expect, test } from 'vitest';
import { Meta } from '#/ledger/model/metadata';
import { BigNumber } from '#/platform/decimal';
import type { Ledger } from '../ledger';
import { LedgerNode } from '../node';
import { examples } from './examples';
import { transactionTypes } from './index';
import { add, type Balances, balancesIn, differenceOf, told, validate } from './testing';

const ledgers = new Map<string, Ledger>();
beforeAll(() => {
  const node = new LedgerNode();
  for (const key of ['MAINNET', 'XAHAU']) ledgers.set(key, node.ledger(key));
});

/** Calculates the changes of balances from the metadata, as the wallet does. */
function changesIn(meta: Record<string, unknown>): Balances {
  const changes: Balances = new Map();
  for (const [address, records] of Object.entries(new Meta(meta).parseBalanceChanges())) {
    for (const { currency, value, action } of records) {
      add(changes, address, currency, action === 'DEC' ? `-${value}` : value);
    }
  }
  return changes;
}

/** Lists the new entries, such as "+Check". */
function entriesMade(ledger: Ledger, before: Map<string, string>): string[] {
  const after = new Map([...ledger.entries].map(([index, { LedgerEntryType }]) => [index, LedgerEntryType]));
  const made = [...after].filter(([index]) => !before.has(index)).map(([, type]) => `+${type}`);
  const gone = [...before].filter(([index]) => !after.has(index)).map(([, type]) => `-${type}`);
  return [...made, ...gone].sort();
}

test.each(examples)('%s %s', (TransactionType, _, prepare, { moves = [], entries = [], account = {} }) => {
  const ledger = ledgers.get(transactionTypes[TransactionType]?.asset === 'XAH' ? 'XAHAU' : 'MAINNET') as Ledger;
  const [sender, draft] = prepare(ledger);
  // Taken after prepare, so that whatever the example sets up doesn't count as an effect.
  const before = balancesIn(ledger);
  const entriesBefore = new Map([...ledger.entries].map(([index, { LedgerEntryType }]) => [index, LedgerEntryType]));

  const { tx, meta } = validate(ledger, sender, { TransactionType, ...draft });
  const changes = differenceOf(before, balancesIn(ledger));
  expect(told(changesIn(meta))).toEqual(told(changes));
  // Adds the fee back, so that examples can leave it out: -5.000012 XRP with a fee of 12 drops
  // becomes -5. This must follow the comparison above, since it alters the changes in place and
  // the metadata includes the fee.
  add(changes, sender.address, 'XRP', new BigNumber(tx.Fee).shiftedBy(-6));
  expect(told(changes)).toEqual(moves.sort());
  // Unlike the moves, the expected entries aren't sorted here. Examples must list them in order,
  // with "+" before "-".
  expect(entriesMade(ledger, entriesBefore)).toEqual(entries);
  // A transaction may delete its sender, and then there is no account to compare.
  const owner = [...ledger.entries.values()].find(
    (entry) => entry.LedgerEntryType === 'AccountRoot' && entry.Account === sender.address,
  );
  if (owner) expect(owner).toMatchObject(account);
});

test('there is an example for every type', () => {
  expect(new Set(examples.map(([type]) => type))).toEqual(new Set(Object.keys(transactionTypes)));
});

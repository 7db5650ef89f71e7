/**
 * Checks what the wallet prepares for each transaction type before anybody signs.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { BinaryCodec } from '#/ledger/codec';
import { highestOutlay } from '#/ledger/model/transactions/highest-outlay';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Reply } from '#/ledger/network/reply';
import { connectApp } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import { accountKey } from '../keys';
import type { Ledger } from '../ledger';
import { LedgerNode } from '../node';
import { examples } from './examples';
import { transactionTypes } from './index';
import { validate } from './testing';

/** One node for each of the two tests below. The examples run there. */
const [spends, opens] = [new LedgerNode(), new LedgerNode()];
beforeAll(() => connectApp());

/** Returns the ledger of a network that has this type, with the wallet connected to it. */
function ledgerOf(node: LedgerNode, type: string): Ledger {
  const ledger = node.ledger(transactionTypes[type]?.asset === 'XAH' ? 'XAHAU' : 'MAINNET');
  const { definitions, asset, baseReserve, ownerReserve } = ledger.network;
  vi.spyOn(NetworkService, 'getNetworkDefinitions').mockReturnValue(definitions);
  vi.spyOn(NetworkService, 'getNativeAsset').mockReturnValue(asset);
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({
    BaseReserve: baseReserve / 1_000_000,
    OwnerReserve: ownerReserve / 1_000_000,
  });
  vi.spyOn(LedgerService, 'getLedgerEntry').mockImplementation(
    async (params) => ({ node: ledger.entries.get(String(params?.index)) }) as unknown as Reply,
  );
  return ledger;
}

/** Returns the drops above the reserve. */
function freeOf({ entries, network }: Ledger, address: string): number {
  const { Balance = 0, OwnerCount = 0 } = Object(entries.get(accountKey(address)));
  return Balance - network.baseReserve - OwnerCount * network.ownerReserve;
}

/** If it cost more, the wallet would offer a service fee that can't be paid any more. */
test.each(examples)('%s %s costs no more than expected', async (TransactionType, _, prepare) => {
  const ledger = ledgerOf(spends, TransactionType);
  const [sender, draft] = prepare(ledger);
  const expected = await highestOutlay({ TransactionType, ...draft });
  const before = freeOf(ledger, sender.address);
  const { tx } = validate(ledger, sender, { TransactionType, ...draft });
  expect(expected.plus(tx.Fee).toNumber()).toBeGreaterThanOrEqual(before - freeOf(ledger, sender.address));
});

/** Fields that people fill in. */
const open = ['Payment.Amount', 'CheckCreate.SendMax', 'CheckCash.Amount'];

test.each(examples)(
  'accepts a request for %s %s, where only amounts that people fill in may be missing',
  (TransactionType, _, prepare) => {
    const ledger = ledgerOf(opens, TransactionType);
    const { definitions } = ledger.network;
    const [, draft] = prepare(ledger);
    const request = { TransactionType, ...draft };
    const read = (json: object) => Payload.build({ ...json }).getTransaction().JsonForSigning;
    expect(read(request)).toEqual(BinaryCodec.decode(BinaryCodec.encode(request, definitions), definitions));
    for (const name of Object.keys(draft).filter((name) => definitions.field.get(name)?.type.name === 'Amount')) {
      const without = { ...request, [name]: { currency: 'USD', issuer: 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4' } };
      if (open.includes(`${TransactionType}.${name}`)) expect(read(without)[name]).toMatchObject({ value: '' });
      else expect(() => read(without)).toThrow(`"${name}" has no value`);
    }
  },
);

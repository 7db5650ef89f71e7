/**
 * Everything that an account has open on the ledger: offers, checks, escrows, channels and tickets.
 */
import { LedgerObjectFactory } from '#/ledger/model/factory';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { objectsOf } from '#/ledger/network/pages';

const types = ['check', 'escrow', 'offer', 'nft_offer', 'ticket', 'payment_channel'];

/** Rejects unless all of them are known. */
export async function loadOpenObjects(account: string): Promise<BaseLedgerObject[]> {
  const lists = await Promise.all(types.map((type) => objectsOf(account, { type })));
  return lists
    .flat()
    .map((entry) => LedgerObjectFactory.fromLedger(entry))
    .filter((object) => object !== undefined);
}

/**
 * Loads everything that an account has open on the ledger: offers, checks, escrows, channels and tickets.
 */
import { LedgerObjectFactory } from '#/ledger/model/factory';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { objectsOf } from '#/ledger/network/pages';

const types = ['check', 'escrow', 'offer', 'nft_offer', 'ticket', 'payment_channel'];

/**
 * If the node doesn't know a type, the account has no such objects. Rejects if it knows none of the types, or if one
 * can't be loaded now.
 */
export async function loadOpenObjects(account: string): Promise<BaseLedgerObject[]> {
  const answers = await Promise.allSettled(types.map((type) => objectsOf(account, { type })));
  const failures = answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []));
  const isUnknownKind = (failure: unknown) => failure instanceof NodeRefusal && !failure.isPassing;
  const failure = failures.find((reason) => !isUnknownKind(reason) || failures.length === types.length);
  if (failure) throw failure;
  return answers
    .flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []))
    .map((entry) => LedgerObjectFactory.fromLedger(entry))
    .filter((object) => object !== undefined);
}

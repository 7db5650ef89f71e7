/**
 * Tokens that others offer to an account. The backend knows which there are, and the ledger has their data.
 */
import { recordOf } from '#/base/unknown';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import type { OfferedToken } from './backend-replies';

/** Rejects if the ledger can't be asked about one of them now. */
export async function findOfferedTokens(offered: OfferedToken[]): Promise<BaseLedgerObject[]> {
  const entries = await Promise.all(offered.map(findEntry));
  if (entries.length === 0) return [];
  const { LedgerObjectFactory } = await import('#/ledger/model/factory');
  return entries.flatMap((entry) => LedgerObjectFactory.fromLedger(entry) ?? []);
}

/** Resolves to `undefined` if the offer isn't on the ledger. */
async function findEntry({ OfferID, URITokenID, ledger_close_time }: OfferedToken): Promise<object | undefined> {
  const reply = await LedgerService.getLedgerEntry({ index: URITokenID ?? OfferID }).catch((failure) => {
    if (!(failure instanceof NodeRefusal) || failure.isPassing) throw failure;
  });
  const node = recordOf(reply?.node);
  // A URI token stays on the ledger after it is sold, but then has no price.
  const isOffer = node.LedgerEntryType === 'NFTokenOffer' || (node.LedgerEntryType === 'URIToken' && node.Amount);
  return isOffer && ledger_close_time ? { ...node, LedgerCloseTime: ledger_close_time } : undefined;
}

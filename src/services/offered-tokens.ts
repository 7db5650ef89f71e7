/**
 * Tokens that others offer to an account: the backend knows of them, the ledger has them.
 */
import { recordOf } from '#/base/unknown';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import type { OfferedToken } from './backend-replies';

/** Rejects when the ledger can't tell of all of them now. */
export async function findOfferedTokens(offered: OfferedToken[]): Promise<BaseLedgerObject[]> {
  const entries = await Promise.all(offered.map(findEntry));
  if (entries.length === 0) return [];
  const { LedgerObjectFactory } = await import('#/ledger/model/factory');
  return entries.flatMap((entry) => LedgerObjectFactory.fromLedger(entry) ?? []);
}

/** Nothing when it's no longer there, or never was. */
async function findEntry({ OfferID, URITokenID, ledger_close_time }: OfferedToken): Promise<object | undefined> {
  const reply = await LedgerService.getLedgerEntry({ index: URITokenID ?? OfferID }).catch((failure) => {
    if (!(failure instanceof NodeRefusal) || failure.isPassing) throw failure;
  });
  const node = recordOf(reply?.node);
  // A URI token outlives its sale.
  const isOffer = node.LedgerEntryType === 'NFTokenOffer' || (node.LedgerEntryType === 'URIToken' && node.Amount);
  return isOffer && ledger_close_time ? { ...node, LedgerCloseTime: ledger_close_time } : undefined;
}

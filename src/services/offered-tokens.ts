/**
 * Tokens that others offer to an account: the backend knows of them, the ledger has them.
 */
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { LedgerService } from '#/ledger/network/ledger-service';
import { recordOf } from '#/ledger/network/reply';
import type { OfferedToken } from './backend-replies';

export async function findOfferedTokens(offered: OfferedToken[]): Promise<BaseLedgerObject[]> {
  const entries = await Promise.all(offered.map(findEntry));
  if (entries.length === 0) return [];
  const { LedgerObjectFactory } = await import('#/ledger/model/factory');
  return entries.flatMap((entry) => LedgerObjectFactory.fromLedger(entry) ?? []);
}

/** Nothing when it's no longer there, or can't be had now. */
async function findEntry({ OfferID, URITokenID, ledger_close_time }: OfferedToken): Promise<object | undefined> {
  const reply = await LedgerService.getLedgerEntry({ index: URITokenID ?? OfferID }).catch(() => undefined);
  const node = recordOf(reply?.node);
  const isOffer = node.LedgerEntryType === 'NFTokenOffer' || node.LedgerEntryType === 'URIToken';
  return isOffer && ledger_close_time ? { ...node, LedgerCloseTime: ledger_close_time } : undefined;
}

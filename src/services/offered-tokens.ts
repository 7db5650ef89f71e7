/**
 * Tokens that others offer to an account. The backend knows which there are, and the ledger has their data.
 */
import { recordOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import type { OfferedToken } from './backend-replies';
import { findHeldNFTs } from './held-nfts';

/** Resolves to the offers that the account can accept. Rejects if the ledger can't be asked about one of them now. */
export async function findOfferedTokens(account: string, offered: OfferedToken[]): Promise<BaseLedgerObject[]> {
  const entries = await Promise.all(offered.map((token) => findEntry(account, token)));
  if (entries.length === 0) return [];
  const { LedgerObjectFactory } = await import('#/ledger/model/factory');
  const { NFTokenOffer } = await import('#/ledger/model/objects/nftoken-offer');
  const offers = entries
    .flatMap((entry) => LedgerObjectFactory.fromLedger(entry) ?? [])
    .filter(({ isExpired }) => !isExpired);
  if (!offers.some((offer) => offer instanceof NFTokenOffer)) return offers;

  // An offer stays on the ledger after its NFT has changed hands in another way.
  const nfts = await helpful(findHeldNFTs(account)).catch(() => undefined);
  const held = nfts && new Set(nfts.map(({ NFTokenID }) => NFTokenID));
  return offers.filter(
    (offer) => !held || !(offer instanceof NFTokenOffer) || offer.isSellOffer !== held.has(offer.NFTokenID),
  );
}

/** Resolves to `undefined` if the offer isn't on the ledger. */
async function findEntry(
  account: string,
  { OfferID, URITokenID, ledger_close_time }: OfferedToken,
): Promise<object | undefined> {
  const reply = await LedgerService.getLedgerEntry({ index: URITokenID ?? OfferID }).catch((failure) => {
    if (!(failure instanceof NodeRefusal) || failure.isPassing) throw failure;
  });
  const node = recordOf(reply?.node);
  // A URI token stays on the ledger after it is sold. It then has no price, or the account itself offers it to others.
  const isForSale = node.LedgerEntryType === 'URIToken' && node.Amount && node.Owner !== account;
  const isOffer = node.LedgerEntryType === 'NFTokenOffer' || isForSale;
  return isOffer && ledger_close_time ? { ...node, LedgerCloseTime: ledger_close_time } : undefined;
}

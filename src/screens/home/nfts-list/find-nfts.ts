/**
 * Finds NFTs by name, issuer, or a part of their id.
 */
import { findRoughly } from '#/base/fuzzy-search';
import { isInIdentifier, searchable } from '#/base/search';
import type { NFT } from './use-nfts';

/** Without a text, all NFTs are returned. */
export function findNFTs(nfts: NFT[], text: string): NFT[] {
  if (!searchable(text)) return nfts;
  const named = new Set(findRoughly(nfts, text, ({ name, issuer }) => [name, issuer]));
  // The ids of an issuer's NFTs differ in a few digits only, so they must match exactly.
  return nfts.filter((nft) => named.has(nft) || isInIdentifier(nft.token, text.trim()));
}

/*
 * Checks the NFT search with a table of texts, run against the same five NFTs. A row gives its
 * title, the text, and the expected NFTs as positions counted from 1.
 */
import { expect, test } from 'vitest';
import { findNFTs } from './find-nfts';
import type { NFT } from './use-nfts';

const issuer = 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4';
/** The ids of an issuer's NFTs have the same beginning. */
const idOf = (serial: string) => `00080000E865ACE2B9F1D24C0A7735C1DE08B4F6912AD3E0000000000000${serial}`;
/**
 * The shared beginning of the ids contains "ACE", so a search for "ace" would find all five if a
 * part from the middle of an id counted. The last entry has neither name nor issuer, like an NFT
 * whose details haven't arrived.
 */
const nfts: NFT[] = [
  { token: idOf('0A01'), name: 'Dragon', issuer },
  { token: idOf('0A02'), name: 'Harbour at dawn, the last postcard of the year, with a dragon', issuer },
  { token: idOf('0A03'), name: 'Wagon', issuer },
  { token: idOf('0A04'), name: 'Ace of spades', issuer: '' },
  { token: idOf('0A05') },
];
const all = [1, 2, 3, 4, 5];

test.each<[string, string, number[]]>([
  ['nothing', ' ', all],
  ['a word anywhere', 'dragon', [1, 2]],
  ['a word with a mistake', 'Dragn', [1, 2]],
  ['a word that is also in all ids', 'ace', [4]],
  ['an id', ` ${idOf('0A03')}`, [3]],
  ['the end of an id', '0a05', [5]],
  ['the beginning of all ids', '0008', all],
  ['an issuer', issuer, [1, 2, 3]],
])('finds NFTs by %s', (_, text, found) => {
  // indexOf compares by identity, so a copied NFT would give -1 and appear here as 0.
  expect(findNFTs(nfts, text).map((nft) => nfts.indexOf(nft) + 1)).toEqual(found);
});

/**
 * Stores the NFTs of each account, all on one page.
 */
import { DecodeNFTokenID } from '#/ledger/model/identifiers';
import { disown, findAccount } from './accounts';
import type { NFTokenPage } from './entries';
import { nftPageKey } from './keys';
import { demand } from './results';
import type { View } from './view';

export type NFToken = NFTokenPage['NFTokens'][number]['NFToken'];

const mostTokens = 32;

export const nftFlags = { burnable: 1, onlyNative: 2, transferable: 8, mutable: 16 };

export function findNFToken(view: View, owner: string, id: string): NFToken | undefined {
  const page = view.find('NFTokenPage', nftPageKey(owner));
  return page?.NFTokens.find(({ NFToken }) => NFToken.NFTokenID === id)?.NFToken;
}

/**
 * Makes a page when the owner has none. The demand for room comes before any change. Equal ids
 * aren't looked for, so a token added twice is kept twice.
 */
export function addNFToken(view: View, owner: string, token: NFToken): void {
  const index = nftPageKey(owner);
  const page = view.find('NFTokenPage', index) ?? { LedgerEntryType: 'NFTokenPage', Flags: 0, NFTokens: [] };
  demand(page.NFTokens.length < mostTokens, 'tecNO_SUITABLE_NFTOKEN_PAGE');
  const account = findAccount(view, owner);
  // The page counts as owned, not each token, so a second token leaves OwnerCount alone. This must
  // run before the push, after which the list is never empty.
  if (account && page.NFTokens.length === 0) account.OwnerCount += 1;
  page.NFTokens.push({ NFToken: token });
  // Two ids compare by everything after their first 40 characters, and by the whole id only if
  // that part is equal.
  page.NFTokens.sort((a, b) => (orderOf(a.NFToken) < orderOf(b.NFToken) ? -1 : 1));
  view.set(index, page);
}

/** Sorts by the end of the id first, because that part differs between tokens of the same issuer. */
const orderOf = ({ NFTokenID }: NFToken) => NFTokenID.slice(40) + NFTokenID;

/**
 * An unknown id leaves the same tokens. Only the loss of the last one deletes the page and calls
 * disown, the counterpart of the count in addNFToken.
 */
export function removeNFToken(view: View, owner: string, id: string): void {
  const index = nftPageKey(owner);
  const page = view.find('NFTokenPage', index);
  if (!page) return;
  page.NFTokens = page.NFTokens.filter(({ NFToken }) => NFToken.NFTokenID !== id);
  if (page.NFTokens.length > 0) return;
  view.delete(index);
  disown(view, owner);
}

export { DecodeNFTokenID as readNFTokenID };

/**
 * Lists the objects that an account owns, except its trust lines. The ledger keeps a reserve for each of them.
 */
import type { Message } from '#/platform/ledger-client';
import { objectsOf } from './pages';

/** These objects don't name their owner, but only the owner's list contains them. */
const OWNERLESS = 'SignerList';
const NFT_PAGE = 'NFTokenPage';
/** These are counted elsewhere. */
const COUNTED_APART = ['RippleState', NFT_PAGE];

/** The ledger stores NFTs on pages, with up to 32 on each. */
export async function loadOwned(address: string): Promise<{ objects: Message[]; nfTokenPages: number }> {
  const entries = await objectsOf(address, {});
  return {
    objects: entries.filter((entry) => isOwned(entry, address)),
    nfTokenPages: entries.filter(({ LedgerEntryType }) => LedgerEntryType === NFT_PAGE).length,
  };
}

/** Escrows, checks and channels are also in the list of their receiver. */
function isOwned({ LedgerEntryType, Account, Owner }: Message, address: string): boolean {
  if (COUNTED_APART.includes(String(LedgerEntryType))) return false;
  return Account === address || Owner === address || LedgerEntryType === OWNERLESS;
}

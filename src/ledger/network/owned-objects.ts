/**
 * What an account owns in the ledger beside its trust lines. The ledger holds back a reserve for each of them.
 */
import type { Message } from '#/platform/ledger-client';
import { objectsOf } from './pages';

/** These have no owner among their members, and stand in nobody else's list. */
const OWNERLESS = 'SignerList';
const NFT_PAGE = 'NFTokenPage';
/** Counted in other ways. */
const COUNTED_APART = ['RippleState', NFT_PAGE];

/** NFTs lie on pages of the ledger, up to 32 on each. */
export async function loadOwned(address: string): Promise<{ objects: Message[]; nfTokenPages: number }> {
  const entries = await objectsOf(address, {});
  return {
    objects: entries.filter((entry) => isOwned(entry, address)),
    nfTokenPages: entries.filter(({ LedgerEntryType }) => LedgerEntryType === NFT_PAGE).length,
  };
}

/** Escrows, checks and channels are also listed for whom they are meant. */
function isOwned({ LedgerEntryType, Account, Owner }: Message, address: string): boolean {
  if (COUNTED_APART.includes(String(LedgerEntryType))) return false;
  return Account === address || Owner === address || LedgerEntryType === OWNERLESS;
}

/**
 * Lists the entries that belong to an account or are meant for it.
 */
import type { Entry, EntryType } from './entries';
import { nftPageKey, signerListKey } from './keys';
import type { State } from './view';

type PlacedEntry = Entry & { index: string };

/** An account with one of these can't be deleted. */
export const deletionBlockers = new Set<EntryType>([
  'Check',
  'Escrow',
  'Hook',
  'MPToken',
  'MPTokenIssuance',
  'NFTokenPage',
  'PayChannel',
  'RippleState',
  'URIToken',
]);

/**
 * Goes through the whole state. Each result is a shallow copy with its index added, so setting a
 * member on it doesn't change the ledger. Sorting by index gives the same order on every call.
 */
export function entriesOf(state: State, address: string): PlacedEntry[] {
  return [...state.entries()]
    .filter(([index, entry]) => isOf(address, index, entry))
    .map(([index, entry]) => ({ ...entry, index }))
    .sort((a, b) => (a.index < b.index ? -1 : 1));
}

function isOf(address: string, index: string, entry: Entry): boolean {
  switch (entry.LedgerEntryType) {
    case 'AccountRoot':
    case 'Amendments':
      return false;
    case 'RippleState':
      // A trust line belongs to both of its sides, so it is listed for either.
      return [entry.LowLimit.issuer, entry.HighLimit.issuer].includes(address);
    case 'Check':
    case 'Escrow':
    case 'PayChannel':
      return [entry.Account, entry.Destination].includes(address);
    case 'NFTokenPage':
      // Matched by its key, which is computed from the address, not by a member of the entry.
      return index === nftPageKey(address);
    case 'SignerList':
      return index === signerListKey(address);
    case 'Credential':
      return [entry.Subject, entry.Issuer].includes(address);
    case 'MPTokenIssuance':
      return entry.Issuer === address;
    case 'NFTokenOffer':
    case 'Oracle':
    case 'URIToken':
      return entry.Owner === address;
    // A type that names its owner in another member needs its own case, or its entries are
    // silently left out.
    default:
      return entry.Account === address;
  }
}

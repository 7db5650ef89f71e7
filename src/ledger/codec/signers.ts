/**
 * The signatures of a transaction that needs several signers.
 */
import { decodeAccountID } from './address';
import { compareBytes } from './bytes';

export interface SignerEntry {
  Signer: { Account: string; SigningPubKey: string; TxnSignature: string };
}

/**
 * Sorts by account id, not by address, because ledgers expect that order. If an account has signed twice, its last
 * signature counts.
 */
export function sortSigners(signers: SignerEntry[]): SignerEntry[] {
  if (signers.length < 2) return signers;
  const latest = new Map(signers.map((entry) => [entry.Signer.Account, entry]));
  return [...latest.values()]
    .map((entry) => ({ entry, id: decodeAccountID(entry.Signer.Account) }))
    .sort((a, b) => compareBytes(a.id, b.id))
    .map(({ entry }) => entry);
}

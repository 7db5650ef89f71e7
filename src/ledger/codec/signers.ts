/**
 * The signatures of a transaction that several accounts sign.
 */
import { decodeAccountID } from './address';
import { compareBytes } from './bytes';

export interface SignerEntry {
  Signer: { Account: string; SigningPubKey: string; TxnSignature: string };
}

/** Ledgers want signers in the order of their account ids, not of their addresses. */
export function sortSigners(signers: SignerEntry[]): SignerEntry[] {
  if (signers.length < 2) return signers;
  return signers
    .map((entry) => ({ entry, id: decodeAccountID(entry.Signer.Account) }))
    .sort((a, b) => compareBytes(a.id, b.id))
    .map(({ entry }) => entry);
}

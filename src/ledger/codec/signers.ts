/**
 * The signatures of a transaction that several accounts sign.
 */
import { decodeAccountID } from './address';
import { compareBytes } from './bytes';

export interface SignerEntry {
  Signer: { Account: string; SigningPubKey: string; TxnSignature: string };
}

/** In the order that ledgers want, which is that of their account ids, not of their addresses. Of each, the last signature. */
export function sortSigners(signers: SignerEntry[]): SignerEntry[] {
  if (signers.length < 2) return signers;
  const latest = new Map(signers.map((entry) => [entry.Signer.Account, entry]));
  return [...latest.values()]
    .map((entry) => ({ entry, id: decodeAccountID(entry.Signer.Account) }))
    .sort((a, b) => compareBytes(a.id, b.id))
    .map(({ entry }) => entry);
}

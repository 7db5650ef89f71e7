/**
 * Several signatures of one transaction as one blob.
 */
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { decodeAccountID } from '#/ledger/codec/address';
import { bytesToHex, compareBytes, hexToBytes } from '#/ledger/codec/bytes';
import { transactionID } from '#/ledger/codec/hashes';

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

export function computeBinaryTransactionHash(blob: string): string {
  return bytesToHex(transactionID(hexToBytes(blob)).bytes);
}

/** Takes everything but the signers from the first blob. */
export function combine(blobs: string[], definitions?: XrplDefinitionsBase): { id: string; signedTransaction: string } {
  const transactions = blobs.map((blob) => BinaryCodec.decode(blob, definitions));
  const signers = transactions.flatMap(({ Signers }) => (Signers as SignerEntry[] | undefined) ?? []);
  const signedTransaction = BinaryCodec.encode({ ...transactions[0], Signers: sortSigners(signers) }, definitions);
  return { id: computeBinaryTransactionHash(signedTransaction), signedTransaction };
}

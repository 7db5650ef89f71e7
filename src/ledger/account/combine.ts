/**
 * Combines the signatures of several signers into one blob of the transaction.
 */
import { binaryToJSON, serializeObject, transactionID } from '#/ledger/codec/binary';
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import type { XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { type SignerEntry, sortSigners } from '#/ledger/codec/signers';

export function computeBinaryTransactionHash(blob: string): string {
  return transactionID(hexToBytes(blob)).toHex();
}

/** Takes everything except the signers from the first blob. */
export function combine(blobs: string[], definitions?: XrplDefinitionsBase): { id: string; signedTransaction: string } {
  const transactions = blobs.map((blob) => binaryToJSON(blob, definitions));
  const signers = transactions.flatMap(({ Signers }) => (Signers as SignerEntry[] | undefined) ?? []);
  const signedTransaction = bytesToHex(
    serializeObject({ ...transactions[0], Signers: sortSigners(signers) }, { definitions }),
  );
  return { id: computeBinaryTransactionHash(signedTransaction), signedTransaction };
}

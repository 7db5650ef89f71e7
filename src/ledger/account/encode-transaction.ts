/**
 * Transactions in the form that their state asks for: signed ones whole, others as the text to sign.
 */
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { nativeAsset } from '#/ledger/codec/native-asset';
import { claimOf, hasClaim, type Members } from './request-kind';

/** Networks on which the native asset is not XRP. */
const networksOfXah = new Set<unknown>([21337, 21338]);

/** Names the native asset as the transaction's network does. To be called before each encoding. */
export function setNativeAsset(transaction: Members): void {
  nativeAsset.set(networksOfXah.has(transaction.NetworkID) ? 'XAH' : 'XRP');
}

export function encodeTransaction(transaction: object, signAs?: string, definitions?: XrplDefinitionsBase): string {
  const copy: Members = { ...transaction };
  setNativeAsset(copy);
  if (signAs) return BinaryCodec.encodeForMultisigning({ ...copy, SigningPubKey: '' }, signAs, definitions);
  if (copy.TxnSignature !== undefined || copy.Signers !== undefined) return BinaryCodec.encode(copy, definitions);
  if (copy.TransactionType || copy.command || !hasClaim(copy)) return BinaryCodec.encodeForSigning(copy, definitions);
  return BinaryCodec.encodeForSigningClaim(claimOf(copy));
}

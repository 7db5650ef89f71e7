/**
 * Encodes a transaction: a signed one completely, an unsigned one as the bytes to sign.
 */
import { NetworkConfig } from '#/base/constants/network-config';
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { nativeAsset } from '#/ledger/codec/native-asset';
import { claimOf, hasClaim, type Members } from './request-kind';

/** Sets the name of the native asset to that of the transaction's network. Call it before each encoding. */
export function setNativeAsset(transaction: Members): void {
  const network = NetworkConfig.networks.find(({ networkId }) => networkId === transaction.NetworkID);
  nativeAsset.set(network?.nativeAsset.asset ?? 'XRP');
}

export function encodeTransaction(transaction: object, signAs?: string, definitions?: XrplDefinitionsBase): string {
  const copy: Members = { ...transaction };
  setNativeAsset(copy);
  if (signAs) return BinaryCodec.encodeForMultisigning({ ...copy, SigningPubKey: '' }, signAs, definitions);
  if (copy.TxnSignature !== undefined || copy.Signers !== undefined) return BinaryCodec.encode(copy, definitions);
  if (copy.TransactionType || copy.command || !hasClaim(copy)) return BinaryCodec.encodeForSigning(copy, definitions);
  return BinaryCodec.encodeForSigningClaim(claimOf(copy));
}

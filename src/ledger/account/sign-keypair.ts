/**
 * One signature of one key under a transaction.
 */
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { computeBinaryTransactionHash, type SignerEntry, sortSigners } from './combine';
import { type Keypair, sign } from './keypairs';
import type { Members } from './request-kind';

export interface SignedTransaction {
  id: string;
  signedTransaction: string;
  txJson: Members;
}

/** With `signAs`, the key signs as one of several signers, for that account. */
export function sign_keypair(
  json: string,
  keypair: Keypair,
  options: { signAs?: string; definitions?: XrplDefinitionsBase } = {},
): SignedTransaction {
  const { signAs, definitions } = options;
  const txJson: Members = { ...JSON.parse(json), SigningPubKey: signAs ? '' : keypair.publicKey };
  if (signAs) {
    // Ledgers refuse a transaction that has a signature of its own beside its signers.
    delete txJson.TxnSignature;
    const TxnSignature = sign(BinaryCodec.encodeForMultisigning(txJson, signAs, definitions), keypair.privateKey);
    const signer = { Signer: { Account: signAs, SigningPubKey: keypair.publicKey, TxnSignature } };
    txJson.Signers = sortSigners([...((txJson.Signers as SignerEntry[] | undefined) ?? []), signer]);
  } else {
    txJson.TxnSignature = sign(BinaryCodec.encodeForSigning(txJson, definitions), keypair.privateKey);
  }
  const signedTransaction = BinaryCodec.encode(txJson, definitions);
  return { id: computeBinaryTransactionHash(signedTransaction), signedTransaction, txJson };
}

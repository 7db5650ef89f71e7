/**
 * Signs a transaction with one key.
 */
import { multiSigningData, serializeObject, signingData, transactionID } from './binary';
import { bytesToHex } from './bytes';
import type { XrplDefinitionsBase } from './definitions';
import { type Keypair, signBytes } from './keypairs';
import { type SignerEntry, sortSigners } from './signers';

export interface SignedTransaction {
  id: string;
  signedTransaction: string;
  txJson: Record<string, unknown>;
}

/** With `signAs`, the key signs for that account, as one of several signers. */
export function sign_keypair(
  json: string,
  { publicKey, privateKey }: Keypair,
  { signAs, definitions }: { signAs?: string; definitions?: XrplDefinitionsBase } = {},
): SignedTransaction {
  const txJson = JSON.parse(json);
  txJson.SigningPubKey = signAs ? '' : publicKey;
  if (signAs) {
    // Ledgers refuse a transaction that has both a signature of its own and a list of signers.
    delete txJson.TxnSignature;
    const TxnSignature = signBytes(multiSigningData(txJson, signAs, { definitions }), privateKey);
    const signer: SignerEntry = { Signer: { Account: signAs, SigningPubKey: publicKey, TxnSignature } };
    txJson.Signers = sortSigners([...(txJson.Signers ?? []), signer]);
  } else {
    txJson.TxnSignature = signBytes(signingData(txJson, undefined, { definitions }), privateKey);
  }
  const blob = serializeObject(txJson, { definitions });
  return { id: transactionID(blob).toHex(), signedTransaction: bytesToHex(blob), txJson };
}

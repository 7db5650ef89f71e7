/**
 * Signatures of keys that never leave their card: first what the card must sign, then the transaction with what it signed.
 */
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';
import { combine, computeBinaryTransactionHash } from './combine';
import { encodeTransaction, setNativeAsset } from './encode-transaction';
import { algorithmOf, derSignature, verify } from './keypairs';
import { claimOf, type Members, requestKind } from './request-kind';
import { compressPubKey, deriveAddress } from './utils';

export interface RawSigningPrep {
  pubkey: string;
  signingPubKey: string;
  multiSign: boolean;
  transaction: Members;
  message: string;
  hashToSign: string;
}

export interface RawSigningResult {
  type: 'SignedTx' | 'SignedPayChanAuth' | 'MultiSignedTx';
  txnSignature: string;
  signatureVerifies: boolean;
  txJson: Members;
  signedTransaction: string;
  id: string;
}

export interface RawSignature {
  pubKey: string;
  signature: string;
  /** The account that the card signs for, unless it is the card's own. */
  signAs?: string;
}

export const rawSigning = {
  prepare(
    transaction: object,
    pubkey: string,
    multiSign = false,
    definitions?: XrplDefinitionsBase,
    signAs?: string,
  ): RawSigningPrep {
    const signingPubKey = ledgerForm(pubkey);
    const copy: Members = { ...transaction, SigningPubKey: multiSign ? '' : signingPubKey };
    setNativeAsset(copy);
    const kind = requestKind(copy);
    if (kind === 'claim') {
      if (multiSign) throw new Error('Payment channel authorization: cannot Sign As');
      Object.assign(copy, claimOf(copy));
    }
    if (kind === 'signIn') copy.SignIn = true;
    if (kind !== 'transaction') {
      delete copy.TransactionType;
      delete copy.command;
    }

    const message = messageOf(copy, multiSign ? (signAs ?? deriveAddress(signingPubKey)) : undefined, definitions);
    const isEd25519 = algorithmOf(signingPubKey) === 'ed25519';
    const hashToSign = isEd25519 ? message : bytesToHex(sha512Half(hexToBytes(message)));
    return { pubkey, signingPubKey, multiSign, transaction: copy, message, hashToSign };
  },

  complete(prepared: RawSigningPrep, signature: string, definitions?: XrplDefinitionsBase): RawSigningResult {
    checkPublicKey(prepared.pubkey);
    const txnSignature = ledgerSignature(signature, prepared.signingPubKey);
    const signatureVerifies = verify(prepared.message, txnSignature, prepared.signingPubKey);
    const txJson: Members = { ...prepared.transaction };
    setNativeAsset(txJson);

    if (requestKind(txJson) === 'claim') {
      const signedTransaction = signatureVerifies ? txnSignature : '';
      const type = 'SignedPayChanAuth';
      return { type, txnSignature, signatureVerifies, txJson: claimOf(txJson), signedTransaction, id: '' };
    }
    if (!signatureVerifies) {
      return { type: 'SignedTx', txnSignature, signatureVerifies, txJson, signedTransaction: '', id: '' };
    }
    txJson.TxnSignature = txnSignature;
    const signedTransaction = BinaryCodec.encode(txJson, definitions);
    const id = computeBinaryTransactionHash(signedTransaction);
    return { type: 'SignedTx', txnSignature, signatureVerifies, txJson, signedTransaction, id };
  },

  completeMultiSigned(
    transaction: object,
    signatures: RawSignature[],
    definitions?: XrplDefinitionsBase,
  ): RawSigningResult {
    if (!Array.isArray(signatures)) throw new Error('SignersAndSignatures not array');
    if (signatures.length === 0) throw new Error('SignersAndSignatures empty');
    const copy: Members = { ...transaction, SigningPubKey: '' };
    const contributions = signatures.map(({ pubKey, signature, signAs }) => {
      const SigningPubKey = compressPubKey(pubKey);
      const Account = signAs ?? deriveAddress(SigningPubKey);
      const TxnSignature = ledgerSignature(signature, SigningPubKey);
      if (!verify(encodeTransaction(copy, Account, definitions), TxnSignature, SigningPubKey)) {
        throw new Error(`Invalid signature by/for ${Account}`);
      }
      return encodeTransaction(
        { ...copy, Signers: [{ Signer: { Account, SigningPubKey, TxnSignature } }] },
        '',
        definitions,
      );
    });
    const result = combine(contributions, definitions);
    const txJson = BinaryCodec.decode(result.signedTransaction, definitions);
    return { type: 'MultiSignedTx', txnSignature: '', signatureVerifies: true, txJson, ...result };
  },

  accountAddress: (pubkey: string): string => deriveAddress(ledgerForm(pubkey)),
};

/** Always the text to sign, also for a record that carries somebody's signature already. */
function messageOf(request: Members, signAs: string | undefined, definitions?: XrplDefinitionsBase): string {
  if (requestKind(request) === 'claim') return BinaryCodec.encodeForSigningClaim(claimOf(request));
  if (signAs) return BinaryCodec.encodeForMultisigning(request, signAs, definitions);
  return BinaryCodec.encodeForSigning(request, definitions);
}

function ledgerForm(pubkey: string): string {
  checkPublicKey(pubkey);
  return compressPubKey(pubkey);
}

function checkPublicKey(pubkey: string): void {
  if (typeof pubkey !== 'string') throw new Error('Uncompressed PubKey: string expected');
  if (pubkey.length === 64) {
    if (algorithmOf(`ED${pubkey}`) !== 'ed25519') throw new Error('Key length ed25519, algo not ed25519');
  } else if (pubkey.length === 66) {
    if (!/^.[0-9a-f]{65}$/i.test(pubkey)) throw new Error('PubKey: invalid characters (non HEX)');
  } else {
    if (pubkey.length !== 130) throw new Error('Uncompressed PubKey: incorrect length');
    if (!pubkey.startsWith('04')) throw new Error('Uncompressed PubKey: should start with "04"');
  }
}

function ledgerSignature(signature: string, signingPubKey: string): string {
  if (typeof signature !== 'string') throw new Error('signature: string expected');
  if (signature.length !== 128) throw new Error('signature: incorrect length');
  return algorithmOf(signingPubKey) === 'ed25519' ? signature : derSignature(signature);
}

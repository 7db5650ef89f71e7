/**
 * Signs with keys that never leave their card. `prepare` returns what the card must sign, and the signature is then put
 * into the transaction.
 */
import { BinaryCodec, HashPrefix, type XrplDefinitionsBase } from '#/ledger/codec';
import { bytesToHex } from '#/ledger/codec/bytes';
import { algorithmOf, derSignature, verify } from '#/ledger/codec/keypairs';
import { combine, computeBinaryTransactionHash } from './combine';
import { setNativeAsset } from './encode-transaction';
import { claimOf, type Members, requestKind, signInOf } from './request-kind';
import { compressPubKey, deriveAddress, hash } from './utils';

/**
 * Carries the state from prepare to complete. The message holds the exact bytes to be signed, as
 * hex, and complete verifies against it, so neither it nor the transaction may be changed in
 * between.
 */
export interface RawSigningPrep {
  pubkey: string;
  signingPubKey: string;
  multiSign: boolean;
  transaction: Members;
  message: string;
  hashToSign: string;
}

/**
 * For a single signature that doesn't verify, signedTransaction and id are empty. A claim never
 * has an id, and its signedTransaction is the signature itself.
 */
export interface RawSigningResult {
  type: 'SignedTx' | 'SignedPayChanAuth' | 'MultiSignedTx';
  txnSignature: string;
  signatureVerifies: boolean;
  txJson: Members;
  signedTransaction: string;
  id: string;
}

interface RawSignature {
  pubKey: string;
  signature: string;
  /** The account for which the card signs, if it isn't the card's own. */
  signAs?: string;
}

/**
 * The prepared transaction no longer holds the type or command of a claim, so complete recognises
 * one by the first bytes of its message.
 */
const claimPrefix = bytesToHex(HashPrefix.paymentChannelClaim);

export const rawSigning = {
  /** With `multiSign`, the card is one of several signers. It signs for the account `signAs`, or for its own. */
  prepare(
    transaction: object,
    pubkey: string,
    multiSign = false,
    definitions?: XrplDefinitionsBase,
    signAs?: string,
  ): RawSigningPrep {
    checkPublicKey(pubkey);
    const signingPubKey = compressPubKey(pubkey);
    // The public key is part of the signed bytes, so it has to be set before encoding. It is empty
    // when there are several signers, because each key then stands in its own signer entry.
    const request: Members = { ...transaction, SigningPubKey: multiSign ? '' : signingPubKey };
    setNativeAsset(request);
    // An undefined signer makes preparedRequest encode for a single signature.
    const signer = multiSign ? signAs || deriveAddress(signingPubKey) : undefined;
    const prepared = preparedRequest(request, signer, definitions);
    // Ed25519 hashes the message as part of signing, so the card gets the whole message. For
    // secp256k1 it gets only the hash.
    const hashToSign = algorithmOf(signingPubKey) === 'ed25519' ? prepared.message : bytesToHex(hash(prepared.message));
    return { pubkey, signingPubKey, multiSign, ...prepared, hashToSign };
  },

  complete(prepared: RawSigningPrep, signature: string, definitions?: XrplDefinitionsBase): RawSigningResult {
    const { pubkey, signingPubKey, message, transaction } = prepared;
    checkPublicKey(pubkey);
    const txnSignature = ledgerSignature(signature, signingPubKey);
    // The check uses the converted signature and the compressed key, the same values that go into
    // the transaction.
    const signatureVerifies = verify(message, txnSignature, signingPubKey);
    const common = { txnSignature, signatureVerifies, id: '' };
    if (message.startsWith(claimPrefix)) {
      const signedTransaction = signatureVerifies ? txnSignature : '';
      return { ...common, type: 'SignedPayChanAuth', txJson: claimOf(transaction), signedTransaction };
    }
    // A wrong signature is reported and not thrown, and the returned transaction doesn't contain
    // it.
    if (!signatureVerifies) return { ...common, type: 'SignedTx', txJson: { ...transaction }, signedTransaction: '' };

    const txJson = { ...transaction, TxnSignature: txnSignature };
    // The native asset is shared state, and another encoding may have changed it since prepare.
    setNativeAsset(txJson);
    const signedTransaction = BinaryCodec.encode(txJson, definitions);
    // The id is the hash of the encoded transaction with its signature, so it can't be known
    // before this point.
    const id = computeBinaryTransactionHash(signedTransaction);
    return { ...common, type: 'SignedTx', txJson, signedTransaction, id };
  },

  completeMultiSigned(
    transaction: object,
    signatures: RawSignature[],
    definitions?: XrplDefinitionsBase,
  ): RawSigningResult {
    if (!Array.isArray(signatures)) throw new Error('SignersAndSignatures not array');
    if (signatures.length === 0) throw new Error('SignersAndSignatures empty');
    // Ledgers refuse a transaction that has both a signature of its own and a list of signers.
    const request: Members = { ...transaction, SigningPubKey: '', TxnSignature: undefined };
    setNativeAsset(request);
    // Each signature gives a complete blob with its own signer, and combine merges these blobs
    // into one transaction.
    const contributions = signatures.map(({ pubKey, signature, signAs }, index) => {
      const SigningPubKey = compressPubKey(pubKey);
      const Account = signAs || deriveAddress(SigningPubKey);
      const TxnSignature = ledgerSignature(signature, SigningPubKey);
      // The message includes the signer's account, so it is built anew for each signature.
      const { transaction: signed, message } = preparedRequest(request, Account, definitions);
      // One wrong signature stops the whole call, which is why the result below can state that the
      // signatures verify.
      if (!verify(message, TxnSignature, SigningPubKey)) throw new Error(`Invalid signature by/for ${Account}`);
      // Only the first blob keeps the signers from before, so that none appears twice.
      const before = index === 0 && Array.isArray(signed.Signers) ? signed.Signers : [];
      const Signers = [...before, { Signer: { Account, SigningPubKey, TxnSignature } }];
      return BinaryCodec.encode({ ...signed, Signers }, definitions);
    });
    const result = combine(contributions, definitions);
    // The members are decoded from the combined blob, so that txJson shows exactly what was
    // encoded, with all signers.
    const txJson = BinaryCodec.decode(result.signedTransaction, definitions);
    return { type: 'MultiSignedTx', txnSignature: '', signatureVerifies: true, txJson, ...result };
  },

  accountAddress(pubkey: string): string {
    checkPublicKey(pubkey);
    return deriveAddress(compressPubKey(pubkey));
  },
};

/**
 * The members that are signed and the bytes that the signature covers. An existing signature in the request is ignored.
 */
function preparedRequest(
  request: Members,
  signer: string | undefined,
  definitions?: XrplDefinitionsBase,
): Pick<RawSigningPrep, 'transaction' | 'message'> {
  // The kind is settled on the complete request, because the steps below remove the members that
  // decide it.
  const kind = requestKind(request);
  if (kind === 'claim') {
    // The signed bytes of a claim cover only the channel and the amount, so there is no place for
    // a signer's account.
    if (signer) throw new Error('Payment channel authorization: cannot Sign As');
    const { TransactionType, command, ...members } = request;
    const claim = claimOf(request);
    // The claim comes last and sets the lower-case names, so a request with Channel and Amount
    // also gets channel and amount.
    return { transaction: { ...members, ...claim }, message: BinaryCodec.encodeForSigningClaim(claim) };
  }
  const transaction = kind === 'signIn' ? signInOf(request) : request;
  const message = signer
    ? BinaryCodec.encodeForMultisigning(transaction, signer, definitions)
    : BinaryCodec.encodeForSigning(transaction, definitions);
  return { transaction, message };
}

/**
 * Accepts three lengths in hex digits: 64 for an Ed25519 key without its prefix, 66 for a key with
 * a prefix byte, and 130 for an uncompressed key, which is 04 and two coordinates of 64 digits.
 */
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

/**
 * Both algorithms give 64 bytes, which are 128 hex digits. An Ed25519 signature is used as it is,
 * while the two halves of a secp256k1 signature are converted to DER, the form that the ledger
 * expects.
 */
function ledgerSignature(signature: string, signingPubKey: string): string {
  if (typeof signature !== 'string') throw new Error('signature: string expected');
  if (signature.length !== 128) throw new Error('signature: incorrect length');
  return algorithmOf(signingPubKey) === 'ed25519' ? signature : derSignature(signature);
}

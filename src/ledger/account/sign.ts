/**
 * Signs what a request asks for, with one account or several.
 */
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { combine, type SignerEntry } from './combine';
import { setNativeAsset } from './encode-transaction';
import { type Keypair, sign as signMessage } from './keypairs';
import { claimOf, type Members, requestKind } from './request-kind';
import { sign_keypair } from './sign-keypair';
import { XRPL_Account } from './xrpl-account';

export interface SignResult {
  type: 'SignedTx' | 'MultiSignedTx' | 'SignedPayChanAuth';
  id: string;
  signedTransaction: string;
  txJson: Members;
  signers: string[] | SignerEntry[];
}

/** A transaction, or blobs of it that others signed. */
type Signable = object | (string | { signedTransaction: string })[];

export function sign(
  transaction: Signable,
  accounts?: XRPL_Account | XRPL_Account[],
  definitions?: XrplDefinitionsBase,
): SignResult {
  const request: Members = { ...transaction };
  setNativeAsset(request);
  const signers = accountsOf(accounts);
  const kind = requestKind(request);
  if (kind === 'claim') return signClaim(request, signers);
  if (kind === 'signIn') {
    delete request.TransactionType;
    request.SignIn = true;
  }

  const [only, ...others] = signers;
  if (only && others.length === 0) {
    const { _signAs: signAs } = only;
    const signed = sign_keypair(JSON.stringify(request), keypairOf(only), { signAs, definitions });
    return { type: 'SignedTx', ...signed, signers: [signAs || only.address || ''] };
  }
  const isBlobs = Array.isArray(transaction) && transaction.length > 0 && signers.length === 0;
  return combined(isBlobs ? blobsOf(transaction) : contributionsOf(request, signers, definitions), definitions);
}

function accountsOf(accounts: XRPL_Account | XRPL_Account[] | undefined): XRPL_Account[] {
  const list = accounts ? [accounts].flat() : [];
  if (!list.every((account) => account instanceof XRPL_Account)) throw new Error('Account not instanceof XRPL Account');
  return list;
}

function keypairOf({ keypair: { publicKey, privateKey } }: XRPL_Account): Keypair {
  if (!publicKey || !privateKey) throw new Error('The account has no private key.');
  return { publicKey, privateKey };
}

function signClaim(request: Members, accounts: XRPL_Account[]): SignResult {
  const [account, ...others] = accounts;
  if (!account || others.length > 0) throw new Error('Payment channel authorization: multi-signing not supported');
  if (account._signAs) throw new Error('Payment channel authorization: cannot Sign As');
  const claim = claimOf(request);
  const message = BinaryCodec.encodeForSigningClaim(claim);
  return {
    type: 'SignedPayChanAuth',
    id: '',
    signedTransaction: signMessage(message, keypairOf(account).privateKey),
    txJson: claim,
    signers: [account.address || ''],
  };
}

/** One blob for each account. Signers that were there before go into the first alone, or they would come out doubled. */
function contributionsOf(request: Members, accounts: XRPL_Account[], definitions?: XrplDefinitionsBase): string[] {
  return accounts.map((account, index) => {
    const json = JSON.stringify(index === 0 ? request : { ...request, Signers: undefined });
    const signAs = account._signAs || account.address;
    return sign_keypair(json, keypairOf(account), { signAs, definitions }).signedTransaction;
  });
}

function blobsOf(list: unknown[]): string[] {
  const blobs = list.every((item) => typeof item === 'object')
    ? list.map((item) => Object(item).signedTransaction)
    : list;
  const isBlob = (blob: unknown): blob is string => typeof blob === 'string' && /^[0-9a-f]+$/i.test(blob);
  if (!blobs.every(isBlob)) {
    throw new Error('TX Blob for multiSign not an array of { signedTransaction: ... } objects or blob strings');
  }
  return blobs.map((blob) => blob.toUpperCase());
}

function combined(blobs: string[], definitions?: XrplDefinitionsBase): SignResult {
  const result = combine(blobs, definitions);
  const txJson = BinaryCodec.decode(result.signedTransaction, definitions);
  return { type: 'MultiSignedTx', ...result, txJson, signers: txJson.Signers as SignerEntry[] };
}

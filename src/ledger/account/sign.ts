/**
 * Signs what a request asks for, with one account or with several.
 */
import { BinaryCodec, type XrplDefinitionsBase } from '#/ledger/codec';
import { type Keypair, sign as signMessage } from '#/ledger/codec/keypairs';
import { sign_keypair } from '#/ledger/codec/sign-keypair';
import type { SignerEntry } from '#/ledger/codec/signers';
import { combine } from './combine';
import { setNativeAsset } from './encode-transaction';
import { claimOf, type Members, requestKind, signInOf } from './request-kind';
import { XRPL_Account } from './xrpl-account';

/**
 * For a claim, `signedTransaction` is the bare signature and `id` is empty. `signers` holds
 * addresses when one account signed, and the entries of the transaction's `Signers` when
 * signatures were combined.
 */
export interface SignResult {
  type: 'SignedTx' | 'MultiSignedTx' | 'SignedPayChanAuth';
  id: string;
  signedTransaction: string;
  txJson: Members;
  signers: string[] | SignerEntry[];
}

/** A transaction, or blobs of it that other people have signed. */
type Signable = object | (string | { signedTransaction: string })[];

/** Without `accounts`, it combines the signatures that are there. */
export function sign(
  transaction: Signable,
  accounts?: XRPL_Account | XRPL_Account[],
  definitions?: XrplDefinitionsBase,
): SignResult {
  const members: Members = { ...transaction };
  // This must come before any encoding, because the codec reads and writes the native asset under
  // the name that is set here.
  setNativeAsset(members);
  const signers = accountsOf(accounts);
  const kind = requestKind(members);
  if (kind === 'claim') return signClaim(members, signers);
  const request = kind === 'signIn' ? signInOf(members) : members;

  const [account] = signers;
  // The original is passed, not `members`: spreading an array gives a plain object, which
  // `blobsOf` would refuse.
  if (!account) return combined(blobsOf(transaction), definitions);
  if (signers.length > 1) return combined(contributionsOf(request, signers, definitions), definitions);
  const { _signAs: signAs, address = '' } = account;
  // With `signAs`, the signature goes into `Signers`, even though a single account signs.
  const signed = sign_keypair(JSON.stringify(request), keypairOf(account), { signAs, definitions });
  return { type: 'SignedTx', ...signed, signers: [signAs || address] };
}

function accountsOf(accounts: XRPL_Account | XRPL_Account[] | undefined): XRPL_Account[] {
  const list = accounts ? [accounts].flat() : [];
  if (!list.every((account) => account instanceof XRPL_Account)) throw new Error('Account not instanceof XRPL Account');
  return list;
}

/**
 * An account may be known by its address alone. It can be created, but it can't sign.
 */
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

/** Makes one blob for each account. Only the first one keeps the signers from before, so that none appears twice. */
function contributionsOf(request: Members, accounts: XRPL_Account[], definitions?: XrplDefinitionsBase): string[] {
  // If A signed before and B and C sign now, the first blob holds A and B and the second only C.
  // `combine` then joins them to three signers.
  return accounts.map((account, index) => {
    const json = JSON.stringify(index === 0 ? request : { ...request, Signers: undefined });
    // Falls back to the account's own address, so that every blob has the form for several
    // signers, which `combine` needs.
    const signAs = account._signAs || account.address;
    return sign_keypair(json, keypairOf(account), { signAs, definitions }).signedTransaction;
  });
}

function blobsOf(list: unknown): string[] {
  if (!Array.isArray(list) || list.length === 0) throw new Error('There is no account to sign with.');
  // In a mixed list this is false, and the objects then fail the check for strings below. A `null`
  // passes here, but has no `signedTransaction` and fails there too.
  const areResults = list.every((item) => typeof item === 'object');
  const blobs: unknown[] = areResults ? list.map((item) => Object(item).signedTransaction) : list;
  return blobs.map((blob) => {
    if (typeof blob !== 'string' || !/^[0-9a-f]+$/i.test(blob)) {
      throw new Error('TX Blob for multiSign not an array of { signedTransaction: ... } objects or blob strings');
    }
    return blob.toUpperCase();
  });
}

function combined(blobs: string[], definitions?: XrplDefinitionsBase): SignResult {
  const result = combine(blobs, definitions);
  // Decoding the combined blob gives the final list of signers, including those who signed before.
  const txJson = BinaryCodec.decode(result.signedTransaction, definitions);
  return { type: 'MultiSignedTx', ...result, txJson, signers: txJson.Signers as SignerEntry[] };
}

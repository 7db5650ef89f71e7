/**
 * What the vault is asked, what it signs, and its answer.
 */
import type { AccountLib, XRPL_Account } from '#/ledger/account';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import type { Account } from '#/storage/models/account';

/** The ways in which a user can confirm that he may sign. They are reported to the backend. */
export const AuthMethods = {
  PIN: 'PIN',
  BIOMETRIC: 'BIOMETRIC',
  PASSPHRASE: 'PASSPHRASE',
  TANGEM: 'TANGEM',
  OTHER: 'OTHER',
} as const;
export type AuthMethods = (typeof AuthMethods)[keyof typeof AuthMethods];

export interface VaultRequest {
  /** The account for which the vault signs. The key may belong to another account. */
  account: Account;
  /** `true` if this is one of several signatures. */
  multiSign: boolean;
  transaction: SignableTransaction;
  /** Await it when the key is ready, right before it signs. Rejects if the signature isn't wanted any more. */
  confirm: (publicKey: string) => Promise<void>;
}

export interface Signature {
  result: SigningResult;
  /** The payment of the service fee, if there is one. */
  serviceFeeTx?: SigningResult;
}

/**
 * Returns the members to sign with the type that people have seen, so that a claim can't be signed as a sign-in, or the
 * other way round.
 */
export function announced({ JsonForSigning, InstanceType, Type }: SignableTransaction): Record<string, unknown> {
  return InstanceType === 'PseudoTransaction' ? { ...JsonForSigning, TransactionType: Type } : JsonForSigning;
}

/** Converts a signature of the library to the form that the app uses. */
export function signedBy(
  { keypair }: XRPL_Account,
  { id, signedTransaction, signers }: ReturnType<typeof AccountLib.sign>,
  signMethod: AuthMethods,
): SigningResult {
  const addresses = signers.filter((signer) => typeof signer === 'string');
  return { id, signedTransaction, signers: addresses, signerPubKey: keypair.publicKey ?? '', signMethod };
}

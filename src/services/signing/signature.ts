/**
 * What the vault is asked for, and what it gives.
 */
import type { SignableTransaction } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import type { Account } from '#/storage/models/account';

/** How the user has proved that he may sign. The backend is told. */
export const AuthMethods = {
  PIN: 'PIN',
  BIOMETRIC: 'BIOMETRIC',
  PASSPHRASE: 'PASSPHRASE',
  TANGEM: 'TANGEM',
  OTHER: 'OTHER',
} as const;
export type AuthMethods = (typeof AuthMethods)[keyof typeof AuthMethods];

export interface VaultRequest {
  /** For whom it is signed. The key may be another account's. */
  account: Account;
  /** One signature of several. */
  multiSign: boolean;
  transaction: SignableTransaction;
  /** To be awaited once the key is there, right before it signs. Rejects when it may sign nothing any more. */
  confirm: (publicKey: string) => Promise<void>;
}

export interface Signature {
  result: SigningResult;
  /** The payment of the service fee, where there is one. */
  serviceFeeTx?: SigningResult;
}

/** What is signed, under the name that people were told: a claim never passes for a sign-in, nor the other way round. */
export function announced({ JsonForSigning, InstanceType, Type }: SignableTransaction): Record<string, unknown> {
  return InstanceType === 'PseudoTransaction' ? { ...JsonForSigning, TransactionType: Type } : JsonForSigning;
}

/**
 * Whose key may sign for an account: its own, or that of the account which holds its regular key.
 */
import { AccessLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { AccountSet } from '#/ledger/model/transactions/account-set';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

export interface Signers {
  /** The account itself, if its key is here and the ledger takes it. */
  signer?: Account;
  /** The holder of its regular key, if that is here. */
  signerDelegate?: Account;
  /** One of the two. */
  preferredSigner: Account;
}

const isFull = ({ accessLevel }: Account) => accessLevel === AccessLevels.Full;

/** Throws an error for the user when nobody can sign. Where only one key counts, it is the holder of that one. */
export function findSigners(account: Account, key?: string): Signers {
  // What counts by one key does so whatever that key may do for the account.
  const signers = findAllSigners(account, Boolean(key));
  if (!key) return signers;
  const hasKey = ({ publicKey }: Account) => publicKey?.toUpperCase() === key.toUpperCase();
  const { signer, signerDelegate } = signers;
  if (signer && hasKey(signer)) return { signer, preferredSigner: signer };
  if (signerDelegate && hasKey(signerDelegate)) return { signerDelegate, preferredSigner: signerDelegate };
  throw new Error(Localize.t('payload.channelHasAnotherKey'));
}

function findAllSigners(account: Account, mayBeDisabled: boolean): Signers {
  const { regularKey, flags } = account;
  const holder = regularKey ? AccountRepository.findOne({ address: regularKey }) : undefined;
  const signerDelegate = holder && isFull(holder) ? holder : undefined;
  const isKeyGood = mayBeDisabled || !flags?.disableMasterKey;
  if (isFull(account) && isKeyGood) return { signer: account, signerDelegate, preferredSigner: account };
  if (signerDelegate) return { signerDelegate, preferredSigner: signerDelegate };
  throw new Error(reasonFor(account, holder));
}

function reasonFor(account: Account, holder?: Account): string {
  if (holder) return Localize.t('account.regularKeyAccountForThisAccountDoesNotImportedWithSignAccess');
  if (isFull(account)) return Localize.t('account.masterKeyForThisAccountDisableRegularKeyNotFound');
  return Localize.t('payload.forcedSignersAccountsDoesNotExist', { accounts: account.address });
}

/**
 * Some settings can be given up with the account's own key alone. Once that is disabled, the ledger no longer asks for it.
 */
export const needsMasterKey = (transaction: BaseTransaction, { flags }: Account): boolean =>
  transaction instanceof AccountSet && transaction.needsMasterKey && !flags?.disableMasterKey;

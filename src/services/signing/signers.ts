/**
 * Finds the keys that may sign for an account: its own, and the key of the account that is its regular key. Some
 * signatures must come from a certain one.
 */
import { hasOwnKey, isOnCard } from '#/base/enums';
import { Localize } from '#/base/localize';
import { recordOf, textOf } from '#/base/unknown';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { AccountSet } from '#/ledger/model/transactions/account-set';
import { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import type { KeyHolders } from '#/storage/repositories/account-repository';

export interface AvailableSigners extends KeyHolders {
  /** The account itself if it can sign, and the holder of its regular key otherwise. */
  preferredSigner: Account;
}

/**
 * Throws an error for the user when the app has no key that may sign. With `key`, a public key, it only finds the
 * holder of that key.
 */
export function findSigners(account: Account, key?: string): AvailableSigners {
  // A signature that must come from a certain key is also valid if that key is disabled for the account.
  const signers = findAllSigners(account, Boolean(key));
  if (!key) return signers;
  const hasKey = ({ publicKey }: Account) => publicKey?.toUpperCase() === key.toUpperCase();
  const { signer, signerDelegate } = signers;
  if (signer && hasKey(signer)) return { signer, preferredSigner: signer };
  if (signerDelegate && hasKey(signerDelegate)) return { signerDelegate, preferredSigner: signerDelegate };
  throw new Error(Localize.t('payload.channelHasAnotherKey'));
}

function findAllSigners(account: Account, mayBeDisabled: boolean): AvailableSigners {
  const holders = AccountRepository.getKeyHolders(account);
  const signer = mayBeDisabled && hasOwnKey(account) ? account : holders.signer;
  const preferredSigner = signer ?? holders.signerDelegate;
  if (!preferredSigner) throw new Error(reasonFor(account));
  return { ...holders, signer, preferredSigner };
}

function reasonFor(account: Account): string {
  const isHolder = ({ address }: Account) => address === account.regularKey;
  if (AccountRepository.getAccounts().some(isHolder)) {
    return Localize.t('account.regularKeyAccountForThisAccountDoesNotImportedWithSignAccess');
  }
  if (hasOwnKey(account)) return Localize.t('account.masterKeyForThisAccountDisableRegularKeyNotFound');
  return Localize.t('payload.forcedSignersAccountsDoesNotExist', { accounts: account.address });
}

/** Returns `true` if a card may have to sign, with the account's own key or with its regular key. */
export const mayNeedCard = (account: Account): boolean =>
  Object.values(AccountRepository.getKeyHolders(account)).some((holder) => holder && isOnCard(holder));

/**
 * Returns `true` if only the account's own key can sign the change of these settings. Once that key is disabled, the
 * ledger accepts others.
 */
export const needsMasterKey = (transaction: BaseTransaction, { flags }: Account): boolean =>
  transaction instanceof AccountSet && transaction.needsMasterKey && !flags?.disableMasterKey;

/**
 * Returns the public key that must sign, or `undefined` if any key of the account will do. Rejects with a message for
 * people if the app doesn't have that key.
 */
export async function findRequiredKey(transaction: BaseTransaction, source: Account, isMultiSign: boolean) {
  if (transaction instanceof PaymentChannelAuthorize) return findChannelKey(transaction, source);
  return !isMultiSign && needsMasterKey(transaction, source) ? source.publicKey : undefined;
}

/** With another key than the channel's own, the recipient of a claim would deliver something and get no money. */
async function findChannelKey({ Channel }: PaymentChannelAuthorize, source: Account): Promise<string> {
  const { node } = await LedgerService.getLedgerEntry({ payment_channel: Channel });
  const key = textOf(recordOf(node).PublicKey);
  const network = NetworkService.getNetwork().name;
  if (!key) throw new Error(Localize.t('payload.channelIsNotThere', { network }));
  findSigners(source, key);
  return key;
}

/**
 * Checks what is necessary before a request can be reviewed: the right network, and an account that can sign.
 */
import { hasOwnKey } from '#/base/enums';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import { NetworkService } from '#/ledger/network/network-service';
import type { Payload } from '#/services/payload/payload';
import { needsMasterKey } from '#/services/signing/signers';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { isOwnAffair } from './own-affairs';

/** What people have to do before the review. */
export type RequiredAction =
  /** `network` is `undefined` if the app doesn't know the network. */
  | { kind: 'SWITCH_NETWORK'; name: string; network?: Network }
  | { kind: 'ADD_ACCOUNT' }
  | { kind: 'FORCED_SIGNER'; signers: string[] }
  /**
   * The Kiplet was opened for this account, which can't sign. The request changes the account itself, so no other
   * account may take its place.
   */
  | { kind: 'UNABLE_ACCOUNT'; account: string }
  /** The account's own key is disabled, and the app doesn't have its regular key. */
  | { kind: 'LOST_KEY'; label: string };

/** `key` names the network for which the request was made. If it is `undefined`, any network will do. */
export function checkForcedNetwork(key: string | undefined): RequiredAction | undefined {
  if (!key || key === NetworkService.getNetwork().key) return undefined;
  const network = NetworkRepository.findOne({ key });
  return { kind: 'SWITCH_NETWORK', name: network?.name ?? term(key), network };
}

/** Compares the network id in the transaction. On another network, the amounts would be other money. */
export function checkNetworkID({ payload }: Payload): RequiredAction | undefined {
  const { NetworkID } = payload.request_json;
  if (NetworkID === undefined || Number(NetworkID) === NetworkService.getNetworkId()) return undefined;
  const [network] = NetworkRepository.query({ networkId: Number(NetworkID) });
  const name = network?.name ?? `${Localize.t('global.networkId')} ${term(NetworkID)}`;
  return { kind: 'SWITCH_NETWORK', name, network };
}

export interface SigningAccounts {
  accounts: Account[];
  /** The account that is selected first. */
  source: Account;
}

/**
 * Finds the accounts that may sign the request. The one that the request names is selected first, then the one of the
 * Kiplet, then the default account. Hidden accounts are only offered if the request or the Kiplet names them.
 */
export function findAccounts(
  payload: Payload,
  transaction: SignableTransaction,
  ofKiplet?: string,
): SigningAccounts | RequiredAction {
  const { Account: named, Delegate } = transaction;
  const signers = Delegate ? [Delegate] : payload.getSigners();
  // If several people sign for an account, its own signature doesn't count.
  const known = AccountRepository.getAccounts().filter(({ address }) => !payload.isMultiSign() || address !== named);
  const signable = known.filter((account) => canSign(account, payload, transaction));
  const accounts = signable.filter(({ address, hidden }) =>
    signers.length > 0 ? signers.includes(address) : !hidden || address === named || address === ofKiplet,
  );
  const find = (wanted?: string) => accounts.find(({ address }) => address === wanted);
  const source = find(named) ?? find(ofKiplet) ?? find(CoreRepository.getDefaultAccount()?.address) ?? accounts[0];

  // Signers that the request names sign for themselves, so the account of the Kiplet doesn't matter.
  const meant = named ?? (signers.length > 0 ? undefined : ofKiplet);
  if (meant && meant !== source?.address && isOwnAffair(transaction) && isForSigner(payload, transaction)) {
    const unable: RequiredAction = named
      ? { kind: 'FORCED_SIGNER', signers: [named] }
      : { kind: 'UNABLE_ACCOUNT', account: meant };
    return lostKey(known, [meant]) ?? unable;
  }
  if (source) return { accounts, source };
  const isForced = signers.length > 0 && signable.length > 0;
  return lostKey(known, signers) ?? (isForced ? { kind: 'FORCED_SIGNER', signers } : { kind: 'ADD_ACCOUNT' });
}

function canSign(account: Account, payload: Payload, transaction: SignableTransaction): boolean {
  const isFull = hasOwnKey(account);
  // A claim needs the key of the channel. That key may be disabled for the account and still sign claims.
  if (isFull && transaction instanceof PaymentChannelAuthorize) return true;
  if (!AccountRepository.isSignable(account)) return false;
  return isFull || payload.isMultiSign() || !needsMasterKey(transaction, account);
}

/** Finds an account whose key is disabled. If `wanted` is empty, it can be any account. */
function lostKey(accounts: Account[], wanted: string[]): RequiredAction | undefined {
  const account = accounts
    .filter(({ address }) => wanted.length === 0 || wanted.includes(address))
    .find((each) => hasOwnKey(each) && !AccountRepository.isSignable(each));
  return account && { kind: 'LOST_KEY', label: account.label };
}

/**
 * `true` if the signer's account must exist on the ledger. That isn't necessary for sign-ins and claims, for one of
 * several signers, and for an import.
 */
export const needsActivation = (payload: Payload | undefined, { Type }: SignableTransaction): boolean =>
  !payload?.isPseudoTransaction() && !payload?.isMultiSign() && Type !== 'Import';

/**
 * `true` if the transaction belongs to the account that signs. With several signers or a delegate, it belongs to
 * another account, and an import names the account on the other network.
 */
export const isForSigner = (payload: Payload, { Type, Delegate }: SignableTransaction): boolean =>
  !payload.isMultiSign() && !Delegate && Type !== 'Import';

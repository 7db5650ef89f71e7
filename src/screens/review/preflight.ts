/**
 * What has to be settled before a request can be reviewed: the network, and who may sign.
 */
import { AccessLevels } from '#/base/enums';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import { NetworkService } from '#/ledger/network/network-service';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';

/** What the user has to do first. */
export type RequiredAction =
  /** Without a record the app doesn't have the network at all. */
  | { kind: 'SWITCH_NETWORK'; name: string; network?: Network }
  | { kind: 'ADD_ACCOUNT' }
  | { kind: 'FORCED_SIGNER'; signers: string[] }
  /** A Kiplet's request begins with the account that the Kiplet was opened for, or not at all. */
  | { kind: 'UNABLE_ACCOUNT'; account: string };

/** The request is for the network with this key, if for any. */
export function checkForcedNetwork(key: string | undefined): RequiredAction | undefined {
  if (!key || key === NetworkService.getNetwork().key) return undefined;
  const network = NetworkRepository.findOne({ key });
  return { kind: 'SWITCH_NETWORK', name: network?.name ?? term(key), network };
}

/** The request names the network in what is to be signed: elsewhere it would mean other money. */
export function checkNetworkID({ payload }: Payload): RequiredAction | undefined {
  const { NetworkID } = payload.request_json;
  if (NetworkID === undefined || Number(NetworkID) === NetworkService.getNetworkId()) return undefined;
  const [network] = NetworkRepository.query({ networkId: Number(NetworkID) });
  const name = network?.name ?? `${Localize.t('global.networkId')} ${term(NetworkID)}`;
  return { kind: 'SWITCH_NETWORK', name, network };
}

export interface Signable {
  accounts: Account[];
  /** The one to begin with. */
  source: Account;
}

/** The accounts that may sign the request. Hidden ones only when it names them, or its Kiplet was opened for one. */
export function findAccounts(
  payload: Payload,
  transaction: SignableTransaction,
  account?: string,
): Signable | RequiredAction {
  const { Account: named, Delegate } = transaction;
  // Where several sign for an account, its own signature counts for nothing.
  const counts = ({ address }: Account) => !payload.isMultiSign() || address !== named;
  // A claim counts by the channel's own key, whatever that may still sign for the account.
  const isClaim = transaction instanceof PaymentChannelAuthorize;
  const hasKey = (each: Account) =>
    AccountRepository.isSignable(each) || (isClaim && each.accessLevel === AccessLevels.Full);
  const signable = AccountRepository.getAccounts().filter((each) => hasKey(each) && counts(each));
  const signers = Delegate ? [Delegate] : payload.getSigners();
  if (signable.length === 0) return { kind: 'ADD_ACCOUNT' };

  const isAllowed = ({ address, hidden }: Account) =>
    signers.length > 0 ? signers.includes(address) : !hidden || address === named || address === account;
  const accounts = signable.filter(isAllowed);
  if (account) {
    const source = accounts.find(({ address }) => address === account);
    return source ? { accounts, source } : { kind: 'UNABLE_ACCOUNT', account };
  }
  const source =
    accounts.find(({ address }) => address === named) ??
    accounts.find(({ address }) => address === CoreRepository.getDefaultAccount()?.address) ??
    accounts[0];
  if (source) return { accounts, source };
  return signers.length > 0 ? { kind: 'FORCED_SIGNER', signers } : { kind: 'ADD_ACCOUNT' };
}

/** Whether the ledger has to know the signer. Of several that sign, and for an import, it needn't. */
export const needsActivation = (payload: Payload | undefined, { Type }: SignableTransaction): boolean =>
  !payload?.isPseudoTransaction() && !payload?.isMultiSign() && Type !== 'Import';

/** Several sign for one account, a delegate signs for another, and an import names the account on the other network. */
export const isForSigner = (payload: Payload, { Type, Delegate }: SignableTransaction): boolean =>
  !payload.isMultiSign() && !Delegate && Type !== 'Import';

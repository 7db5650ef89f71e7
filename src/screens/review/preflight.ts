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
import { needsMasterKey } from '#/services/signing/signers';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';

/** What the user has to do first. */
export type RequiredAction =
  /** Without a record the app doesn't have the network at all. */
  | { kind: 'SWITCH_NETWORK'; name: string; network?: Network }
  | { kind: 'ADD_ACCOUNT' }
  | { kind: 'FORCED_SIGNER'; signers: string[] }
  /** The Kiplet was opened for this account, and its request concerns the account itself. */
  | { kind: 'UNABLE_ACCOUNT'; account: string }
  /** The ledger no longer takes the account's own key, and the other one isn't here. */
  | { kind: 'LOST_KEY'; label: string };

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

/**
 * They change the account's own keys, settings and numbers, or what only it has under a number. Done to another account, they
 * could lock people out of it, or do nothing and be called a success.
 */
const ownAffairs = [
  'AccountDelete',
  'AccountSet',
  'DelegateSet',
  'DepositPreauth',
  'DIDDelete',
  'DIDSet',
  'OfferCancel',
  'OracleDelete',
  'OracleSet',
  'SetHook',
  'SetRegularKey',
  'SignerListSet',
  'TicketCreate',
];

/**
 * The accounts that may sign the request. It begins with the one that it names, else with that of its Kiplet, else with the
 * default one. Hidden ones are offered only when they are meant.
 */
export function findAccounts(
  payload: Payload,
  transaction: SignableTransaction,
  ofKiplet?: string,
): Signable | RequiredAction {
  const { Account: named, Delegate, TransactionType: type = '' } = transaction;
  const signers = Delegate ? [Delegate] : payload.getSigners();
  // Where several sign for an account, its own signature counts for nothing.
  const known = AccountRepository.getAccounts().filter(({ address }) => !payload.isMultiSign() || address !== named);
  const signable = known.filter((account) => hasKey(account, payload, transaction));
  const accounts = signable.filter(({ address, hidden }) =>
    signers.length > 0 ? signers.includes(address) : !hidden || address === named || address === ofKiplet,
  );
  const find = (wanted?: string) => accounts.find(({ address }) => address === wanted);
  const source = find(named) ?? find(ofKiplet) ?? find(CoreRepository.getDefaultAccount()?.address) ?? accounts[0];

  // Signers that the request names sign for themselves, whatever account its Kiplet was opened for.
  const meant = named ?? (signers.length > 0 ? undefined : ofKiplet);
  if (meant && meant !== source?.address && ownAffairs.includes(type) && isForSigner(payload, transaction)) {
    const unable: RequiredAction = named
      ? { kind: 'FORCED_SIGNER', signers: [named] }
      : { kind: 'UNABLE_ACCOUNT', account: meant };
    return lostKey(known, [meant]) ?? unable;
  }
  if (source) return { accounts, source };
  const isForced = signers.length > 0 && signable.length > 0;
  return lostKey(known, signers) ?? (isForced ? { kind: 'FORCED_SIGNER', signers } : { kind: 'ADD_ACCOUNT' });
}

function hasKey(account: Account, payload: Payload, transaction: SignableTransaction): boolean {
  const isFull = account.accessLevel === AccessLevels.Full;
  // A claim counts by the channel's own key, whatever that may still sign for the account.
  if (isFull && transaction instanceof PaymentChannelAuthorize) return true;
  if (!AccountRepository.isSignable(account)) return false;
  return isFull || payload.isMultiSign() || !needsMasterKey(transaction, account);
}

/** Any account will do unless some are wanted. */
function lostKey(accounts: Account[], wanted: string[]): RequiredAction | undefined {
  const account = accounts
    .filter(({ address }) => wanted.length === 0 || wanted.includes(address))
    .find((each) => each.accessLevel === AccessLevels.Full && !AccountRepository.isSignable(each));
  return account && { kind: 'LOST_KEY', label: account.label };
}

/** Whether the ledger has to know the signer. Of several that sign, and for an import, it needn't. */
export const needsActivation = (payload: Payload | undefined, { Type }: SignableTransaction): boolean =>
  !payload?.isPseudoTransaction() && !payload?.isMultiSign() && Type !== 'Import';

/** Several sign for one account, a delegate signs for another, and an import names the account on the other network. */
export const isForSigner = (payload: Payload, { Type, Delegate }: SignableTransaction): boolean =>
  !payload.isMultiSign() && !Delegate && Type !== 'Import';

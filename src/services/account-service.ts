/**
 * Keeps the stored accounts up to date with the ledger: after each new connection, after each transaction that affects
 * one of them, and after each gap in what the node tells.
 */
import EventEmitter from 'eventemitter3';
import { AccountTypes } from '#/base/enums';
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { Meta } from '#/ledger/model/metadata';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { disk } from '#/platform/disk';
import type { Message } from '#/platform/ledger-client';
import type { Account } from '#/storage/models/account';
import type { AccountDetails } from '#/storage/models/account-details';
import type { Fields } from '#/storage/models/fields';
import { AccountRepository } from '#/storage/repositories';
import { readAccountDetails, unknownAccount } from './accounts/account-details';
import { updateAMMPairs } from './accounts/liquidity-pools';
import { RefreshQueue, type Sending } from './accounts/refresh-queue';
import { getNormalizedAccountLines } from './accounts/trust-lines';

interface Events {
  /** `addresses` are the stored accounts that the transaction has affected. */
  transaction: [transaction: Message, addresses: string[], changes: Meta];
  /** Some transactions may have been missed. From now on they are reported again. */
  gap: [];
}

/**
 * An issuer's trust lines change with every ledger. After a refresh they rest for this many milliseconds for each 200
 * lines.
 */
const LINES_REST = 2000;
/**
 * The fewest seconds between two refreshes because of a gap. Some nodes leave out ledgers all the time, and the more
 * accounts there are, the more requests each refresh needs.
 */
const GAP_REST = 10;

class AccountServiceClass extends EventEmitter<Events> {
  /** The addresses of all stored accounts. */
  private accounts: string[] = [];
  private readonly details = new RefreshQueue('account info', (...order) => this.updateAccountInfo(...order));
  private readonly tokens = new RefreshQueue('tokens', (...order) => this.updateTokens(...order));
  /** Accounts whose stored trust lines may be out of date. */
  private readonly changedLines = new Set<string>();
  /** These two have a single entry for all accounts. The queue repeats it after a failure. */
  private readonly subscription = new RefreshQueue('subscription', () => this.subscribe());
  private readonly gaps = new RefreshQueue('gap', () => this.catchUp());
  /** `true` after a subscription request that has failed. Transactions may have been missed since. */
  private isDeaf = false;
  /** The network of the last subscription. */
  private heardNetwork?: string;
  private readonly logger = LoggerService.createLogger('Account');

  async initialize(): Promise<void> {
    this.loadAccounts();
    AccountRepository.on('accountCreate', this.onAccountsChange);
    AccountRepository.on('accountRemove', this.onAccountsChange);
    // Accounts rest because of requests to the former network, so they needn't rest on the new one.
    NetworkService.on('networkChange', () => this.tokens.endRest(this.accounts));
    NetworkService.on('connect', () => this.follow(this.accounts));
    NetworkService.on('gap', () => this.gaps.add(['all accounts']));
  }

  private loadAccounts(): void {
    const accounts = AccountRepository.getAccounts();
    if (accounts.length > 0) {
      this.logger.debug(`Presented accounts: ${accounts.map(lineOf).join('')}`);
      disk.protect().catch((failure) => this.logger.warn('protect', failure));
    }
    this.accounts = accounts.map(({ address }) => address);
  }

  private readonly onAccountsChange = (): void => {
    const former = this.accounts;
    this.loadAccounts();
    // Each new connection subscribes to all accounts.
    if (!NetworkService.isConnected()) return;
    const removed = former.filter((address) => !this.accounts.includes(address));
    if (removed.length > 0) {
      const request = { command: 'unsubscribe', accounts: removed };
      this.logger.debug(`Unsubscribe from ${removed.length} accounts`, removed);
      NetworkService.send(request).catch((failure) => this.logger.warn('unsubscribe', failure));
    }
    const added = this.accounts.filter((address) => !former.includes(address));
    this.tokens.endRest(added);
    this.follow(added);
  };

  /** Subscribes on the present connection. A new connection has no subscriptions. */
  private follow(addresses: string[]): void {
    if (addresses.length === 0) return;
    NetworkService.onEvent('transaction', this.transactionHandler);
    this.subscription.add(['all accounts']);
    this.refresh(addresses);
  }

  /** The queue repeats it until it succeeds, because the app hears of no transactions without it. */
  private async subscribe(): Promise<undefined> {
    const network = NetworkService.getNetwork().key;
    const wasDeaf = this.isDeaf;
    this.isDeaf = true;
    this.logger.debug(`Subscribe to ${this.accounts.length} accounts`, this.accounts);
    await NetworkService.ask({ command: 'subscribe', accounts: this.accounts });
    this.isDeaf = false;
    if (wasDeaf) this.refresh(this.accounts);
    if (wasDeaf || this.heardNetwork === network) this.emit('gap');
    this.heardNetwork = network;
  }

  private async catchUp(): Promise<number> {
    this.refresh(this.accounts);
    this.emit('gap');
    return Math.max(GAP_REST, this.accounts.length) * 1000;
  }

  private readonly transactionHandler = ({ transaction, meta }: Message): void => {
    const touching = recordOf(transaction);
    this.logger.debug(`transactionHandler [${touching.hash ?? 'NO_HASH'}]`);
    const changes = new Meta(recordOf(meta));
    // A transaction can concern an account without a change that names it, for example when a hook has rejected a
    // payment to the account, or when an issuer has burned one of its NFTs.
    const named = [touching.Account, touching.Destination, touching.Owner];
    const own = this.accounts.filter((address) => named.includes(address) || changes.touches(address));
    if (own.length === 0) return;
    for (const address of own) if (changes.hasTouchedLineOf(address)) this.changedLines.add(address);
    // The account has sent the transaction itself, so people want to see the result now.
    if (own.includes(String(touching.Account))) this.tokens.endRest(own);
    this.details.add(own);
    this.emit('transaction', touching, own, changes);
  };

  private refresh(addresses: string[]): void {
    for (const address of addresses) this.changedLines.add(address);
    this.details.add(addresses);
  }

  /** Refreshes the named accounts, or all. Resolves when they are up to date, even if others are still waiting. */
  async updateAccountsDetails(addresses: string[] = []): Promise<void> {
    const named = this.accounts.filter((address) => addresses.length === 0 || addresses.includes(address));
    this.refresh(named);
    await this.details.whenDone(named);
    await this.tokens.whenDone(named);
  }

  /** Refreshes the balance first, so that it doesn't wait for requests that the node may refuse. */
  private async updateAccountInfo(address: string, sending: Sending): Promise<undefined> {
    const { store, findDetails } = stateOf(address);
    const reply = await LedgerService.getAccountInfo(address, sending);
    const isUnknown = 'error' in reply;
    const details = isUnknown ? { ...unknownAccount, lines: [] } : readAccountDetails(reply);
    const isWithoutLines = !isUnknown && !findDetails();
    await store({ ...details, ...(isWithoutLines && { updatedAt: new Date(0) }) });
    if (isUnknown || !this.changedLines.delete(address)) return;
    this.tokens.add([address]);
  }

  /** Keeps the stored lines if the node doesn't return them. */
  private async updateTokens(address: string, sending: Sending): Promise<number> {
    const { id, store, findDetails } = stateOf(address);
    // This refresh was due when the app came from another network. The balance comes first, or it would seem to be 0.
    if (!findDetails()) return 0;
    const { lines, count } = await getNormalizedAccountLines(address, id, sending);
    await store({ lines, ...(!findDetails()?.hasReadLines && { updatedAt: new Date() }) });
    await updateAMMPairs([...(findDetails()?.lines ?? [])], sending);
    return Math.floor(count / 200) * LINES_REST;
  }
}

/**
 * Gives access to what is stored of an account on the present network. Nothing is written after the app has changed its
 * network or removed the account.
 */
function stateOf(address: string) {
  const network = NetworkService.getNetwork();
  const id = `${address}.${network.networkId}`;
  const find = () => AccountRepository.findOne({ address });
  return {
    id,
    findDetails: () => find()?.details.find((stored) => stored.id === id),
    async store(changes: Fields<AccountDetails>): Promise<void> {
      if (!find() || !NetworkService.getNetwork().id.equals(network.id)) return;
      await AccountRepository.updateDetails(address, { id, network, ...changes });
    },
  };
}

/** Describes an account in the log. Support needs to know what the app may sign for. */
const lineOf = ({ address, accessLevel, type, flags }: Account): string =>
  `\n${address}-${accessLevel} ${flags?.disableMasterKey ? '[MasterDisabled]' : ''} ${type === AccountTypes.Regular ? '' : `[${type}]`}`;

export const AccountService = new AccountServiceClass();

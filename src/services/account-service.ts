/**
 * Keeps what is stored of the accounts as the ledger has it: after each connection, and after each transaction that
 * touches one.
 */
import EventEmitter from 'eventemitter3';
import { LoggerService } from '#/base/logger';
import { Meta } from '#/ledger/model/metadata';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { recordOf } from '#/ledger/network/reply';
import { disk } from '#/platform/disk';
import { growingPause } from '#/platform/growing-pause';
import type { Message } from '#/platform/ledger-client';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { readAccountDetails, unknownAccount } from './accounts/account-details';
import { storePools } from './accounts/liquidity-pools';
import { readTrustLines } from './accounts/trust-lines';

interface Events {
  /** With the stored addresses that the transaction has touched. */
  transaction: [transaction: Message, addresses: string[]];
  /** Transactions may have gone by unheard. From now on they are told again. */
  gap: [];
}

class AccountServiceClass extends EventEmitter<Events> {
  /** Addresses of all stored accounts. */
  private accounts: string[] = [];
  /** What is still to be refreshed. An address may be asked for again while it is being refreshed. */
  private readonly due = new Set<string>();
  private refreshing?: Promise<void>;
  /** Refreshes in a row that left something undone, and the next one. */
  private failures = 0;
  private repetition?: ReturnType<typeof setTimeout>;
  private isSubscribing = false;
  /** The accounts or the connection have changed while the node was being told. */
  private isSubscriptionDue = false;
  private resubscription?: ReturnType<typeof setTimeout>;
  /** The network whose transactions were told last. */
  private heardNetwork?: string;
  private readonly logger = LoggerService.createLogger('Account');

  async initialize(): Promise<void> {
    this.loadAccounts();
    AccountRepository.on('accountCreate', this.onAccountsChange);
    AccountRepository.on('accountRemove', this.onAccountsChange);
    NetworkService.on('connect', this.follow);
  }

  private loadAccounts(): void {
    this.accounts = AccountRepository.getAccounts().map(({ address }) => address);
    if (this.accounts.length > 0) disk.protect().catch((failure) => this.logger.warn('protect', failure));
  }

  private readonly onAccountsChange = (): void => {
    const { accounts } = this;
    this.loadAccounts();
    // Each connection begins with all of them.
    if (!NetworkService.isConnected()) return;
    if (accounts.length > 0) {
      const request = { command: 'unsubscribe', accounts };
      NetworkService.send(request).catch((failure) => this.logger.warn('unsubscribe', failure));
    }
    this.follow();
  };

  /** On the present connection. A new one knows nothing of what was asked before. */
  private readonly follow = (): void => {
    if (this.accounts.length === 0) return;
    NetworkService.onEvent('transaction', this.transactionHandler);
    void this.subscribe();
    void this.updateAccountsDetails();
  };

  /** Until it stands: without it the app hears of nothing. Each new connection begins it anew, at once. */
  private async subscribe(failures = 0): Promise<void> {
    clearTimeout(this.resubscription);
    this.isSubscriptionDue = this.isSubscribing;
    if (this.isSubscribing) return;
    this.isSubscribing = true;
    const network = NetworkService.getNetwork().key;
    let refusal: unknown;
    try {
      await NetworkService.ask({ command: 'subscribe', accounts: this.accounts });
    } catch (failure) {
      this.logger.warn('subscribe', failure);
      refusal = failure;
    }
    this.isSubscribing = false;
    if (this.isSubscriptionDue) return this.subscribe(failures);
    if (!refusal) {
      if (failures > 0) void this.updateAccountsDetails();
      if (failures > 0 || this.heardNetwork === network) this.emit('gap');
      this.heardNetwork = network;
    } else if (!isFinal(refusal)) {
      const again = () => void (NetworkService.isConnected() && this.subscribe(failures + 1));
      this.resubscription = setTimeout(again, growingPause(failures + 1));
    }
  }

  private readonly transactionHandler = ({ transaction, meta }: Message): void => {
    const touching = recordOf(transaction);
    const changes = new Meta(recordOf(meta));
    const touched = new Set([
      touching.Account,
      // A check, an escrow, an offer or a freeze moves nothing of theirs so far.
      touching.Destination,
      touching.Owner,
      recordOf(touching.LimitAmount).issuer,
      ...Object.keys(changes.parseBalanceChanges()),
      ...changes.parseOwnerCountChanges().map(({ address }) => address),
    ]);
    const own = this.accounts.filter((address) => touched.has(address));
    if (own.length === 0) return;
    void this.updateAccountsDetails(own);
    this.emit('transaction', touching, own);
  };

  /** Of all stored accounts, unless some are named. Settles when everything that was asked for is done. */
  updateAccountsDetails(addresses: string[] = []): Promise<void> {
    for (const address of this.accounts) {
      if (addresses.length === 0 || addresses.includes(address)) this.due.add(address);
    }
    this.refreshing ??= this.refresh().finally(() => {
      this.refreshing = undefined;
    });
    return this.refreshing;
  }

  /** One after another, so that no older answer replaces a newer one. */
  private async refresh(): Promise<void> {
    const failed: string[] = [];
    for (let address = this.next(); address; address = this.next()) {
      this.due.delete(address);
      await this.updateAccountInfo(address).catch((failure) => {
        this.logger.error(`Update account info [${address}]`, failure);
        if (!isFinal(failure)) failed.push(address);
      });
    }
    this.failures = failed.length > 0 ? this.failures + 1 : 0;
    clearTimeout(this.repetition);
    if (failed.length > 0) this.repetition = setTimeout(() => this.repeat(failed), growingPause(this.failures));
  }

  /** The next connection refreshes all of them anyway. */
  private repeat(addresses: string[]): void {
    if (NetworkService.isConnected()) void this.updateAccountsDetails(addresses);
  }

  /** The account that the user looks at doesn't wait for the others. */
  private next(): string | undefined {
    const due = [...this.due];
    const shown = CoreRepository.getDefaultAccount()?.address;
    return due.find((address) => address === shown) ?? due[0];
  }

  private async updateAccountInfo(address: string): Promise<void> {
    const network = NetworkService.getNetwork();
    const id = `${address}.${network.networkId}`;
    const reply = await LedgerService.getAccountInfo(address);
    const isUnknown = 'error' in reply;
    const details = isUnknown ? unknownAccount : readAccountDetails(reply);
    const lines = isUnknown ? [] : await readTrustLines(address, id);

    // The network may have changed between two answers.
    const isStored = AccountRepository.findOne({ address }) !== undefined;
    if (!isStored || !NetworkService.getNetwork().id.equals(network.id)) return;
    const account = await AccountRepository.updateDetails(address, { id, network, ...details, lines });
    await storePools(account.details.find((stored) => stored.id === id)?.lines ?? []);
  }
}

/** Whether it is useless to ask again. */
const isFinal = (failure: unknown) => failure instanceof NodeRefusal && !failure.isPassing;

export const AccountService = new AccountServiceClass();

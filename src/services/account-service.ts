/**
 * Keeps what is stored of the accounts as the ledger has it: after each connection, and after each transaction that
 * touches one.
 */
import EventEmitter from 'eventemitter3';
import { LoggerService } from '#/base/logger';
import { Meta } from '#/ledger/model/metadata';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf, recordOf } from '#/ledger/network/reply';
import type { Message } from '#/platform/ledger-client';
import { AccountRepository } from '#/storage/repositories';
import { readAccountDetails, unknownAccount } from './accounts/account-details';
import { storePools } from './accounts/liquidity-pools';
import { readTrustLines } from './accounts/trust-lines';

interface Events {
  /** With the stored addresses that the transaction has touched. */
  transaction: [transaction: Message, addresses: string[]];
}

class AccountServiceClass extends EventEmitter<Events> {
  /** Addresses of all stored accounts. */
  private accounts: string[] = [];
  /** What is still to be refreshed. An address may be asked for again while it is being refreshed. */
  private readonly due = new Set<string>();
  private refreshing?: Promise<void>;
  private readonly logger = LoggerService.createLogger('Account');

  async initialize(): Promise<void> {
    this.loadAccounts();
    AccountRepository.on('accountCreate', this.onAccountsChange);
    AccountRepository.on('accountRemove', this.onAccountsChange);
    NetworkService.on('connect', this.follow);
  }

  private loadAccounts(): void {
    this.accounts = AccountRepository.getAccounts().map(({ address }) => address);
  }

  private readonly onAccountsChange = (): void => {
    this.send('unsubscribe');
    this.loadAccounts();
    this.follow();
  };

  /** On the present connection. A new one knows nothing of what was asked before. */
  private readonly follow = (): void => {
    if (this.accounts.length === 0) return;
    NetworkService.onEvent('transaction', this.transactionHandler);
    this.send('subscribe');
    void this.updateAccountsDetails();
  };

  private send(command: 'subscribe' | 'unsubscribe'): void {
    const { accounts } = this;
    if (accounts.length === 0) return;
    NetworkService.send({ command, accounts }).catch((failure) => this.logger.warn(command, failure));
  }

  private readonly transactionHandler = ({ transaction, meta }: Message): void => {
    const touching = recordOf(transaction);
    const changes = new Meta(recordOf(meta));
    const touched = new Set([
      touching.Account,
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
    for (const address of this.due) {
      this.due.delete(address);
      await this.updateAccountInfo(address).catch((failure) =>
        this.logger.error(`Update account info [${address}]`, failure),
      );
    }
  }

  private async updateAccountInfo(address: string): Promise<void> {
    const network = NetworkService.getNetwork();
    const reply = await LedgerService.getAccountInfo(address);
    const failure = errorOf(reply);
    if (failure && failure !== 'actNotFound') throw new Error(`The node answered "${failure}".`);
    const details = failure ? unknownAccount : readAccountDetails(reply);
    const lines = failure ? [] : await readTrustLines(address);

    // The network may have changed between two answers.
    const isStored = AccountRepository.findOne({ address }) !== undefined;
    if (!isStored || !NetworkService.getNetwork().id.equals(network.id)) return;
    const id = `${address}.${network.networkId}`;
    const account = await AccountRepository.updateDetails(address, { id, network, ...details, lines });
    await storePools(account.details.find((stored) => stored.id === id)?.lines ?? []);
  }
}

export const AccountService = new AccountServiceClass();

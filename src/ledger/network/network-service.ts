/**
 * The app's only connection to the ledger. All requests go through it.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { quote, term } from '#/base/foreign-text';
import { randomUUID } from '#/base/random';
import { growingPause } from '#/platform/growing-pause';
import type { LedgerClient, Message, SendOptions } from '#/platform/ledger-client';
import type { Fields } from '#/storage/models/fields';
import type { Network } from '#/storage/models/network';
import { NetworkRepository } from '#/storage/repositories';
import { NetworkConnection } from './network-connection';
import type { FeeLevels } from './network-fee';
import { features, type Refresh, readReserves, refreshes } from './network-state';
import { NodeRefusal, refusalIn } from './node-refusal';
import type { Reply } from './reply';

const TIMEOUT_SECONDS = 40;
/** For a request that the node can't answer now. */
const MOST_REFUSALS = 4;
/** For a request that the node only answers as of an older ledger. */
const MOST_OLD_ANSWERS = 3;

const rest = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

class NetworkRequests extends NetworkConnection {
  /** The requests about a network that are under way. They outlast a lost connection, so none begins twice. */
  private readonly refreshing = new Set<string>();

  protected override wentOnline(client: LedgerClient): void {
    const { info, reserves } = client.getState();
    const network = this.getNetwork();
    this.store(network, readReserves(info, network, reserves)).catch((failure) =>
      this.logger.error('updateNetworkReserve', failure),
    );
    super.wentOnline(client);
    // What people wait for is requested first. The definitions come last, because they are long and block a slow
    // connection.
    void this.refresh();
  }

  private async refresh(): Promise<void> {
    for (const each of refreshes) {
      const key = `${each.name}.${this.getNetwork().id}`;
      if (this.refreshing.has(key)) continue;
      this.refreshing.add(key);
      await this.load(each).catch((failure) => this.logger.error(each.name, failure));
      this.refreshing.delete(key);
    }
  }

  /** Loads the features of the present network, unless the app knows them. Rejects if the node doesn't tell them. */
  async loadFeatures(): Promise<void> {
    if (this.getNetwork().amendments.length === 0) await this.load(features);
  }

  private async load({ request, read }: Refresh): Promise<void> {
    const network = this.getNetwork();
    await this.store(network, read(await this.ask(request(network)), network));
  }

  private async store(network: Network, changes?: Fields<Network>): Promise<void> {
    if (!changes) return;
    await NetworkRepository.update({ id: network.id, ...changes });
    if (changes.definitionsString && this.network?.id.equals(network.id)) this.emit('definitionsChange');
  }

  /**
   * Resolves with the node's answer, even if that is an error. Only rejects if the connection is lost, after 40 seconds
   * without an answer, or if the app switches to another network.
   */
  async send(request: Message, options?: SendOptions): Promise<Reply> {
    const { connection } = this;
    if (!connection) throw new Error('connection instance is not initiated in NetworkService class.');
    const network = this.getNetwork();
    const id = request.id ?? randomUUID();
    const tagged = { ...request, id: `${id}.${network.id.toHexString()}` };
    const reply = await connection.send(tagged, { timeoutSeconds: TIMEOUT_SECONDS, ...options });
    if (!this.network?.id.equals(network.id)) throw new Error('Mismatched network ID in response.');
    return { ...reply, id, __networkId: network.networkId };
  }

  /** Does the same for any network. If that isn't the present one, it opens a connection for this request. */
  async sendTo(key: string, request: Message): Promise<Reply> {
    if (key === this.getNetwork().key) return this.send(request);
    const network = NetworkRepository.findOne({ key });
    if (!network) throw new Error(`The app doesn't have the network ${key}.`);
    const client = this.openClient(network);
    try {
      const reply = await client.send(request, { timeoutSeconds: TIMEOUT_SECONDS });
      return { ...reply, id: request.id, __networkId: network.networkId };
    } finally {
      client.destroy();
    }
  }

  /**
   * For questions about the ledger's content. Resolves with the answer, which may be an error such as "not found". If
   * the node can't answer now, or only as of an older ledger, the request is repeated a few times as long as `isWanted`
   * returns `true`. If it leaves the request unanswered, it gets it once more, and the first answer counts. All other
   * errors reject, so that nobody mistakes them for "not found".
   */
  async ask(request: Message, isWanted = () => true, options?: SendOptions): Promise<Reply> {
    const network = this.getNetwork();
    let question = request;
    let older: Reply | undefined;
    for (let attempt = 1; ; attempt += 1) {
      const reply = await this.send(question, { mayRepeat: isWanted, ...options });
      const refusal = refusalIn(reply);
      const next = refusal ? question : this.news.nextQuestion(question, reply);
      if (!next) return reply;
      if (!refusal) older = reply;
      const mayHelp = refusal ? refusal.isPassing && attempt < MOST_REFUSALS : attempt < MOST_OLD_ANSWERS;
      if (mayHelp && isWanted() && next === question) await rest(growingPause(attempt));
      if (!this.network?.id.equals(network.id)) throw new Error('The network was switched.');
      question = next;
      if (mayHelp && isWanted()) continue;
      if (!older) throw refusal;
      // A newer answer will come later.
      if (isWanted()) this.emit('gap');
      return older;
    }
  }

  /** With `transaction`, the fees are for that one: some types and all hooks cost more. */
  async getAvailableNetworkFee(transaction?: object): Promise<FeeLevels> {
    try {
      const { feeOfType, NormalizeFeeDataSet } = await import('./network-fee');
      const reply = (transaction && (await this.priceOf(transaction))) || (await this.ask({ command: 'fee' }));
      const ownerReserve = this.getNetworkReserve().OwnerReserve * DROPS_PER_UNIT;
      const ledgerFee = this.connection?.getState().fee.last ?? 0;
      return NormalizeFeeDataSet(reply, feeOfType(transaction, ledgerFee, ownerReserve), ledgerFee);
    } catch (cause) {
      this.logger.error('getAvailableNetworkFee', cause);
      if (!(cause instanceof NodeRefusal)) throw cause;
      const { code, reason = 'unknown error message' } = cause;
      throw new Error(`Could not reliably detect fees (${term(code)}), message: ${quote(reason)}`, { cause });
    }
  }

  /**
   * Returns `undefined` if the node can't calculate the price, for example because the transaction isn't complete. It
   * then has the usual fee.
   */
  private async priceOf(transaction: object): Promise<Reply | undefined> {
    try {
      const { PrepareTxForHookFee } = await import('./network-fee');
      const blob = PrepareTxForHookFee(transaction, this.getNetworkDefinitions(), this.getNetworkId());
      return await this.ask({ command: 'fee', tx_blob: blob });
    } catch (failure) {
      // Without the price of the hooks, the ledger would refuse the transaction.
      if (failure instanceof NodeRefusal && failure.isPassing) throw failure;
      this.logger.warn('The transaction could not be priced', failure);
    }
  }
}

export const NetworkService = new NetworkRequests();

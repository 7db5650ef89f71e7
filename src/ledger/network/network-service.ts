/**
 * The app's only connection to the ledger. It knows the present network, stays connected to one of its nodes, and sends
 * all requests there.
 */
import { EventEmitter } from 'eventemitter3';
import { Prompt } from '#/app/dialogs';
import { withdrawQuestions } from '#/app/dialogs/questions';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus, NetStateStatus } from '#/app/state/app-service';
import { AppScreens } from '#/base/constants';
import { DROPS_PER_UNIT } from '#/base/drops';
import { quote, term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { randomUUID } from '#/base/random';
import { NormalizeCurrencyCode, NormalizeTokenName, readNativeAssetFrom } from '#/ledger/model/monetary';
import { growingPause } from '#/platform/growing-pause';
import { LedgerClient, type Message, type SendOptions } from '#/platform/ledger-client';
import type { Core } from '#/storage/models/core';
import type { Fields } from '#/storage/models/fields';
import type { Network } from '#/storage/models/network';
import { showCurrenciesWith } from '#/storage/models/trust-line';
import { CoreRepository, NetworkRepository, ProfileRepository } from '#/storage/repositories';
import { CurrentNetwork } from './current-network';
import { endpointsOf, nodeAt } from './endpoints';
import { LatestNews } from './latest-news';
import type { FeeLevels } from './network-fee';
import { features, type Refresh, readReserves, refreshes } from './network-state';
import { NodeRefusal, refusalIn } from './node-refusal';
import type { Reply } from './reply';

export const NetworkStateStatus = {
  Connected: 'Connected',
  Connecting: 'Connecting',
  Disconnected: 'Disconnected',
} as const;
export type NetworkStateStatus = (typeof NetworkStateStatus)[keyof typeof NetworkStateStatus];

interface Events {
  /** Emitted whenever the status is set, even if it stays the same. */
  stateChange: [status: NetworkStateStatus];
  /** Requests already go to the new network. */
  networkChange: [network: Network];
  /** A node has sent new definitions for the present network. */
  definitionsChange: [];
  /** Emitted for each new connection. The node has no subscriptions yet. */
  connect: [network: Network];
  /** Some transactions of the user's accounts may have been missed, or have come too late for the last answers. */
  gap: [];
  /** A chosen fee has become too low, so components that show fees must load them again. */
  feeRise: [];
  preSubmitTxEvent: [txId: string, txBlob: string, feeTxId: string, feeTxBlob: string, networkKey: string];
}

/** Messages that nodes send without a request. */
interface Streams {
  /** A ledger has closed. */
  ledger: [Message];
  /** A transaction has affected a subscribed account. */
  transaction: [Message];
  /** An update of a search for paths. It has the id of the request that started the search. */
  path: [Message];
}

const TIMEOUT_SECONDS = 40;
/** For a request that the node can't answer now. */
const MOST_ATTEMPTS = 4;
const clientOptions = { attempts: 3, attemptSeconds: 3, offlineSeconds: 9 };
const { Connected, Connecting, Disconnected } = NetworkStateStatus;

class NetworkConnection extends CurrentNetwork<Events> {
  connection?: LedgerClient;
  status: NetworkStateStatus = Disconnected;
  /** Identifies the user to the maker's own nodes. */
  userId?: string;
  private readonly logger = LoggerService.createLogger('Network');
  private streams = new EventEmitter<Streams>();
  private news = this.awaitNews();
  /** The client's first choice among the nodes. */
  private defaultNode?: string;
  /** The network for which the connection problem was shown last. It is shown once for each network. */
  private lastNetworkErrorId?: string;
  /** The requests about a network that are under way. They outlast a lost connection, so none begins twice. */
  private readonly refreshing = new Set<string>();

  async initialize(settings: Core): Promise<void> {
    this.network = settings.network;
    readNativeAssetFrom(() => this.getNativeAsset());
    showCurrenciesWith(NormalizeCurrencyCode, NormalizeTokenName);
    const profile = ProfileRepository.getProfile();
    if (profile?.deviceUUID) this.setUserId(profile.deviceUUID);
    NavigationService.on('setRoot', (root) => this.followRoot(root));
  }

  /** Resets the service. The next default root connects again. */
  reinstate(): void {
    this.destroyConnection();
    this.leaveApp();
  }

  private followRoot(root: string): void {
    if (root !== RootType.DefaultRoot) {
      this.reinstate();
      return;
    }
    if (!this.connection) this.connect();
    this.leaveApp();
    AppService.on('appStateChange', this.followAppState);
    AppService.on('netStateChange', this.followReachability);
  }

  private leaveApp(): void {
    AppService.off('appStateChange', this.followAppState);
    AppService.off('netStateChange', this.followReachability);
  }

  private readonly followAppState = (state: AppStateStatus, previous: AppStateStatus): void => {
    if (state === AppStateStatus.Inactive) this.closeConnection();
    if (state === AppStateStatus.Active && previous === AppStateStatus.Inactive) this.reconnect();
  };

  private readonly followReachability = (state: NetStateStatus): void => {
    if (state === NetStateStatus.Connected) {
      this.reconnect();
      return;
    }
    const isSearching = this.status === Connecting;
    this.closeConnection();
    // The search ends without an error of its own.
    if (isSearching) this.failed(new Error('The device is offline.'));
  };

  /** Used from the next connection on. */
  setUserId(userId: string): void {
    this.userId = userId;
  }

  connect(): void {
    this.connection?.destroy();
    this.setStatus(Connecting);
    const network = this.getNetwork();
    const client = this.openClient(network);
    const streams = new EventEmitter<Streams>();
    this.connection = client;
    this.streams = streams;
    this.news = this.awaitNews();
    this.defaultNode = network.defaultNode?.endpoint;

    client.on('online', () => this.wentOnline(client));
    client.on('offline', () => {
      this.setStatus(Disconnected);
      this.logger.warn('Socket closed');
    });
    client.on('error', (failure) => this.failed(failure));
    client.on('round', () => this.failed());
    client.on('foreign', (address, isLast) => this.tellForeign(address, isLast));
    client.on('ledger', (message) => streams.emit('ledger', message));
    client.on('transaction', (message) => {
      this.hearNews(client, message);
      streams.emit('transaction', message);
    });
    client.on('gap', () => {
      this.hearNews(client);
      this.emit('gap');
    });
    client.on('path', ({ id, ...message }) => streams.emit('path', { ...message, id: callersId(id) }));
  }

  private awaitNews(): LatestNews {
    return new LatestNews(() => this.emit('gap'));
  }

  private hearNews(client: LedgerClient, { ledger_index }: Message = {}): void {
    const { last } = client.getState().ledger;
    // Some servers report a transaction just before its ledger.
    this.news.hear(ledger_index === last + 1 ? ledger_index : last);
  }

  private openClient(network: Network): LedgerClient {
    return new LedgerClient(endpointsOf(network, this.userId), { ...clientOptions, networkId: network.networkId });
  }

  private wentOnline(client: LedgerClient): void {
    const { uri, publicKey } = client.server;
    this.hearNews(client);
    this.setStatus(Connected);
    // The rest of the address identifies the user.
    this.logger.debug(`Connected to ${uri?.split('?')[0]}`, publicKey);
    const { info, reserves } = client.getState();
    const network = this.getNetwork();
    this.store(network, readReserves(info, network, reserves)).catch((failure) =>
      this.logger.error('updateNetworkReserve', failure),
    );
    // What people wait for is requested first. The definitions come last, because they are long and block a slow
    // connection.
    this.emit('connect', network);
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

  private failed(failure?: Error): void {
    this.setStatus(Disconnected);
    const id = this.getNetwork().id.toHexString();
    if (this.lastNetworkErrorId !== id) this.showConnectionProblem();
    this.lastNetworkErrorId = id;
    this.logger.error('Socket Error: ', failure ?? 'Tried all nodes!');
  }

  showConnectionProblem(): void {
    void Navigator.showOverlay(AppScreens.Overlay.ConnectionIssue);
  }

  /** Searches again at once, because the user wants it. Another failure is shown again. */
  tryAgain(): void {
    this.lastNetworkErrorId = undefined;
    this.setStatus(Connecting);
    this.reconnect();
  }

  /**
   * Tells people that the node belongs to another network. With such a node, they would see and spend money on a
   * network that they didn't choose.
   */
  private tellForeign(address: string, isLast: boolean): void {
    const network = this.getNetwork();
    const node = nodeAt(network, address, this.userId);
    this.logger.error(`${node} isn't a node of ${network.name}`);
    // The connection works, so the message about a missing connection isn't needed.
    if (isLast) this.lastNetworkErrorId = network.id.toHexString();
    const message = Localize.t('settings.nodeOfAnotherNetwork', { node, network: network.name });
    Prompt(Localize.t('global.warning'), message, [{ text: Localize.t('global.ok') }]);
  }

  private setStatus(status: NetworkStateStatus): void {
    this.status = status;
    this.emit('stateChange', status);
  }

  /** Closes the connection for good, and rejects all waiting requests. */
  destroyConnection(): void {
    this.connection?.destroy();
    this.connection = undefined;
    this.setStatus(Disconnected);
  }

  /** Closes the connection until `reinstateConnection()`. Requests wait. */
  closeConnection(): void {
    this.connection?.close();
  }

  reinstateConnection(): void {
    this.connection?.reopen();
  }

  reconnect(): void {
    this.logger.debug('Reconnecting network service...');
    this.closeConnection();
    this.reinstateConnection();
  }

  /** Also call it when the user has chosen another default node for the present network. */
  async switchNetwork(network: Network): Promise<void> {
    const node = network.defaultNode?.endpoint;
    if (this.connection && this.network?.id.equals(network.id) && this.defaultNode === node) return;
    this.logger.debug(`Switching to ${network.name} [${network.networkId}], ${node}`);
    this.destroyConnection();
    if (!this.network?.id.equals(network.id)) withdrawQuestions();
    this.network = network;
    this.connect();
    // Listeners may send requests to the new network at once.
    CoreRepository.setDefaultNetwork(network);
    this.emit('networkChange', network);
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
    const attempt = (question: Message) => this.insist(network, question, isWanted, options);
    const reply = await this.news.answer(request, attempt, isWanted);
    this.checkIsStill(network);
    return reply;
  }

  private async insist(
    network: Network,
    question: Message,
    isWanted: () => boolean,
    options?: SendOptions,
  ): Promise<Reply> {
    for (let attempt = 1; ; attempt += 1) {
      this.checkIsStill(network);
      const reply = await this.send(question, { mayRepeat: isWanted, ...options });
      const refusal = refusalIn(reply);
      if (!refusal) return reply;
      if (!refusal.isPassing || attempt === MOST_ATTEMPTS || !isWanted()) throw refusal;
      await new Promise((resolve) => setTimeout(resolve, growingPause(attempt)));
      if (!isWanted()) throw refusal;
    }
  }

  private checkIsStill(network: Network): void {
    if (!this.network?.id.equals(network.id)) throw new Error('The network was switched.');
  }

  /**
   * Listens to the present connection only, so call it for each "connect". Adding the same listener twice has no
   * effect.
   */
  onEvent<Name extends keyof Streams>(name: Name, listener: (message: Message) => void): true | undefined {
    if (!this.connection) return;
    this.streams.off(name, listener).on(name, listener);
    return true;
  }

  offEvent<Name extends keyof Streams>(name: Name, listener: (message: Message) => void): void {
    this.streams.off(name, listener);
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

  /** Reports a transaction that was signed together with the payment of its service fee. */
  preSubmitTx(...blobs: Events['preSubmitTxEvent']): void {
    this.emit('preSubmitTxEvent', ...blobs);
  }

  getConnectionStatus(): NetworkStateStatus {
    return this.status;
  }

  isConnected(): boolean {
    return this.status === Connected;
  }
}

/** Each request gets the id of its network after its own id. */
const callersId = (id: unknown) => String(id).replace(/\.[0-9a-f]{24}$/, '');

export const NetworkService = new NetworkConnection();

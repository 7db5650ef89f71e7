/**
 * The app's one connection to the ledger: it knows the current network, keeps a node of it at hand and takes every
 * request there.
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
import type { FeeLevels } from './network-fee';
import { readReserves, refreshes } from './network-state';
import { NodeRefusal, refusalIn } from './node-refusal';
import type { Reply } from './reply';

export const NetworkStateStatus = {
  Connected: 'Connected',
  Connecting: 'Connecting',
  Disconnected: 'Disconnected',
} as const;
export type NetworkStateStatus = (typeof NetworkStateStatus)[keyof typeof NetworkStateStatus];

interface Events {
  /** With every setting of the status, also to the same value. */
  stateChange: [status: NetworkStateStatus];
  /** Requests go to the new network already. */
  networkChange: [network: Network];
  /** A node has told what the transactions of the current network look like, and it is news. */
  definitionsChange: [];
  /** Each time that a node is there. It knows nothing yet of whom to tell what. */
  connect: [network: Network];
  /** A fee that was chosen no longer suffices: whoever shows some asks anew. */
  feeRise: [];
  preSubmitTxEvent: [txId: string, txBlob: string, feeTxId: string, feeTxBlob: string, networkKey: string];
}

/** What a node tells unasked. */
interface Streams {
  /** A ledger has closed. */
  ledger: [Message];
  /** A transaction touched an account that was subscribed to. */
  transaction: [Message];
  /** News of a search for paths, with the id of the request that began it. */
  path: [Message];
}

const TIMEOUT_SECONDS = 40;
/** Of a question that the node can't answer now. */
const MOST_ATTEMPTS = 4;
const clientOptions = { attempts: 3, attemptSeconds: 3, offlineSeconds: 9 };
const { Connected, Connecting, Disconnected } = NetworkStateStatus;

class NetworkConnection extends CurrentNetwork<Events> {
  connection?: LedgerClient;
  status: NetworkStateStatus = Disconnected;
  /** By which the maker's own nodes know who connects. */
  userId?: string;
  private readonly logger = LoggerService.createLogger('Network');
  private streams = new EventEmitter<Streams>();
  /** Of the client: its first choice. */
  private defaultNode?: string;
  /** The connection problem is shown once for each network. */
  private lastNetworkErrorId?: string;
  /** Their names. A lost connection doesn't end them: they go on with the next one. */
  private readonly refreshing = new Set<string>();

  async initialize(settings: Core): Promise<void> {
    this.network = settings.network;
    readNativeAssetFrom(() => this.getNativeAsset());
    showCurrenciesWith(NormalizeCurrencyCode, NormalizeTokenName);
    const profile = ProfileRepository.getProfile();
    if (profile?.deviceUUID) this.setUserId(profile.deviceUUID);
    NavigationService.on('setRoot', (root) => this.followRoot(root));
  }

  /** Back to the start: the next default root connects again. */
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
    // The search ends without a word.
    if (isSearching) this.failed(new Error('The device is offline.'));
  };

  /** Takes effect with the next connection. */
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
    client.on('transaction', (message) => streams.emit('transaction', message));
    client.on('path', ({ id, ...message }) => streams.emit('path', { ...message, id: callersId(id) }));
  }

  private openClient(network: Network): LedgerClient {
    return new LedgerClient(endpointsOf(network, this.userId), { ...clientOptions, networkId: network.networkId });
  }

  private wentOnline(client: LedgerClient): void {
    const { uri, publicKey } = client.server;
    this.setStatus(Connected);
    // The rest of the address says who connects.
    this.logger.debug(`Connected to ${uri?.split('?')[0]}`, publicKey);
    const { info, reserves } = client.getState();
    void this.store('updateNetworkReserve', async (network) => readReserves(info, network, reserves));
    // What people wait for comes first. The definitions are long, and keep a thin line busy: they come last.
    this.emit('connect', this.getNetwork());
    void this.refresh();
  }

  private async refresh(): Promise<void> {
    for (const { name, request, read } of refreshes) {
      await this.store(name, async (network) => read(await this.ask(request(network)), network));
    }
  }

  private async store(
    name: string,
    findChanges: (network: Network) => Promise<Fields<Network> | undefined>,
  ): Promise<void> {
    const network = this.getNetwork();
    const key = `${name}.${network.id}`;
    if (this.refreshing.has(key)) return;
    this.refreshing.add(key);
    try {
      const changes = await findChanges(network);
      if (changes) await NetworkRepository.update({ id: network.id, ...changes });
      if (changes?.definitionsString && this.network?.id.equals(network.id)) this.emit('definitionsChange');
    } catch (failure) {
      this.logger.error(name, failure);
    } finally {
      this.refreshing.delete(key);
    }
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

  /** At once, because the user asks for it. If it fails again, the user is told again. */
  tryAgain(): void {
    this.lastNetworkErrorId = undefined;
    this.setStatus(Connecting);
    this.reconnect();
  }

  /** People would see and spend what they have on another network than the one that they chose. */
  private tellForeign(address: string, isLast: boolean): void {
    const network = this.getNetwork();
    const node = nodeAt(network, address, this.userId);
    this.logger.error(`${node} isn't a node of ${network.name}`);
    // Then it isn't the connection that is missing.
    if (isLast) this.lastNetworkErrorId = network.id.toHexString();
    const message = Localize.t('settings.nodeOfAnotherNetwork', { node, network: network.name });
    Prompt(Localize.t('global.warning'), message, [{ text: Localize.t('global.ok') }]);
  }

  private setStatus(status: NetworkStateStatus): void {
    this.status = status;
    this.emit('stateChange', status);
  }

  /** For good: what waits for an answer is refused at once. */
  destroyConnection(): void {
    this.connection?.destroy();
    this.connection = undefined;
    this.setStatus(Disconnected);
  }

  /** Until `reinstateConnection`. Requests wait. */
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

  /** Also after the user has picked another default node for the current network. */
  async switchNetwork(network: Network): Promise<void> {
    const node = network.defaultNode?.endpoint;
    if (this.connection && this.network?.id.equals(network.id) && this.defaultNode === node) return;
    this.logger.debug(`Switching to ${network.name} [${network.networkId}], ${node}`);
    this.destroyConnection();
    if (!this.network?.id.equals(network.id)) withdrawQuestions();
    this.network = network;
    this.connect();
    // Whoever hears of it may ask the new network at once.
    CoreRepository.setDefaultNetwork(network);
    this.emit('networkChange', network);
  }

  /**
   * Gives the node's answer. One with an `error` is an answer too; only a lost connection, 40 seconds without an answer
   * and a switch to another network reject.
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

  /** The same for any network. To another one than that in use there is a connection for as long as the answer takes. */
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
   * For what the ledger has or hasn't: gives the answer, also an error that says that there is none. What the node can't tell
   * now is asked again a few times, as long as somebody waits. Any other answer rejects, so that nobody takes it for a "no".
   */
  async ask(request: Message, isWanted = () => true, options?: SendOptions): Promise<Reply> {
    const network = this.getNetwork();
    for (let attempt = 1; ; attempt += 1) {
      const reply = await this.send(request, options);
      const refusal = refusalIn(reply);
      if (!refusal) return reply;
      if (!refusal.isPassing || attempt === MOST_ATTEMPTS || !isWanted()) throw refusal;
      await new Promise((resolve) => setTimeout(resolve, growingPause(attempt)));
      if (!this.network?.id.equals(network.id)) throw new Error('The network was switched.');
      if (!isWanted()) throw refusal;
    }
  }

  /**
   * The listener hears the present network only, so it is to be added with each "connect". One that is there already
   * isn't added twice.
   */
  onEvent<Name extends keyof Streams>(name: Name, listener: (message: Message) => void): true | undefined {
    if (!this.connection) return;
    this.streams.off(name, listener).on(name, listener);
    return true;
  }

  offEvent<Name extends keyof Streams>(name: Name, listener: (message: Message) => void): void {
    this.streams.off(name, listener);
  }

  /** For the transaction, if one is given: some types cost more, and so do hooks. */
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

  /** Nothing when the node can't price it, as while it is being composed: then it costs what any transaction does. */
  private async priceOf(transaction: object): Promise<Reply | undefined> {
    try {
      const { PrepareTxForHookFee } = await import('./network-fee');
      const blob = PrepareTxForHookFee(transaction, this.getNetworkDefinitions(), this.getNetworkId());
      return await this.ask({ command: 'fee', tx_blob: blob });
    } catch (failure) {
      // Without the price of its hooks the ledger would refuse it.
      if (failure instanceof NodeRefusal && failure.isPassing) throw failure;
      this.logger.warn('The transaction could not be priced', failure);
    }
  }

  /** Tells of a transaction that was signed together with the payment of its service fee. */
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

/** Requests leave with the id of their network behind their own. */
const callersId = (id: unknown) => String(id).replace(/\.[0-9a-f]{24}$/, '');

export const NetworkService = new NetworkConnection();

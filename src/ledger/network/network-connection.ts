/**
 * Keeps the app connected to one node of the present network, as long as people look at it, and tells what the node
 * reports.
 */
import { EventEmitter } from 'eventemitter3';
import { Prompt } from '#/app/dialogs';
import { withdrawQuestions } from '#/app/dialogs/questions';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus, NetStateStatus } from '#/app/state/app-service';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NormalizeCurrencyCode, NormalizeTokenName, readNativeAssetFrom } from '#/ledger/model/monetary';
import { LedgerClient, type Message } from '#/platform/ledger-client';
import type { Core } from '#/storage/models/core';
import type { Network } from '#/storage/models/network';
import { showCurrenciesWith } from '#/storage/models/trust-line';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import { CurrentNetwork } from './current-network';
import { endpointsOf, nodeAt } from './endpoints';
import { LatestNews } from './latest-news';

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

const clientOptions = { attempts: 3, attemptSeconds: 3, offlineSeconds: 9 };
const { Connected, Connecting, Disconnected } = NetworkStateStatus;

export class NetworkConnection extends CurrentNetwork<Events> {
  connection?: LedgerClient;
  status: NetworkStateStatus = Disconnected;
  /** Identifies the user to the maker's own nodes. */
  userId?: string;
  protected readonly logger = LoggerService.createLogger('Network');
  private streams = new EventEmitter<Streams>();
  protected news = new LatestNews();
  /** The client's first choice among the nodes. */
  private defaultNode?: string;
  /** The network for which the connection problem was shown last. It is shown once for each network. */
  private lastNetworkErrorId?: string;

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
    this.closeConnection();
    // People who have been online only need the sign at the network. Those who wait for the first node get a message,
    // because a search that is closed reports no failure itself.
    if (this.connection?.server.uri) this.setStatus(Disconnected);
    else this.failed(new Error('The device is offline.'));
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
    this.news = new LatestNews();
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

  private hearNews(client: LedgerClient, { ledger_index }: Message = {}): void {
    const { last } = client.getState().ledger;
    // Some servers report a transaction just before its ledger.
    this.news.hear(ledger_index === last + 1 ? ledger_index : last);
  }

  protected openClient(network: Network): LedgerClient {
    return new LedgerClient(endpointsOf(network, this.userId), { ...clientOptions, networkId: network.networkId });
  }

  protected wentOnline(client: LedgerClient): void {
    const { uri, publicKey } = client.server;
    this.hearNews(client);
    this.setStatus(Connected);
    // The rest of the address identifies the user.
    this.logger.debug(`Connected to ${uri?.split('?')[0]}`, publicKey);
    this.emit('connect', this.getNetwork());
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
    this.setStatus(Connecting);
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

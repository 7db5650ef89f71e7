/**
 * Keeps a connection to one of several ledger nodes. It searches for a node that answers and is up to date, notices
 * when that changes, and then uses the next node. It avoids nodes that have refused it, and limits the number of
 * requests to each.
 */
import { EventEmitter } from 'eventemitter3';
import { type Candidate, Candidates } from './candidates';
import { Connection, type End, type Socket } from './connection';
import { KnownLedger } from './known-ledger';
import { type Message, PendingRequests, type SendOptions } from './pending-requests';
import { progressOf } from './progress';

export type { Message, SendOptions };

interface LedgerClientOptions {
  /** The number of failures after which a round ends. Each node is tried at least once. */
  attempts?: number;
  /** The seconds for the first attempt at a node. Later attempts have more time. */
  attemptSeconds?: number;
  /** A node that sends nothing for this many seconds counts as gone. While an answer is due, it has more time. */
  offlineSeconds?: number;
  /** Nodes that report another network aren't used. Some nodes report none. */
  networkId?: number;
}

interface Events {
  online: [];
  offline: [];
  /** Emitted for errors that another attempt can't solve. */
  error: [Error];
  /** Every node was tried without success. */
  round: [];
  /** The node at this address belongs to another network. `isLast` is `true` if there is no other node left. */
  foreign: [uri: string, isLast: boolean];
  ledger: [Message];
  transaction: [Message];
  path: [Message];
  /** The node has left out ledgers, and what happened in them. */
  gap: [];
}

export type SocketClass = new (url: string) => Socket;

/** If a connection ends earlier, the node probably doesn't want this client. */
const acceptedSeconds = 5;
/** Seconds. A search that succeeds sooner isn't reported as a problem. */
const shortestRoundSeconds = 5;
/** A slow connection gets up to this many times the usual time. */
const mostPatience = 8;

export class LedgerClient extends EventEmitter<Events> {
  server: { uri?: string; publicKey?: string; networkId?: number } = {};
  private readonly candidates: Candidates;
  private readonly options;
  private readonly pending = new PendingRequests();
  private readonly ledger: KnownLedger;
  private connection?: Connection;
  /** What the latest node said about itself. */
  private info: Message = {};
  /** The number of failures in this round. */
  private failures = 0;
  private roundSince = 0;
  private patience = 1;
  /** The timer for the next attempt. It is only `undefined` while the client is closed. */
  private timer?: ReturnType<typeof setTimeout>;
  private nextId = 0;

  constructor(
    endpoints: string | string[],
    { attempts = 3, attemptSeconds = 3, offlineSeconds = 9, networkId }: LedgerClientOptions = {},
    private readonly SocketClass: SocketClass = WebSocket,
  ) {
    super();
    const urls = [endpoints].flat();
    this.candidates = new Candidates(urls);
    this.options = { attempts, attemptSeconds, offlineSeconds, networkId };
    this.ledger = new KnownLedger(progressOf(urls, networkId));
    this.reopen();
  }

  /** Resolves with the node's answer, even if that is an error. Waits if there is no connection. */
  send(request: Message, options: SendOptions = {}): Promise<Message> {
    const complete = { ...request, id: request.id ?? `client-${this.nextId++}` };
    const reply = this.pending.add(complete, options);
    if (this.connection?.isOnline) this.connection.sendPending();
    else if (!options.canWait?.()) this.hurry();
    return reply;
  }

  getState() {
    const { server, ledger, info } = this;
    const { last, reserves } = ledger;
    const online = this.connection?.isOnline ?? false;
    return { online, server, ledger: { last, isBehind: ledger.isBehind() }, fee: ledger.getFee(), reserves, info };
  }

  /** Returns the node's definitions of fields and types, or `undefined` if it has none. */
  async definitions(): Promise<Message | undefined> {
    const { id, ...reply } = await this.send({ command: 'server_definitions' });
    return 'error' in reply ? undefined : reply;
  }

  /** Closes the connection. Waiting requests are sent after `reopen()`. */
  close(): void {
    const wasOnline = this.connection?.isOnline;
    this.disconnect();
    if (wasOnline) this.emit('offline');
  }

  /** Starts a new search that includes nodes which are resting. */
  reopen(): void {
    if (this.timer !== undefined) return;
    this.candidates.forgive();
    this.patience = 1;
    this.beginRound();
    // Starts a moment later, so that the caller can add its listeners first.
    this.timer = setTimeout(() => this.search(), 0);
  }

  destroy(): void {
    this.removeAllListeners();
    this.close();
    this.pending.rejectAll(new Error('The connection to the ledger was closed.'));
  }

  /** Waits until the next node may be used again. */
  private search(): void {
    const candidate = this.candidates.next();
    if (!candidate) {
      this.timer = undefined;
      return void this.emit('error', new Error('There is no node with a valid address.'));
    }
    const rest = Math.max(candidate.restsUntil - Date.now(), 0);
    this.timer = setTimeout(() => this.attempt(candidate), rest);
  }

  private hurry(): void {
    // There is an attempt already, or the client is closed.
    if (this.connection || this.timer === undefined) return;
    this.candidates.shortenRest();
    clearTimeout(this.timer);
    this.search();
  }

  private attempt(candidate: Candidate): void {
    let socket: Socket;
    try {
      socket = new this.SocketClass(candidate.url);
    } catch {
      // The address is invalid, so another attempt is useless.
      this.candidates.remove(candidate);
      return void this.search();
    }
    const connection = new Connection(socket, candidate.pace, this.pending, this.ledger, {
      ...this.options,
      attemptSeconds: this.options.attemptSeconds * Math.min(candidate.failures + 1, mostPatience / 2),
      patience: this.patience,
      hasAlternative: () => this.candidates.hasUntried(candidate),
    });
    this.connection = connection;
    connection.on('online', (info, networkId) => {
      const { pubkey_node: key } = info;
      this.info = info;
      this.server = { uri: candidate.url, networkId, publicKey: typeof key === 'string' ? key : undefined };
      this.emit('online');
    });
    connection.on('stream', (name, message) => this.emit(name, message));
    connection.on('gap', () => this.emit('gap'));
    connection.on('proven', () => {
      this.beginRound();
      this.candidates.forgive();
    });
    connection.on('end', (end) => this.giveUp(candidate, connection, end));
  }

  /**
   * Continues with the node that has the fewest failures. If the connection lasted for a while, its end only counts as a
   * failure if the node was useless.
   */
  private giveUp(candidate: Candidate, connection: Connection, end: End): void {
    const { isOnline: wasOnline } = connection;
    // The search only begins now.
    if (wasOnline) this.roundSince = Date.now();
    // On a slow connection, a long answer needs more time.
    if (end === 'silent' && this.pending.isAnswerDue()) this.patience = Math.min(this.patience * 2, mostPatience);
    if (end === 'foreign') {
      // Never uses this node again, because requests and signatures would reach the wrong network.
      this.candidates.remove(candidate);
      this.emit('foreign', candidate.url, this.candidates.size === 0);
      // A listener may have closed the client.
      if (!this.connection) return;
    } else if (end === 'useless' || !connection.hasLasted()) {
      const hasEndedAtOnce = wasOnline && !connection.hasLasted(acceptedSeconds);
      this.candidates.fail(candidate, hasEndedAtOnce, this.pending.isAwaited());
      this.failures += 1;
    }
    // A long rest is reported when it begins, because nothing else fails until it ends.
    const searched = Date.now() - this.roundSince;
    const rest = (this.candidates.next()?.restsUntil ?? 0) - Date.now();
    const isRoundOver =
      this.failures >= Math.max(this.options.attempts, this.candidates.size) &&
      Math.max(searched, rest) >= shortestRoundSeconds * 1000;
    if (isRoundOver) this.beginRound();
    this.disconnect();
    this.search();
    // This comes last, because a listener may close the client.
    if (wasOnline) this.emit('offline');
    if (isRoundOver) this.emit('round');
  }

  private beginRound(): void {
    this.failures = 0;
    this.roundSince = Date.now();
  }

  private disconnect(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.connection?.close();
    this.connection = undefined;
  }
}

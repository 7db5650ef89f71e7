/**
 * Keeps a connection to one of several ledger nodes. It searches for a node that answers and is up to date, notices
 * when that changes, and then uses the next node. It avoids nodes that have refused it, and limits the number of
 * requests to each.
 */
import { EventEmitter } from 'eventemitter3';
import { type Candidate, Candidates } from './candidates';
import { KnownLedger, staleSeconds } from './known-ledger';
import { kindOf } from './node-errors';
import { isInNetwork, ledgerAgeOf } from './node-health';
import { isUrgent, type Message, PendingRequests, type SendOptions } from './pending-requests';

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
}

type Socket = Pick<WebSocket, 'send' | 'close' | 'onopen' | 'onmessage' | 'onclose' | 'onerror'>;
export type SocketClass = new (url: string) => Socket;

const secondsUntilPing = 4;
/** A connection that ends earlier counts as a failure of its node. */
const lastingSeconds = 30;
/** If a connection ends even earlier, the node probably doesn't want this client. */
const acceptedSeconds = 5;
/** Seconds. A search that succeeds sooner isn't reported as a problem. */
const shortestRoundSeconds = 5;
/** A slow connection gets up to this many times the usual time. */
const mostPatience = 8;
/** After this many refusals in a row, another node is tried. */
const mostRefusals = 5;
/** Milliseconds. After this time, check again whether somebody waits for the answer. */
const longestPause = 200;

/** The WebSocket code with which a node disconnects a client that has asked too much. */
const policyViolation = 1008;

/** The version of requests and answers that the app understands. */
const apiVersion = 1;

/** Events by the type of the message. */
const streams = new Map<unknown, 'ledger' | 'transaction' | 'path'>([
  ['ledgerClosed', 'ledger'],
  ['transaction', 'transaction'],
  ['path_find', 'path'],
]);

export class LedgerClient extends EventEmitter<Events> {
  server: { uri?: string; publicKey?: string; networkId?: number } = {};
  private readonly candidates: Candidates;
  private readonly options: Required<Omit<LedgerClientOptions, 'networkId'>>;
  private readonly networkId?: number;
  private readonly pending = new PendingRequests();
  private socket?: Socket;
  private candidate?: Candidate;
  /** The number of failures in this round. */
  private failures = 0;
  private roundSince = 0;
  private isOnline = false;
  /** What the node said about itself after connecting. */
  private info: Message = {};
  private readonly ledger = new KnownLedger();
  private onlineSince = 0;
  private lastTraffic = 0;
  private refusals = 0;
  private patience = 1;
  /** The timer for the next attempt, or for the checks of an open connection. */
  private timer?: ReturnType<typeof setTimeout>;
  /** The timer for the next request, while the node's limit is reached. */
  private turn?: ReturnType<typeof setTimeout>;
  private nextId = 0;

  constructor(
    endpoints: string | string[],
    { attempts = 3, attemptSeconds = 3, offlineSeconds = 9, networkId }: LedgerClientOptions = {},
    private readonly SocketClass: SocketClass = WebSocket,
  ) {
    super();
    this.candidates = new Candidates([endpoints].flat());
    this.options = { attempts, attemptSeconds, offlineSeconds };
    this.networkId = networkId;
    this.reopen();
  }

  /** Resolves with the node's answer, even if that is an error. Waits if there is no connection. */
  send(request: Message, options: SendOptions = {}): Promise<Message> {
    const complete = { ...request, id: request.id ?? this.newId() };
    const reply = this.pending.add(complete, options);
    if (this.isOnline) this.sendPending();
    else if (!options.canWait?.()) this.hurry();
    return reply;
  }

  /** Sends as many requests as the node's limit allows. The others follow automatically. */
  private sendPending(): void {
    clearTimeout(this.turn);
    const { socket, candidate } = this;
    if (!socket || !candidate) return;
    for (let next = this.pending.next(); next; next = this.pending.next()) {
      const pause = isUrgent(next) ? 0 : candidate.pace.pauseBefore(next.canWait());
      if (pause > 0) {
        this.turn = setTimeout(() => this.sendPending(), Math.min(pause, longestPause));
        return;
      }
      next.isSent = true;
      this.write(socket, next.request);
    }
  }

  getState() {
    const { isOnline: online, server, ledger, info } = this;
    const { last, reserves } = ledger;
    return { online, server, ledger: { last, isBehind: ledger.isBehind() }, fee: ledger.getFee(), reserves, info };
  }

  /** Returns the node's definitions of fields and types, or `undefined` if it has none. */
  async definitions(): Promise<Message | undefined> {
    const { id, ...reply } = await this.send({ command: 'server_definitions' });
    return 'error' in reply ? undefined : reply;
  }

  /** Closes the connection. Waiting requests are sent after `reopen()`. */
  close(): void {
    const wasOnline = this.isOnline;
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
    if (this.socket || this.timer === undefined) return;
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
    this.socket = socket;
    this.candidate = candidate;
    const next = () => this.giveUp(socket);
    const patience = Math.min(candidate.failures + 1, mostPatience / 2);
    this.timer = setTimeout(next, this.options.attemptSeconds * patience * 1000);
    socket.onopen = () => this.greet(socket, candidate.url, next);
    socket.onclose = ({ code }) => {
      if (code === policyViolation) candidate.pace.warn();
      next();
    };
    socket.onerror = next;
  }

  /**
   * Asks a new node for its last ledger and fees. Nothing can be signed without them, so the node is only used
   * afterwards.
   */
  private greet(socket: Socket, uri: string, next: () => void): void {
    const [subscribe, info] = [this.newId(), this.newId()];
    const missing = new Set<unknown>([subscribe, info]);
    let networkId: number | undefined;
    socket.onmessage = ({ data }) => {
      const message = parse(data);
      const { id, status, result } = message;
      if (this.socket !== socket || !missing.delete(id)) return;
      this.heedWarning(message);
      if (status !== 'success') return next();
      if (id === subscribe) this.ledger.take(Object(result));
      else this.info = Object(Object(result).info);
      networkId ??= networkIdIn(result) ?? networkIdIn(Object(result).info);
      if (missing.size > 0) return;
      if (this.isForeign(networkId)) return this.leaveOut(socket);
      const { pubkey_node } = this.info;
      this.server = { uri, networkId, publicKey: typeof pubkey_node === 'string' ? pubkey_node : undefined };
      if (!this.ledger.isComplete()) return next();
      const age = ledgerAgeOf(this.info);
      this.ledger.setAge(age);
      if (this.isOfUse(age)) this.goOnline(socket);
      else next();
    };
    this.write(socket, { id: subscribe, command: 'subscribe', streams: ['ledger'] });
    this.write(socket, { id: info, command: 'server_info' });
  }

  /** A node with old ledgers is accepted if there is no better one, because the whole network may have stopped. */
  private isOfUse(age: number): boolean {
    return isInNetwork(this.info) && !(age >= staleSeconds && this.candidates.hasUntried(this.candidate));
  }

  private goOnline(socket: Socket): void {
    clearTimeout(this.timer);
    this.isOnline = true;
    this.onlineSince = Date.now();
    this.lastTraffic = Date.now();
    this.refusals = 0;
    socket.onmessage = ({ data }) => {
      // A connection that was given up may still receive messages.
      if (this.socket === socket) this.receive(socket, parse(data));
    };
    this.watch(socket);
    this.pending.forgetSending();
    this.sendPending();
    this.emit('online');
  }

  private receive(socket: Socket, message: Message): void {
    this.lastTraffic = Date.now();
    const stream = streams.get(message.type);
    if (!stream) {
      this.heedWarning(message);
      this.pending.settle(message.id, message);
      this.countRefusals(socket, message);
      return;
    }
    if (stream === 'ledger') {
      if (this.isForeign(networkIdIn(message))) return void this.leaveOut(socket);
      this.ledger.take(message);
    }
    this.emit(stream, message);
  }

  private heedWarning({ warning, error }: Message): void {
    if (warning === 'load' || error === 'slowDown') this.candidate?.pace.warn();
  }

  /** A node may have limited this device only, so another node may still answer. */
  private countRefusals(socket: Socket, { error }: Message): void {
    this.refusals = typeof error === 'string' && kindOf(error) === 'passing' ? this.refusals + 1 : 0;
    if (this.refusals >= mostRefusals && this.candidates.hasUntried(this.candidate)) this.giveUp(socket, true);
  }

  private isForeign(networkId?: number): boolean {
    return networkId !== undefined && this.networkId !== undefined && networkId !== this.networkId;
  }

  /** Never uses this node again, because requests and signatures would reach the wrong network. */
  private leaveOut(socket: Socket): void {
    const { candidate } = this;
    if (!candidate) return;
    this.candidates.remove(candidate);
    this.emit('foreign', candidate.url, this.candidates.size === 0);
    this.giveUp(socket, false);
  }

  /** Checks once a second whether the node still sends messages, and new ledgers. */
  private watch(socket: Socket): void {
    this.timer = setTimeout(() => {
      const { offlineSeconds } = this.options;
      const silence = (Date.now() - this.lastTraffic) / 1000;
      // On a slow connection, nothing else can arrive during a long answer.
      const isAnswerDue = this.pending.isAnswerDue();
      if (silence >= offlineSeconds * (isAnswerDue ? this.patience : 1)) {
        if (isAnswerDue) this.patience = Math.min(this.patience * 2, mostPatience);
        return this.giveUp(socket);
      }
      if (this.ledger.isStale()) return this.giveUp(socket, true);
      if (this.hasLasted() && this.refusals === 0) {
        this.beginRound();
        this.candidates.forgive();
      }
      if (silence >= secondsUntilPing && silence < offlineSeconds)
        this.write(socket, { id: this.newId(), command: 'ping' });
      // On a slow connection, nothing else arrives during a long answer, not even that to a ping. Asking for it again
      // would only take longer.
      if (silence < secondsUntilPing + 1) {
        this.pending.countSecond();
        this.sendPending();
      }
      this.watch(socket);
    }, 1000);
  }

  /**
   * Continues with the node that has the fewest failures. If the connection lasted for a while, its end doesn't count
   * as a failure.
   */
  private giveUp(socket: Socket, isItsFault = !this.hasLasted()): void {
    if (this.socket !== socket) return;
    const wasOnline = this.isOnline;
    // The search only begins now.
    if (wasOnline) this.roundSince = Date.now();
    if (isItsFault && this.candidate) {
      const hasEndedAtOnce = wasOnline && !this.hasLasted(acceptedSeconds);
      this.candidates.fail(this.candidate, hasEndedAtOnce, this.pending.isAwaited());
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

  private hasLasted(seconds = lastingSeconds): boolean {
    return this.isOnline && Date.now() - this.onlineSince >= seconds * 1000;
  }

  private disconnect(): void {
    clearTimeout(this.timer);
    clearTimeout(this.turn);
    this.timer = undefined;
    const { socket } = this;
    this.socket = undefined;
    this.isOnline = false;
    // With an old index, transactions would expire before they are sent.
    this.ledger.last = 0;
    socket?.close();
  }

  private write(socket: Socket, request: Message): void {
    this.candidate?.pace.note();
    socket.send(JSON.stringify({ api_version: apiVersion, ...request }));
  }

  private newId(): string {
    return `client-${this.nextId++}`;
  }
}

/** Some nodes send the number as a text. */
function networkIdIn(message: unknown): number | undefined {
  const { network_id } = Object(message);
  const isTold = typeof network_id === 'number' || /^\d+$/.test(String(network_id));
  return isTold ? Number(network_id) : undefined;
}

function parse(data: unknown): Message {
  try {
    return Object(JSON.parse(String(data)));
  } catch {
    return {};
  }
}

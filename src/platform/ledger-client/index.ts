/**
 * A lasting connection to one of several ledger nodes. It looks for a node that answers and follows its network, notices
 * when it no longer does, and goes on to the next. Nodes that turn it away are left alone for a while, and none is asked
 * more than it can bear.
 */
import { EventEmitter } from 'eventemitter3';
import { type Candidate, Candidates } from './candidates';
import { KnownLedger, staleSeconds } from './known-ledger';
import { kindOf } from './node-errors';
import { isInNetwork, ledgerAgeOf } from './node-health';
import { isUrgent, type Message, PendingRequests } from './pending-requests';

export type { Message };

interface LedgerClientOptions {
  /** Failures in a round; each endpoint gets one at least. */
  attempts?: number;
  /** For the first attempt at a node. Later ones get more. */
  attemptSeconds?: number;
  /** Silence after which a node counts as gone. It may be longer while an answer is due. */
  offlineSeconds?: number;
  /** Nodes that tell another one aren't used. Some tell none. */
  networkId?: number;
}

export interface SendOptions {
  timeoutSeconds?: number;
  /** As long as nobody looks at a screen for the answer, everything else goes first. */
  canWait?: () => boolean;
}

interface Events {
  online: [];
  offline: [];
  /** Only what no further attempt can mend. */
  error: [Error];
  /** Every endpoint was tried, and none was of use. */
  round: [];
  /** The node at this address belongs to another network. Without it, others may be left. */
  foreign: [uri: string, isLast: boolean];
  ledger: [Message];
  transaction: [Message];
  path: [Message];
}

type Socket = Pick<WebSocket, 'send' | 'close' | 'onopen' | 'onmessage' | 'onclose' | 'onerror'>;
export type SocketClass = new (url: string) => Socket;

const secondsUntilPing = 4;
/** A connection that ends sooner counts against its node. */
const lastingSeconds = 30;
/** Whoever finds a node after a moment tells nobody that there was none. */
const shortestRoundSeconds = 5;
/** While somebody waits for an answer, no node rests for longer. */
const longestRestSeconds = 5;
/** Up to this many times the usual patience, on a thin line. */
const mostPatience = 8;
/** So many refusals in a row, and another node gets its chance. */
const mostRefusals = 5;
const defaultTimeoutSeconds = 40;
/** Milliseconds. By then, somebody may look for what could wait. */
const longestPause = 200;

/** The code with which a node puts somebody out. */
const policyViolation = 1008;

/** The form of requests and answers that the app reads. */
const apiVersion = 1;

/** Events by the type of the node's message. */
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
  /** In this round. */
  private failures = 0;
  private roundSince = 0;
  private isOnline = false;
  /** As the node told it when it was greeted. */
  private info: Message = {};
  private readonly ledger = new KnownLedger();
  private onlineSince = 0;
  private lastTraffic = 0;
  private refusals = 0;
  private patience = 1;
  /** The next step of the search, or the watch over an open connection. */
  private timer?: ReturnType<typeof setTimeout>;
  /** When the node can bear the next request. */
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

  /** Gives the node's answer, an error of the node included. Waits for a connection if there is none. */
  send(
    request: Message,
    { timeoutSeconds = defaultTimeoutSeconds, canWait = () => false }: SendOptions = {},
  ): Promise<Message> {
    const complete = { ...request, id: request.id ?? this.newId() };
    const reply = this.pending.add(complete, timeoutSeconds, canWait);
    if (this.isOnline) this.sendPending();
    else if (!canWait()) this.hurry();
    return reply;
  }

  /** As much as the node can bear. The rest follows by itself. */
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

  /** The node's definitions of fields and types, if it has any. */
  async definitions(): Promise<Message | undefined> {
    const { id, ...reply } = await this.send({ command: 'server_definitions' });
    return 'error' in reply ? undefined : reply;
  }

  /** Ends the connection. Requests that wait are sent after `reopen`. */
  close(): void {
    const wasOnline = this.isOnline;
    this.disconnect();
    if (wasOnline) this.emit('offline');
  }

  /** Begins anew, also with nodes that rest. */
  reopen(): void {
    if (this.timer !== undefined) return;
    this.candidates.forgive();
    this.patience = 1;
    this.beginRound();
    // Whoever made the client attaches its listeners first.
    this.timer = setTimeout(() => this.search(), 0);
  }

  destroy(): void {
    this.removeAllListeners();
    this.close();
    this.pending.rejectAll(new Error('The connection to the ledger was closed.'));
  }

  /** Waits until the next node has had its rest. */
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
    // An attempt is under way, or the client is closed.
    if (this.socket || this.timer === undefined) return;
    this.candidates.shortenRest(longestRestSeconds);
    clearTimeout(this.timer);
    this.search();
  }

  private attempt(candidate: Candidate): void {
    let socket: Socket;
    try {
      socket = new this.SocketClass(candidate.url);
    } catch {
      // The address is invalid, and will be.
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

  /** A node counts once it has told the last ledger and its fees: nothing can be signed without them. */
  private greet(socket: Socket, uri: string, next: () => void): void {
    const [subscribe, info] = [this.newId(), this.newId()];
    const missing = new Set<unknown>([subscribe, info]);
    let networkId: number | undefined;
    socket.onmessage = ({ data }) => {
      const { id, status, result } = parse(data);
      if (this.socket !== socket || !missing.delete(id)) return;
      if (status !== 'success') return next();
      if (id === subscribe) this.ledger.take(Object(result));
      else this.info = Object(Object(result).info);
      networkId ??= networkIdIn(result) ?? networkIdIn(Object(result).info);
      if (missing.size > 0) return;
      if (this.isForeign(networkId)) return this.leaveOut(socket);
      const { pubkey_node } = this.info;
      this.server = { uri, networkId, publicKey: typeof pubkey_node === 'string' ? pubkey_node : undefined };
      if (this.ledger.isComplete() && this.isOfUse()) this.goOnline(socket);
      else next();
    };
    this.write(socket, { id: subscribe, command: 'subscribe', streams: ['ledger'] });
    this.write(socket, { id: info, command: 'server_info' });
  }

  /** A node whose ledgers are old is better than none at all: perhaps the whole network stands still. */
  private isOfUse(): boolean {
    const age = ledgerAgeOf(this.info);
    this.ledger.setAge(age);
    return isInNetwork(this.info) && !(age >= staleSeconds && this.candidates.hasUntried(this.candidate));
  }

  private goOnline(socket: Socket): void {
    clearTimeout(this.timer);
    this.isOnline = true;
    this.onlineSince = Date.now();
    this.lastTraffic = Date.now();
    this.refusals = 0;
    socket.onmessage = ({ data }) => {
      // One that was given up may still talk.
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
      if (message.warning === 'load' || message.error === 'slowDown') this.candidate?.pace.warn();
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

  /** A node may have enough of this device alone, while others have time for it. */
  private countRefusals(socket: Socket, { error }: Message): void {
    this.refusals = typeof error === 'string' && kindOf(error) === 'passing' ? this.refusals + 1 : 0;
    if (this.refusals >= mostRefusals && this.candidates.hasUntried(this.candidate)) this.giveUp(socket, true);
  }

  private isForeign(networkId?: number): boolean {
    return networkId !== undefined && this.networkId !== undefined && networkId !== this.networkId;
  }

  /** For good: what is asked and signed for one network would go to another. */
  private leaveOut(socket: Socket): void {
    const { candidate } = this;
    if (!candidate) return;
    this.candidates.remove(candidate);
    this.emit('foreign', candidate.url, this.candidates.size === 0);
    this.giveUp(socket, false);
  }

  /** Looks once a second whether the node still talks, and has news. */
  private watch(socket: Socket): void {
    this.timer = setTimeout(() => {
      const { offlineSeconds } = this.options;
      const silence = (Date.now() - this.lastTraffic) / 1000;
      // A long answer on a thin line lets nothing else through.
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
      this.watch(socket);
    }, 1000);
  }

  /** Goes on with the node that has failed least. One whose connection ends after a while has done nothing wrong. */
  private giveUp(socket: Socket, isItsFault = !this.hasLasted()): void {
    if (this.socket !== socket) return;
    const wasOnline = this.isOnline;
    if (isItsFault && this.candidate) {
      this.candidates.fail(this.candidate);
      this.failures += 1;
    }
    const isRoundOver =
      this.failures >= Math.max(this.options.attempts, this.candidates.size) &&
      Date.now() - this.roundSince >= shortestRoundSeconds * 1000;
    if (isRoundOver) this.beginRound();
    this.disconnect();
    this.search();
    // At the very end, because a listener may close the client.
    if (wasOnline) this.emit('offline');
    if (isRoundOver) this.emit('round');
  }

  private beginRound(): void {
    this.failures = 0;
    this.roundSince = Date.now();
  }

  private hasLasted(): boolean {
    return this.isOnline && Date.now() - this.onlineSince >= lastingSeconds * 1000;
  }

  private disconnect(): void {
    clearTimeout(this.timer);
    clearTimeout(this.turn);
    this.timer = undefined;
    const { socket } = this;
    this.socket = undefined;
    this.isOnline = false;
    // An old index would let transactions expire before they are sent.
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

/** Some nodes write it as a text. */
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

/**
 * A lasting connection to one of several ledger nodes. It looks for a node that answers, notices when it falls silent, and
 * goes on to the next.
 */
import { EventEmitter } from 'eventemitter3';
import { type Message, PendingRequests } from './pending-requests';

export type { Message };

export interface LedgerClientOptions {
  /** Attempts in a round; each endpoint gets one at least. */
  attempts?: number;
  attemptSeconds?: number;
  /** Silence after which a node counts as gone. */
  offlineSeconds?: number;
}

interface Events {
  online: [];
  offline: [];
  /** Only what no further attempt can mend. */
  error: [Error];
  /** Every endpoint was tried, and none answered. */
  round: [];
  ledger: [Message];
  transaction: [Message];
  path: [Message];
}

type Socket = Pick<WebSocket, 'send' | 'close' | 'onopen' | 'onmessage' | 'onclose' | 'onerror'>;
export type SocketClass = new (url: string) => Socket;

const secondsBetweenRounds = 5;
const secondsUntilPing = 4;
const defaultTimeoutSeconds = 40;
/** Ledgers over which the fee is averaged. */
const feeWindow = 10;

/** Events by the type of the node's message. */
const streams = new Map<unknown, 'ledger' | 'transaction' | 'path'>([
  ['ledgerClosed', 'ledger'],
  ['transaction', 'transaction'],
  ['path_find', 'path'],
]);

export class LedgerClient extends EventEmitter<Events> {
  server: { uri?: string; publicKey?: string; networkId?: number } = {};
  private readonly endpoints: string[];
  private readonly options: Required<LedgerClientOptions>;
  private readonly pending = new PendingRequests();
  private socket?: Socket;
  private isOnline = false;
  private lastLedger = 0;
  private fees: number[] = [];
  /** In drops. */
  private reserves: { base?: number; owner?: number } = {};
  private lastTraffic = 0;
  /** The next step of the search, or the watch over an open connection. */
  private timer?: ReturnType<typeof setTimeout>;
  private nextId = 0;

  constructor(
    endpoints: string | string[],
    { attempts = 3, attemptSeconds = 3, offlineSeconds = 9 }: LedgerClientOptions = {},
    private readonly SocketClass: SocketClass = WebSocket,
  ) {
    super();
    this.endpoints = [endpoints].flat();
    this.options = { attempts, attemptSeconds, offlineSeconds };
    this.reopen();
  }

  /** Gives the node's answer, an error of the node included. Waits for a connection if there is none. */
  send(request: Message, { timeoutSeconds = defaultTimeoutSeconds } = {}): Promise<Message> {
    const complete = { ...request, id: request.id ?? this.newId() };
    const reply = this.pending.add(complete, timeoutSeconds);
    if (this.isOnline) this.socket?.send(JSON.stringify(complete));
    return reply;
  }

  getState() {
    const average = this.fees.reduce((sum, fee) => sum + fee, 0) / this.fees.length;
    return {
      online: this.isOnline,
      server: this.server,
      ledger: { last: this.lastLedger },
      fee: { last: this.fees.at(-1), avg: this.fees.length > 0 ? Math.ceil(average) : undefined },
      reserves: this.reserves,
    };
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

  reopen(): void {
    if (this.timer !== undefined) return;
    // Whoever made the client attaches its listeners first.
    this.timer = setTimeout(() => this.attempt(0), 0);
  }

  destroy(): void {
    this.removeAllListeners();
    this.close();
    this.pending.rejectAll(new Error('The connection to the ledger was closed.'));
  }

  private attempt(count: number): void {
    this.timer = undefined;
    const url = this.endpoints[count % this.endpoints.length];
    if (url === undefined) return void this.emit('error', new Error('There is no node with a valid address.'));
    if (count >= Math.max(this.options.attempts, this.endpoints.length)) {
      this.timer = setTimeout(() => this.attempt(0), secondsBetweenRounds * 1000);
      this.emit('round');
      return;
    }
    let socket: Socket;
    try {
      socket = new this.SocketClass(url);
    } catch {
      // The address is invalid, and will be.
      this.endpoints.splice(this.endpoints.indexOf(url), 1);
      return void this.attempt(count);
    }
    this.socket = socket;
    const next = () => this.giveUp(socket, count + 1);
    this.timer = setTimeout(next, this.options.attemptSeconds * 1000);
    socket.onopen = () => this.greet(socket, url, next);
    socket.onclose = next;
    socket.onerror = next;
  }

  /** A node counts once it has told the last ledger and its fees: nothing can be signed without them. */
  private greet(socket: Socket, uri: string, next: () => void): void {
    const [subscribe, info] = [this.newId(), this.newId()];
    const missing = new Set<unknown>([subscribe, info]);
    socket.onmessage = ({ data }) => {
      const { id, status, result } = parse(data);
      if (this.socket !== socket || !missing.delete(id)) return;
      if (status !== 'success') return next();
      if (id === subscribe) this.takeLedger(Object(result));
      else this.server = { uri, ...serverOf(Object(Object(result).info)) };
      if (missing.size > 0) return;
      if (this.lastLedger > 0 && this.fees.length > 0) this.goOnline(socket);
      else next();
    };
    socket.send(JSON.stringify({ id: subscribe, command: 'subscribe', streams: ['ledger'] }));
    socket.send(JSON.stringify({ id: info, command: 'server_info' }));
  }

  private goOnline(socket: Socket): void {
    clearTimeout(this.timer);
    this.isOnline = true;
    this.lastTraffic = Date.now();
    socket.onmessage = ({ data }) => {
      // One that was given up may still talk.
      if (this.socket === socket) this.receive(parse(data));
    };
    this.watch(socket);
    for (const request of this.pending.requests()) socket.send(JSON.stringify(request));
    this.emit('online');
  }

  private receive(message: Message): void {
    this.lastTraffic = Date.now();
    const stream = streams.get(message.type);
    if (!stream) return void this.pending.settle(message.id, message);
    if (stream === 'ledger') this.takeLedger(message);
    this.emit(stream, message);
  }

  private takeLedger({ ledger_index, fee_base, reserve_base, reserve_inc }: Message): void {
    if (typeof ledger_index === 'number') this.lastLedger = ledger_index;
    if (typeof fee_base === 'number' && fee_base > 0) this.fees = [...this.fees, fee_base].slice(-feeWindow);
    if (typeof reserve_base === 'number') this.reserves.base = reserve_base;
    if (typeof reserve_inc === 'number') this.reserves.owner = reserve_inc;
  }

  /** Looks once a second whether the node still talks. */
  private watch(socket: Socket): void {
    this.timer = setTimeout(() => {
      const silence = (Date.now() - this.lastTraffic) / 1000;
      if (silence >= this.options.offlineSeconds) return this.giveUp(socket);
      if (silence >= secondsUntilPing) socket.send(JSON.stringify({ id: this.newId(), command: 'ping' }));
      this.watch(socket);
    }, 1000);
  }

  /** Goes on with another attempt: the first of a new round when the connection had stood. */
  private giveUp(socket: Socket, nextAttempt = 0): void {
    if (this.socket !== socket) return;
    const wasOnline = this.isOnline;
    this.disconnect();
    this.timer = setTimeout(() => this.attempt(wasOnline ? 0 : nextAttempt), 0);
    // At the very end, because a listener may close the client.
    if (wasOnline) this.emit('offline');
  }

  private disconnect(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const { socket } = this;
    this.socket = undefined;
    this.isOnline = false;
    // An old index would let transactions expire before they are sent.
    this.lastLedger = 0;
    socket?.close();
  }

  private newId(): string {
    return `client-${this.nextId++}`;
  }
}

function serverOf({ pubkey_node, network_id }: Message) {
  return {
    publicKey: typeof pubkey_node === 'string' ? pubkey_node : undefined,
    networkId: typeof network_id === 'number' ? network_id : undefined,
  };
}

function parse(data: unknown): Message {
  try {
    return Object(JSON.parse(String(data)));
  } catch {
    return {};
  }
}

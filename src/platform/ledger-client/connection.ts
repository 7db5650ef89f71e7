/**
 * One connection to one node, from the first attempt until the end. It asks the node about itself, and goes online if
 * the node is of use. Then it sends what waits in the queue, and checks that the node answers and has new ledgers.
 */
import { EventEmitter } from 'eventemitter3';
import { type KnownLedger, staleSeconds } from './known-ledger';
import { kindOf } from './node-errors';
import { isInNetwork, ledgerAgeOf, lowerIndexOf } from './node-health';
import type { Pace } from './pace';
import { isUrgent, type Message, type PendingRequests } from './pending-requests';

export type Socket = Pick<WebSocket, 'send' | 'close' | 'onopen' | 'onmessage' | 'onclose' | 'onerror'>;

interface Options {
  /** The seconds until the connection must be online. */
  attemptSeconds: number;
  /** A node that sends nothing for this many seconds counts as gone. */
  offlineSeconds: number;
  /** While an answer is due, the node has this many times as long. */
  patience: number;
  networkId?: number;
  /** Returns `true` if another node may be better. */
  hasAlternative: () => boolean;
}

/** "useless" means that another node should be tried, and "foreign" that the node belongs to another network. */
export type End = 'closed' | 'silent' | 'useless' | 'foreign';

interface Events {
  /** The node is of use. `info` is what it has told about itself. */
  online: [info: Message, networkId?: number];
  /** Emitted once a second while the node works well, after the connection has lasted for a while. */
  proven: [];
  stream: [name: 'ledger' | 'transaction' | 'path', Message];
  /** The node has left out ledgers, and what happened in them. */
  gap: [];
  /** The connection is of no more use, so its owner closes it. */
  end: [End];
}

const secondsUntilPing = 4;
/** A connection that ends earlier counts as a failure of its node. */
const lastingSeconds = 30;
/** After this many refusals in a row, another node is tried. */
const mostRefusals = 5;
/** Milliseconds. After this time, check again whether somebody waits for the answer. */
const longestPause = 200;

/** The WebSocket code with which a node disconnects a client that has asked too much. */
const policyViolation = 1008;

/** The version of requests and answers that the app understands. */
const apiVersion = 1;

/** Streams by the type of the message. */
const streams = new Map<unknown, 'ledger' | 'transaction' | 'path'>([
  ['ledgerClosed', 'ledger'],
  ['transaction', 'transaction'],
  ['path_find', 'path'],
]);

export class Connection extends EventEmitter<Events> {
  isOnline = false;
  private onlineSince = 0;
  private lastTraffic = 0;
  /** The number of refusals in a row. */
  private refusals = 0;
  /** The timer for the end of the attempt, or for the next check. */
  private timer: ReturnType<typeof setTimeout>;
  /** The timer for the next request, while the node's limit is reached. */
  private turn?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly socket: Socket,
    private readonly pace: Pace,
    private readonly pending: PendingRequests,
    private readonly ledger: KnownLedger,
    private readonly options: Options,
  ) {
    super();
    this.timer = setTimeout(() => this.emit('end', 'useless'), options.attemptSeconds * 1000);
    socket.onopen = () => this.greet();
    socket.onerror = () => this.emit('end', 'closed');
    socket.onclose = ({ code }) => {
      if (code === policyViolation) pace.warn();
      this.emit('end', 'closed');
    };
  }

  hasLasted(seconds = lastingSeconds): boolean {
    return this.isOnline && Date.now() - this.onlineSince >= seconds * 1000;
  }

  /** Ends the connection without a report. Messages that arrive later have no effect. */
  close(): void {
    this.removeAllListeners();
    clearTimeout(this.timer);
    clearTimeout(this.turn);
    // `onclose` stays, because it may still tell that the node has shut the client out.
    Object.assign(this.socket, { onopen: null, onmessage: null });
    // With an old index, transactions would expire before they are sent.
    this.ledger.last = 0;
    this.socket.close();
  }

  /** Sends as many requests as the node's limit allows. The others follow automatically. */
  sendPending(): void {
    clearTimeout(this.turn);
    for (let next = this.pending.next(); next; next = this.pending.next()) {
      const pause = isUrgent(next) ? 0 : this.pace.pauseBefore(next.canWait());
      if (pause > 0) {
        this.turn = setTimeout(() => this.sendPending(), Math.min(pause, longestPause));
        return;
      }
      next.isSent = true;
      this.write(next.request);
    }
  }

  /** Asks for the last ledger and its fees. Nothing can be signed without them, so the node is only used afterwards. */
  private greet(): void {
    const missing = new Set<unknown>(['subscribe', 'server_info']);
    const answers: Message = {};
    this.socket.onmessage = ({ data }) => {
      const message = parse(data);
      // A ledger may close between the two answers.
      if (message.type === 'ledgerClosed') Object.assign(answers, message);
      if (!missing.delete(message.id)) return;
      this.heedWarning(message);
      if (message.status !== 'success') return void this.emit('end', 'useless');
      Object.assign(answers, message.result);
      if (missing.size === 0) this.judge(answers, Object(answers.info));
    };
    this.write({ command: 'subscribe', streams: ['ledger'] });
    this.write({ command: 'server_info' });
  }

  /**
   * Goes online if the node is of use. A node with old ledgers is accepted if there is no better one, because the whole
   * network may have stopped.
   */
  private judge(answers: Message, info: Message): void {
    const networkId = networkIdIn(answers) ?? networkIdIn(info);
    if (this.isForeign(networkId)) return void this.emit('end', 'foreign');
    // Until a node has caught up with its network, its ledgers say nothing about it.
    if (!isInNetwork(info)) return void this.emit('end', 'useless');
    const age = ledgerAgeOf(info);
    this.ledger.take({ ...answers, ledger_index: lowerIndexOf(answers, info) }, age);
    const isDoubtful = age >= staleSeconds || this.ledger.isImpossible;
    const isOfUse = this.ledger.isComplete() && !(isDoubtful && this.options.hasAlternative());
    if (!isOfUse) return void this.emit('end', 'useless');
    clearTimeout(this.timer);
    this.ledger.setAge(age);
    this.isOnline = true;
    this.onlineSince = Date.now();
    this.lastTraffic = Date.now();
    this.socket.onmessage = ({ data }) => this.receive(parse(data));
    this.watch();
    this.pending.forgetSending();
    this.sendPending();
    this.emit('online', info, networkId);
  }

  private receive(message: Message): void {
    this.lastTraffic = Date.now();
    const stream = streams.get(message.type);
    if (!stream) {
      this.heedWarning(message);
      this.pending.settle(message.id, message);
      this.countRefusals(message);
      return;
    }
    const next = this.ledger.last + 1;
    if (stream === 'ledger') {
      if (this.isForeign(networkIdIn(message))) return void this.emit('end', 'foreign');
      this.ledger.take(message);
      if (this.ledger.isImpossible && this.options.hasAlternative()) return void this.emit('end', 'useless');
    }
    this.emit('stream', stream, message);
    if (this.ledger.last > next) this.emit('gap');
  }

  private heedWarning({ warning, error }: Message): void {
    if (warning === 'load' || error === 'slowDown') this.pace.warn();
  }

  /** A node may have limited this device only, so another node may still answer. */
  private countRefusals({ error }: Message): void {
    this.refusals = typeof error === 'string' && kindOf(error) === 'passing' ? this.refusals + 1 : 0;
    if (this.refusals >= mostRefusals && this.options.hasAlternative()) this.emit('end', 'useless');
  }

  private isForeign(networkId?: number): boolean {
    const { networkId: expected } = this.options;
    return networkId !== undefined && expected !== undefined && networkId !== expected;
  }

  /** Checks once a second whether the node still sends messages, and new ledgers. */
  private watch(): void {
    this.timer = setTimeout(() => {
      const { offlineSeconds, patience } = this.options;
      // If the clock was set back, it tells nothing about the node, and a new connection is the safe choice.
      const silence = Math.abs(Date.now() - this.lastTraffic) / 1000;
      // On a slow connection, nothing else can arrive during a long answer.
      const longestSilence = offlineSeconds * (this.pending.isAnswerDue() ? patience : 1);
      if (silence >= longestSilence) return void this.emit('end', 'silent');
      if (this.ledger.isStale()) return void this.emit('end', 'useless');
      if (this.hasLasted() && this.refusals === 0 && !this.ledger.isImpossible) this.emit('proven');
      if (silence >= secondsUntilPing && silence < offlineSeconds) this.write({ command: 'ping' });
      // Not even the answer to a ping arrives during a long answer. Asking for it again would only take longer.
      if (silence < secondsUntilPing + 1) {
        this.pending.countSecond();
        this.sendPending();
      }
      this.watch();
    }, 1000);
  }

  /** The connection's own requests have no id, so they get their command as one. */
  private write(request: Message): void {
    this.pace.note();
    this.socket.send(JSON.stringify({ api_version: apiVersion, id: request.command, ...request }));
  }
}

/** Some nodes send the number as a text. */
function networkIdIn(message: unknown): number | undefined {
  const text = String(Object(message).network_id);
  return /^\d+$/.test(text) ? Number(text) : undefined;
}

function parse(data: unknown): Message {
  try {
    return Object(JSON.parse(String(data)));
  } catch {
    return {};
  }
}

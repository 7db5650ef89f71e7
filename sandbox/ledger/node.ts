/**
 * The small ledger node. It doesn't know about sockets: each connection has a session, and sends its requests to
 * `handle`.
 */
import { accounts } from '../fixtures/accounts';
import { answerAs, type Character } from './characters';
import { CommandError } from './command-error';
import { commands } from './commands';
import type { Request } from './commands/command';
import { announce } from './commands/subscriptions';
import type { Ledger } from './ledger';
import { networks } from './network-rules';
import { type PlannedFailure, PlannedFailures } from './planned-failures';
import { engineAnswer } from './results';
import { seed } from './seed';
import { Session } from './session';
import { signFor } from './signer';
import { ledgerTime } from './time';
import { Visitor } from './visitor';
import type { Weather } from './weather';

const drops = 1_000_000;
/** WebSocket code for a connection that is closed because the client broke a rule. */
const policyViolation = 1008;
/** The number of requests with which a wallet checks a node. */
const greeting = 2;

export class LedgerNode {
  readonly sessions = new Set<Session>();
  /** Stops the node: it doesn't answer, and its ledgers don't close. */
  isPaused = false;
  /** Simulates a slow network: the node answers, but ledgers close only on request. */
  isHalted = false;
  /** The key is the beginning of a path, such as "/mainnet/1". All other nodes work normally. */
  readonly weather = new Map<string, Weather>();
  /** The kind of server. The key is the beginning of a path. */
  readonly characters = new Map<string, Character>();
  /** Refuses connections to paths that begin with one of these texts. */
  readonly refused = new Set<string>();
  private readonly ledgers = new Map<string, Ledger>();
  readonly failures = new PlannedFailures();
  /** The key is the client's address together with the node. */
  readonly visitors = new Map<string, Visitor>();
  /** By command: the number of requests to nodes that have a character. */
  private readonly asked = new Map<unknown, number>();

  /**
   * Opens a session for an address such as "/mainnet/1?user_id=x". Returns `undefined` if the node refuses the
   * connection.
   */
  connect(
    address: string,
    transmit: (message: object) => void,
    disconnect: (code?: number) => void,
    from = 'here',
  ): Session | undefined {
    const path = address.replace(/\?.*/, '');
    const key = networkKeyOf(path);
    if (!key || [...this.refused].some((start) => path.startsWith(start))) return undefined;
    const visitor = this.visitors.get(`${from} ${path}`) ?? new Visitor();
    this.visitors.set(`${from} ${path}`, visitor);
    if (visitor.isShutOut()) return undefined;
    const valueAt = <Value>(places: Map<string, Value>) => [...places].find(([start]) => path.startsWith(start))?.[1];
    const findWeather = () => valueAt(this.weather) ?? {};
    const findCharacter = () => valueAt(this.characters);
    const session = new Session(this.ledger(key), transmit, disconnect, findWeather, findCharacter, visitor);
    this.sessions.add(session);
    return session;
  }

  /** Returns the ledger of a network. It is made on first use. */
  ledger(key = 'MAINNET'): Ledger {
    const known = this.ledgers.get(key);
    if (known) return known;
    const network = networks.find((candidate) => candidate.key === key);
    if (!network) throw new Error(`There is no network ${key}.`);
    const ledger = seed(network, ledgerTime(Date.now()));
    this.ledgers.set(key, ledger);
    return ledger;
  }

  /** Starts with new ledgers. Open connections keep the old ones. */
  replaceLedgers(): void {
    this.ledgers.clear();
  }

  /** Closes the ledger of one network or of all, and tells the subscribers. */
  closeLedger(key?: string): void {
    const ledgers = key ? [this.ledger(key)] : this.ledgers.values();
    for (const ledger of ledgers) {
      const closed = ledger.close(ledgerTime(Date.now()));
      for (const session of this.sessions) {
        const { isStuck, ledgersForOneTold = 1 } = session.weather;
        const isTold = !this.isPaused && !isStuck && closed.index % ledgersForOneTold === 0;
        if (session.ledger === ledger && isTold) announce(ledger, closed, session);
      }
    }
  }

  /** Sends units of the native asset to an account. The payment is in a closed ledger when this returns. */
  fund(address: string, units = 100, key?: string): void {
    const ledger = this.ledger(key);
    const { result } = ledger.submit(
      signFor(ledger, accounts.genesis.seed, {
        TransactionType: 'Payment',
        Destination: address,
        Amount: String(Math.round(units * drops)),
      }),
    );
    if (result !== 'tesSUCCESS') throw new Error(`The faucet can't fund ${address}: ${result}`);
    this.closeLedger(key);
  }

  failNext(failure: PlannedFailure): void {
    this.failures.add(failure);
  }

  /** Returns the complete answer, or `undefined` if the node must not answer. */
  async handle(session: Session, request: Request): Promise<object | undefined> {
    if (this.isPaused) return undefined;
    const { visitor } = session;
    const verdict = visitor.judge();
    if (verdict === 'shut out') {
      for (const other of this.sessions) if (other.visitor === visitor) other.disconnect(policyViolation);
      return undefined;
    }
    const { mostRequests = Number.POSITIVE_INFINITY, error: usual } = session.weather;
    session.requests += 1;
    if (session.requests > mostRequests) {
      session.disconnect();
      return undefined;
    }
    if (usual && session.requests > greeting) return failed(request, new CommandError(usual).reply);
    const { command } = request;
    const failure = this.failures.take(command) ?? this.nextFailure(session, request) ?? {};
    const { delayMs, until, error, isDone, swallow, drop } = failure;
    const outcome = error && !isDone ? undefined : this.answer(session, request, failure);
    const answer = error ? failed(request, typeof error === 'string' ? new CommandError(error).reply : error) : outcome;
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    await until?.();
    if (drop) session.disconnect();
    // Copies the answer, so that callers can't change the ledger.
    const warning = verdict === 'warned' ? 'load' : undefined;
    return swallow || drop ? undefined : JSON.parse(JSON.stringify({ ...answer, warning }));
  }

  /**
   * Returns the failure that belongs to the node's character, if it is due. Requests with `fail_hard` aren't passed on
   * to other servers, so they don't fail this way.
   */
  private nextFailure({ character }: Session, { command, fail_hard }: Request): PlannedFailure | undefined {
    const failure = character?.thirds[String(command)];
    if (!failure || fail_hard === true) return undefined;
    const count = (this.asked.get(command) ?? 0) + 1;
    this.asked.set(command, count);
    return count % 3 === 0 ? failure : undefined;
  }

  private answer(session: Session, request: Request, failure: PlannedFailure): object {
    const { id, command } = request;
    const { character, ledger } = session;
    const { engineResult, isDone, lose } = failure;
    const isLost = lose || (engineResult !== undefined && !isDone);
    const run = Object.hasOwn(commands, String(command)) ? commands[String(command)] : undefined;
    try {
      if (!run) throw new CommandError('unknownCmd');
      const runAs = (asked: Request) => run({ ledger, session, request: session.inTime(asked), isLost });
      const result = character ? answerAs(character, session, request, runAs) : runAs(request);
      if (engineResult) {
        const queued = engineResult === 'terQUEUED';
        const fate = { applied: false, broadcast: false, queued, kept: !isLost, ...failure.fate };
        const accepted = Object.values(fate).includes(true);
        Object.assign(result, { ...engineAnswer(ledger.network, engineResult), ...fate, accepted });
      }
      return { id, result, status: 'success', type: 'response', ...character?.envelope };
    } catch (error) {
      if (error instanceof CommandError) return failed(request, character?.isTerse ? error.terse : error.reply);
      // A fault of the sandbox itself. The client gets an error, so that it doesn't wait for an answer.
      console.error(error);
      return failed(request, { error: 'internal', error_code: 73, error_message: 'Internal error.' });
    }
  }
}

function failed(request: Request, error: object): object {
  return { id: request.id, ...error, request, status: 'error', type: 'response' };
}

/** Finds the part of a path that names a network. Proxies and clusters add parts before and after it. */
function networkKeyOf(path: string): string | undefined {
  const names = path.split('/').map((part) => part.replaceAll('-', '').toUpperCase());
  return names.find((name) => networks.some(({ key }) => key === name));
}

/**
 * The small ledger node itself. It knows no sockets: whoever connects gets a session, and asks through `handle`.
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
/** The reason for which a connection ends: a rule was broken. */
const policyViolation = 1008;
/** Requests by which a wallet finds out what node it is. */
const greeting = 2;

export class LedgerNode {
  readonly sessions = new Set<Session>();
  /** A node that has fallen silent: it answers nothing, and its ledgers stand still. */
  isPaused = false;
  /** A slow network: the node answers, but ledgers close only when told to. */
  isHalted = false;
  /** By the beginning of a path, such as "/mainnet/1". Elsewhere it is fair. */
  readonly weather = new Map<string, Weather>();
  /** What kind of server there is, by the beginning of a path too. */
  readonly characters = new Map<string, Character>();
  /** Where nobody gets in: paths that begin like this. */
  readonly refused = new Set<string>();
  private readonly ledgers = new Map<string, Ledger>();
  readonly failures = new PlannedFailures();
  /** By where they come from and what node they have gone to. */
  readonly visitors = new Map<string, Visitor>();
  /** By command: how often a node with a character was asked. */
  private readonly asked = new Map<unknown, number>();

  /** Somebody comes in by an address such as "/mainnet/1?user_id=x". Nothing when there is no way in. */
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

  /** A network's ledger is there from the moment when somebody asks for it. */
  ledger(key = 'MAINNET'): Ledger {
    const known = this.ledgers.get(key);
    if (known) return known;
    const network = networks.find((candidate) => candidate.key === key);
    if (!network) throw new Error(`There is no network ${key}.`);
    const ledger = seed(network, ledgerTime(Date.now()));
    this.ledgers.set(key, ledger);
    return ledger;
  }

  /** With new ledgers, for those who connect from now on. */
  startAnew(): void {
    this.ledgers.clear();
  }

  /** Closes the network's ledger, or those of all, and tells everybody who listens. */
  closeLedger(key?: string): void {
    const ledgers = key ? [this.ledger(key)] : this.ledgers.values();
    for (const ledger of ledgers) {
      const closed = ledger.close(ledgerTime(Date.now()));
      for (const session of this.sessions) {
        const isTold = session.ledger === ledger && !this.isPaused && !session.weather.isStuck;
        if (isTold) announce(ledger, closed, session);
      }
    }
  }

  /** Sends an account units of the native asset. They are there when this returns. */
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

  /** Gives the whole answer, or nothing when there is to be none. */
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
    const failure = this.failures.take(command) ?? this.failureOf(session, request) ?? {};
    const { delayMs, until, error, isDone, swallow, drop } = failure;
    const outcome = error && !isDone ? undefined : this.answer(session, request, failure);
    const answer = error ? failed(request, typeof error === 'string' ? new CommandError(error).reply : error) : outcome;
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    await until?.();
    if (drop) session.disconnect();
    // A copy: what is in the ledger is nobody else's.
    const warning = verdict === 'warned' ? 'load' : undefined;
    return swallow || drop ? undefined : JSON.parse(JSON.stringify({ ...answer, warning }));
  }

  /** What goes wrong by the node's character. What is to succeed or never to be isn't handed on. */
  private failureOf({ character }: Session, { command, fail_hard }: Request): PlannedFailure | undefined {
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
      const runAs = (asked: Request) => run({ ledger, session, request: asked, isLost });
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
      // A fault in here. Whoever asked shouldn't wait for an answer that never comes.
      console.error(error);
      return failed(request, { error: 'internal', error_code: 73, error_message: 'Internal error.' });
    }
  }
}

function failed(request: Request, error: object): object {
  return { id: request.id, ...error, request, status: 'error', type: 'response' };
}

/** The first part of a path that names a network. What stands around it belongs to proxies and clusters. */
function networkKeyOf(path: string): string | undefined {
  const names = path.split('/').map((part) => part.replaceAll('-', '').toUpperCase());
  return names.find((name) => networks.some(({ key }) => key === name));
}

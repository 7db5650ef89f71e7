/**
 * The connection of one client.
 */
import type { Character } from './characters';
import type { Request } from './commands/command';
import type { ClosedLedger, Ledger } from './ledger';
import { Visitor } from './visitor';
import type { Weather } from './weather';

const SECONDS_BETWEEN_LEDGERS = 4;

let sessions = 0;

export class Session {
  /** Unique. */
  readonly number = ++sessions;
  /** The subscribed streams, such as "ledger". */
  readonly streams = new Set<string>();
  /** The accounts whose transactions are sent. */
  readonly accounts = new Set<string>();
  /** The search for ways to pay that is repeated with every ledger. */
  pathRequest?: Record<string, unknown>;
  /** The number of requests so far. */
  requests = 0;
  private line: Promise<unknown> = Promise.resolve();

  constructor(
    readonly ledger: Ledger,
    private readonly transmit: (message: object) => void,
    /** Closes the connection. `code` is sent to the client. */
    readonly disconnect: (code?: number) => void = () => undefined,
    private readonly findWeather: () => Weather = () => ({}),
    private readonly findCharacter: () => Character | undefined = () => undefined,
    /** The client. Several connections may belong to the same one. */
    readonly visitor = new Visitor(),
  ) {}

  get weather(): Weather {
    return this.findWeather();
  }

  get character(): Character | undefined {
    return this.findCharacter();
  }

  /** The oldest ledger whose transactions this node knows. */
  get firstLedger(): number {
    const { closed, last } = this.ledger;
    const { ledgersKept = Number.POSITIVE_INFINITY } = this.character ?? {};
    return Math.max(closed[0].index, last.index - ledgersKept + 1);
  }

  /** Sends answers and the messages of streams. */
  send(message: object): void {
    const { bytesPerSecond } = this.weather;
    if (!bytesPerSecond) {
      this.transmit(message);
      return;
    }
    const milliseconds = (JSON.stringify(message).length / bytesPerSecond) * 1000;
    this.line = this.line
      .then(() => new Promise((resolve) => setTimeout(resolve, milliseconds)))
      .then(() => this.transmit(message));
  }

  /** Returns the request as this node understands it, which may not have the last ledgers yet. */
  inTime(request: Request): Request {
    const { ledgersLate } = this.weather;
    const index = this.ledger.last.index - (ledgersLate ?? 0);
    if (!ledgersLate) return request;
    if (request.command === 'account_tx') return { ledger_index_max: index, ...request };
    return request.ledger_index === 'validated' ? { ...request, ledger_index: index } : request;
  }

  /** The ledger that this node takes for the last one. Balances are always those of the real last ledger. */
  seen(closed: ClosedLedger): ClosedLedger {
    const { ledgersBehind = 0 } = this.weather;
    const { index, closeTime } = closed;
    return { ...closed, index: index - ledgersBehind, closeTime: closeTime - ledgersBehind * SECONDS_BETWEEN_LEDGERS };
  }
}

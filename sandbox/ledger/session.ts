/**
 * One client's connection, as the ledger sees it.
 */
import type { Character } from './characters';
import type { ClosedLedger, Ledger } from './ledger';
import { Visitor } from './visitor';
import type { Weather } from './weather';

const SECONDS_BETWEEN_LEDGERS = 4;

let sessions = 0;

export class Session {
  /** Each has its own. */
  readonly number = ++sessions;
  /** Such as "ledger". */
  readonly streams = new Set<string>();
  /** Whose transactions are told. */
  readonly accounts = new Set<string>();
  /** A search for ways to pay that goes on with every ledger. */
  pathRequest?: Record<string, unknown>;
  /** So far. */
  requests = 0;
  private line: Promise<unknown> = Promise.resolve();

  constructor(
    readonly ledger: Ledger,
    private readonly transmit: (message: object) => void,
    /** The code is for the other side. */
    readonly disconnect: (code?: number) => void = () => undefined,
    private readonly findWeather: () => Weather = () => ({}),
    private readonly findCharacter: () => Character | undefined = () => undefined,
    /** Who has connected. Others of his connections share it. */
    readonly visitor = new Visitor(),
  ) {}

  get weather(): Weather {
    return this.findWeather();
  }

  get character(): Character | undefined {
    return this.findCharacter();
  }

  /** The oldest ledger whose transactions the node knows. */
  get firstLedger(): number {
    const { closed, last } = this.ledger;
    const { ledgersKept = Number.POSITIVE_INFINITY } = this.character ?? {};
    return Math.max(closed[0].index, last.index - ledgersKept + 1);
  }

  /** Answers, and what nobody asked for: streams. */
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

  /** Which ledger the node takes for the last one. Balances are those of the real last one all the same. */
  seen(closed: ClosedLedger): ClosedLedger {
    const { ledgersBehind = 0 } = this.weather;
    const { index, closeTime } = closed;
    return { ...closed, index: index - ledgersBehind, closeTime: closeTime - ledgersBehind * SECONDS_BETWEEN_LEDGERS };
  }
}

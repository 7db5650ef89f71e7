/**
 * One client's connection, as the ledger sees it.
 */
import type { Ledger } from './ledger';

export class Session {
  /** Such as "ledger". */
  readonly streams = new Set<string>();
  /** Whose transactions are told. */
  readonly accounts = new Set<string>();
  /** A search for ways to pay that goes on with every ledger. */
  pathRequest?: Record<string, unknown>;

  constructor(
    readonly ledger: Ledger,
    /** For what nobody asked for: streams. */
    readonly send: (message: object) => void,
    readonly disconnect: () => void = () => undefined,
  ) {}
}

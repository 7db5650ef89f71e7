/**
 * Makes requests fail on purpose, to test how the wallet reacts.
 */
import type { ErrorName } from './command-error';

export interface PlannedFailure {
  /** The command that fails, such as "submit". Without it, the next request of any kind fails. */
  command?: string;
  times?: number;
  /** The delay before the answer, in milliseconds. */
  delayMs?: number;
  /** Called when the request arrives. The answer waits until the promise settles. */
  until?: () => Promise<unknown>;
  /** Answers with this error, and ignores the request. For published errors, the name is enough. */
  error?: ErrorName | { error: string; error_code?: number; error_message?: string; error_exception?: string };
  /** Carries out the request in spite of the error, as when only the answer of another server got lost. */
  isDone?: boolean;
  /** Answers with this result, and forgets the transaction unless `isDone` is set. */
  engineResult?: string;
  /** What the node says that it did with the transaction. By default it says that it kept what it didn't forget. */
  fate?: { applied?: boolean; broadcast?: boolean; kept?: boolean; queued?: boolean };
  /** Carries out the request, but doesn't answer. */
  swallow?: boolean;
  /** Carries out the request, and closes the connection without an answer. */
  drop?: boolean;
  /** Accepts the transaction, but never adds it to a ledger. */
  lose?: boolean;
}

export class PlannedFailures {
  private planned: PlannedFailure[] = [];

  add(failure: PlannedFailure): void {
    this.planned.push({ times: 1, ...failure });
  }

  forget(): void {
    this.planned = [];
  }

  /** Returns the planned failure of this request, if there is one. */
  take(command: unknown): PlannedFailure | undefined {
    const failure = this.planned.find((candidate) => candidate.command === undefined || candidate.command === command);
    if (!failure) return undefined;
    failure.times = (failure.times ?? 1) - 1;
    this.planned = this.planned.filter(({ times }) => times !== 0);
    return failure;
  }
}

/**
 * Answers that go wrong on purpose, to see what the wallet makes of it.
 */
import type { ErrorName } from './command-error';

export interface PlannedFailure {
  /** Such as "submit". Without one, the next request of any kind. */
  command?: string;
  times?: number;
  /** Waits before it answers. */
  delayMs?: number;
  /** Called when the request has come. It isn't answered before this has settled. */
  until?: () => Promise<unknown>;
  /** Answers this error, and does nothing of what was asked. A published one needs no more than its name. */
  error?: ErrorName | { error: string; error_code?: number; error_message?: string; error_exception?: string };
  /** Has done what was asked all the same, as when only the answer of another server got lost, or when it tries again. */
  isDone?: boolean;
  /** Answers a transaction with this result, and forgets it unless it `isDone`. */
  engineResult?: string;
  /** What the node then says that it did with the transaction. Unless told, it keeps what isn't forgotten. */
  fate?: { applied?: boolean; broadcast?: boolean; kept?: boolean; queued?: boolean };
  /** Does what was asked, and says nothing. */
  swallow?: boolean;
  /** Does what was asked, and ends the connection instead of answering. */
  drop?: boolean;
  /** Takes the transaction, and never puts it into a ledger. */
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

  /** What is planned for this request, if anything. */
  take(command: unknown): PlannedFailure | undefined {
    const failure = this.planned.find((candidate) => candidate.command === undefined || candidate.command === command);
    if (!failure) return undefined;
    failure.times = (failure.times ?? 1) - 1;
    this.planned = this.planned.filter(({ times }) => times !== 0);
    return failure;
  }
}

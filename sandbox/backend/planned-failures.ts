/**
 * Makes calls fail on purpose, to test how the wallet reacts.
 */
import type { ServerResponse } from 'node:http';
import { Failure } from './failure';

/** Describes how the next calls fail. */
export interface PlannedFailure {
  /** The call that fails, such as "POST /ping". Without it, the next call of any kind fails. */
  call?: string;
  times?: number;
  /** The delay before the answer, in milliseconds. Without any other member, the answer itself is the normal one. */
  delayMs?: number;
  /** Called when the request arrives. The answer waits until the promise settles. */
  until?: () => Promise<unknown>;
  /** Closes the connection in the middle of the answer. */
  drop?: boolean;
  /** Answers with this text instead of JSON. */
  raw?: string;
  status?: number;
  code?: number;
}

export class PlannedFailures {
  private planned: PlannedFailure[] = [];

  add(failure: PlannedFailure): void {
    this.planned.push({ ...failure });
  }

  forget(): void {
    this.planned = [];
  }

  /** Answers or throws if a failure is planned for this call. Otherwise does nothing. */
  async strike(call: string, response: ServerResponse): Promise<void> {
    const failure = this.planned.find((candidate) => candidate.call === undefined || candidate.call === call);
    if (!failure) return;
    const { delayMs = 0, until, drop, raw, status, code = status, times = 1 } = failure;
    failure.times = times - 1;
    this.planned = this.planned.filter((candidate) => candidate.times !== 0);

    await new Promise((resolve) => setTimeout(resolve, delayMs));
    await until?.();
    if (drop) {
      // Some of the answer must be sent first, because browsers repeat a request that got no answer at all.
      response.writeHead(200, { 'Content-Length': '100' });
      await new Promise((resolve) => response.write('{', resolve));
      response.destroy();
    } else if (raw !== undefined) response.writeHead(status ?? 200).end(raw);
    else if (code !== undefined) throw new Failure(code, 'As planned.', status);
  }
}

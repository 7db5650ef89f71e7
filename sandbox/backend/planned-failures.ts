/**
 * Calls that go wrong on purpose, to see what the wallet makes of it.
 */
import type { ServerResponse } from 'node:http';
import { Failure } from './failure';

/** How the next calls of one kind go wrong. */
export interface PlannedFailure {
  /** Such as "POST /ping". Without one, the next call of any kind. */
  call?: string;
  times?: number;
  /** Waits before it answers; without any other member the answer is the ordinary one. */
  delayMs?: number;
  /** Called when the request has come. It isn't answered before this has settled. */
  until?: () => Promise<unknown>;
  /** Ends the connection before the answer is complete. */
  drop?: boolean;
  /** Answers this text instead of JSON. */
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

  /** Answers in the call's place, or throws what is to be answered; otherwise the call goes its way. */
  async strike(call: string, response: ServerResponse): Promise<void> {
    const failure = this.planned.find((candidate) => candidate.call === undefined || candidate.call === call);
    if (!failure) return;
    const { delayMs = 0, until, drop, raw, status, code = status, times = 1 } = failure;
    failure.times = times - 1;
    this.planned = this.planned.filter((candidate) => candidate.times !== 0);

    await new Promise((resolve) => setTimeout(resolve, delayMs));
    await until?.();
    if (drop) {
      // In the middle of an answer: browsers repeat a request that got none.
      response.writeHead(200, { 'Content-Length': '100' });
      await new Promise((resolve) => response.write('{', resolve));
      response.destroy();
    } else if (raw !== undefined) response.writeHead(status ?? 200).end(raw);
    else if (code !== undefined) throw new Failure(code, 'As planned.', status);
  }
}

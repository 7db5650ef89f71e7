/**
 * Limits requests as public nodes do. A client with too many requests, over all its connections, gets a warning first;
 * then it is disconnected, and refused for a while.
 */
import { isRecent } from '#/base/is-recent';

/** The time over which requests are counted, in milliseconds. */
const WINDOW = 10_000;
/** The number of requests in this time. */
const MOST = 100;
const FIRST_WARNING = 70;
const SHUT_OUT = 30_000;

export class Visitor {
  private times: number[] = [];
  private shutOutAt = Number.NEGATIVE_INFINITY;

  isShutOut(): boolean {
    return isRecent(Date.now() - this.shutOutAt, SHUT_OUT);
  }

  /** Counts one more request. */
  judge(): 'welcome' | 'warned' | 'shut out' {
    this.times = [...this.times.filter((time) => isRecent(Date.now() - time, WINDOW)), Date.now()];
    if (this.times.length > MOST) this.shutOutAt = Date.now();
    if (this.isShutOut()) return 'shut out';
    return this.times.length > FIRST_WARNING ? 'warned' : 'welcome';
  }
}

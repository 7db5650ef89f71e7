/**
 * Limits the requests to each node, over all connections. Public nodes shut out clients that ask too much. They don't
 * publish the limit, but they send a warning first.
 */

/** The time over which requests are counted, in milliseconds. */
const WINDOW = 10_000;
/** The usual limit for this time. */
const USUAL_MOST = 50;
/** The lowest limit. With a lower one, nobody could pay. */
const LEAST_MOST = 20;
/** A warning counts for this many milliseconds. */
const CAUTION = 5 * 60_000;

export class Pace {
  /** The time of each request. */
  private times: number[] = [];
  private most = USUAL_MOST;
  private warnedAt = Number.NEGATIVE_INFINITY;

  note(): void {
    this.times = [...this.recent(), Date.now()];
  }

  /** Halves the limit for a while. */
  warn(): void {
    this.most = Math.max(Math.floor(this.recent().length / 2), LEAST_MOST);
    this.warnedAt = Date.now();
  }

  isWarned(): boolean {
    return isWithin(CAUTION, this.warnedAt);
  }

  /** Returns the milliseconds until the next request may be sent. Requests that can wait only use half of the limit. */
  pauseBefore(canWait: boolean): number {
    if (!this.isWarned()) this.most = USUAL_MOST;
    const room = canWait ? Math.floor(this.most / 2) : this.most;
    const recent = this.recent();
    const last = recent[recent.length - room];
    return last === undefined ? 0 : last + WINDOW - Date.now();
  }

  private recent(): number[] {
    return this.times.filter((time) => isWithin(WINDOW, time));
  }
}

/** Also `false` for times in the future, which exist if the clock of the device was set back. */
function isWithin(milliseconds: number, time: number): boolean {
  const passed = Date.now() - time;
  return passed >= 0 && passed < milliseconds;
}

/** By the address of the node. They are kept when a connection ends. */
export const paces = new Map<string, Pace>();

export function paceOf(url: string): Pace {
  const pace = paces.get(url) ?? new Pace();
  paces.set(url, pace);
  return pace;
}

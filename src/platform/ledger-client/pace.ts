/**
 * How much was asked of a node lately, over all connections to it. Public nodes shut out whoever asks too much. None says
 * how much that is, but they warn first.
 */

/** In milliseconds. What was asked before counts no more. */
const WINDOW = 10_000;
/** Requests in that time. */
const USUAL_MOST = 50;
/** With less, nobody could pay. */
const LEAST_MOST = 20;
/** Milliseconds for which a warning is heeded. */
const CAUTION = 5 * 60_000;

export class Pace {
  /** When each request has left. */
  private times: number[] = [];
  private most = USUAL_MOST;
  private warnedAt = Number.NEGATIVE_INFINITY;

  note(): void {
    this.times = [...this.recent(), Date.now()];
  }

  /** Half as much as led to it is right for a while. */
  warn(): void {
    this.most = Math.max(Math.floor(this.recent().length / 2), LEAST_MOST);
    this.warnedAt = Date.now();
  }

  /** Milliseconds until the node can bear another request. Those that can wait leave half of the room to others. */
  pauseBefore(canWait: boolean): number {
    if (!isWithin(CAUTION, this.warnedAt)) this.most = USUAL_MOST;
    const room = canWait ? Math.floor(this.most / 2) : this.most;
    const recent = this.recent();
    const last = recent[recent.length - room];
    return last === undefined ? 0 : last + WINDOW - Date.now();
  }

  private recent(): number[] {
    return this.times.filter((time) => isWithin(WINDOW, time));
  }
}

/** The clock of the device may have been set back. */
function isWithin(milliseconds: number, time: number): boolean {
  const passed = Date.now() - time;
  return passed >= 0 && passed < milliseconds;
}

/** By the node's address. They outlive connections. */
export const paces = new Map<string, Pace>();

export function paceOf(url: string): Pace {
  const pace = paces.get(url) ?? new Pace();
  paces.set(url, pace);
  return pace;
}

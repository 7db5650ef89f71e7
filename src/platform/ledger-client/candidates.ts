/**
 * The nodes that a client may use, and how well they have worked. A node that fails isn't used for a while, and for
 * longer after each failure.
 */
import { growingPause } from '#/platform/growing-pause';
import { type Pace, paceOf } from './pace';

/** The app only connects while it is in front, where somebody may look at it. So no unreachable node rests longer. */
const LONGEST_REST = 15;
/** The same while people wait for an answer. Both are in seconds. */
const LONGEST_AWAITED_REST = 5;

export interface Candidate {
  readonly url: string;
  readonly pace: Pace;
  /** The number of failures since the last long connection. */
  failures: number;
  /** How many of them mean that the node doesn't want this client. */
  rejections: number;
  restsUntil: number;
}

export class Candidates {
  private list: Candidate[];

  constructor(urls: string[]) {
    this.list = urls.map((url) => ({ url, pace: paceOf(url), failures: 0, rejections: 0, restsUntil: 0 }));
  }

  get size(): number {
    return this.list.length;
  }

  /** Returns the node with the fewest failures. If there are several, it is the first of them. */
  next(): Candidate | undefined {
    const fewest = Math.min(...this.list.map(({ failures }) => failures));
    return this.list.find(({ failures }) => failures === fewest);
  }

  /** Returns `true` if there is another node that hasn't failed yet. */
  hasUntried(present?: Candidate): boolean {
    return this.list.some((candidate) => candidate !== present && candidate.failures === 0);
  }

  /**
   * After a single failure, the node may be used again at once. A node that has warned the client, or has ended a
   * connection at once, rests for up to two minutes.
   */
  fail(candidate: Candidate, hasEndedAtOnce: boolean, isAwaited: boolean): void {
    const isRejection = hasEndedAtOnce || candidate.pace.isWarned();
    candidate.failures += 1;
    if (isRejection) candidate.rejections += 1;
    const longest = isAwaited ? LONGEST_AWAITED_REST : LONGEST_REST;
    const rest = isRejection ? growingPause(candidate.rejections) : growingPause(candidate.failures, longest);
    candidate.restsUntil = candidate.failures > 1 ? Date.now() + rest : 0;
  }

  remove(candidate: Candidate): void {
    this.list = this.list.filter((other) => other !== candidate);
  }

  /** Call it when people begin to wait for an answer. */
  shortenRest(): void {
    const latest = Date.now() + LONGEST_AWAITED_REST * 1000;
    for (const candidate of this.list) candidate.restsUntil = Math.min(candidate.restsUntil, latest);
  }

  /** Forgets all earlier failures. */
  forgive(): void {
    for (const candidate of this.list) Object.assign(candidate, { failures: 0, rejections: 0, restsUntil: 0 });
  }
}

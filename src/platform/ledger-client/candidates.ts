/**
 * The nodes that a client may use, and how well they have worked. A node that fails isn't used for a while, and for
 * longer after each failure.
 */
import { growingPause } from '#/platform/growing-pause';
import { type Pace, paceOf } from './pace';

export interface Candidate {
  readonly url: string;
  readonly pace: Pace;
  /** The number of failures since the last long connection. */
  failures: number;
  restsUntil: number;
}

export class Candidates {
  private list: Candidate[];

  constructor(urls: string[]) {
    this.list = urls.map((url) => ({ url, pace: paceOf(url), failures: 0, restsUntil: 0 }));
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

  /** After a single failure, the node may be used again at once. */
  fail(candidate: Candidate): void {
    candidate.restsUntil = candidate.failures > 0 ? Date.now() + growingPause(candidate.failures + 1) : 0;
    candidate.failures += 1;
  }

  remove(candidate: Candidate): void {
    this.list = this.list.filter((other) => other !== candidate);
  }

  /** Limits the remaining rest of all nodes. */
  shortenRest(seconds: number): void {
    const latest = Date.now() + seconds * 1000;
    for (const candidate of this.list) candidate.restsUntil = Math.min(candidate.restsUntil, latest);
  }

  /** Forgets all earlier failures. */
  forgive(): void {
    for (const candidate of this.list) Object.assign(candidate, { failures: 0, restsUntil: 0 });
  }
}

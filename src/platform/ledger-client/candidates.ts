/**
 * The nodes that a client may use, and how they have done lately. One that fails rests, the longer the more often.
 */
import { growingPause } from '#/platform/growing-pause';
import { type Pace, paceOf } from './pace';

export interface Candidate {
  readonly url: string;
  readonly pace: Pace;
  /** Since a connection has last stood for a while. */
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

  /** The one that has failed least, the first of several. */
  next(): Candidate | undefined {
    const fewest = Math.min(...this.list.map(({ failures }) => failures));
    return this.list.find(({ failures }) => failures === fewest);
  }

  /** Whether another node is left that hasn't failed. */
  hasUntried(present?: Candidate): boolean {
    return this.list.some((candidate) => candidate !== present && candidate.failures === 0);
  }

  /** The first time may have been chance. */
  fail(candidate: Candidate): void {
    candidate.restsUntil = candidate.failures > 0 ? Date.now() + growingPause(candidate.failures + 1) : 0;
    candidate.failures += 1;
  }

  remove(candidate: Candidate): void {
    this.list = this.list.filter((other) => other !== candidate);
  }

  /** Nobody rests for longer than this. */
  shortenRest(seconds: number): void {
    const latest = Date.now() + seconds * 1000;
    for (const candidate of this.list) candidate.restsUntil = Math.min(candidate.restsUntil, latest);
  }

  /** What was before says nothing any more. */
  forgive(): void {
    for (const candidate of this.list) Object.assign(candidate, { failures: 0, restsUntil: 0 });
  }
}

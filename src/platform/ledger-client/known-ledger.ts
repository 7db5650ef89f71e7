/**
 * What is known about the newest ledger, and how old it is.
 */
import { ledgerEpoch, setLedgerTime } from './ledger-clock';
import type { Message } from './pending-requests';
import type { Progress } from './progress';

/** The average fee is calculated from this many ledgers. */
const feeWindow = 10;
/** Ledgers close every few seconds, so one that is older than this is out of date. */
export const staleSeconds = 60;

export class KnownLedger {
  /** The index of the newest ledger, or 0 if none is known. */
  last = 0;
  /** In drops. */
  readonly reserves: { base?: number; owner?: number } = {};
  private fees: number[] = [];
  /** The close time of the newest ledger in the ledger's seconds. Not every node sends it. */
  private time = Number.NaN;
  /** The close time by the clock of this device. The clock may be wrong, because only differences are used. */
  private closedAt = 0;
  private isLate = false;
  /** `true` if the node has told an index that no ledger can have yet. `last` is the highest possible one then. */
  isImpossible = false;
  /** The allowed age of the newest ledger. It is higher if no node has a newer one. */
  private oldestSeconds = staleSeconds;

  constructor(private readonly progress: Progress) {}

  /** `age` is what the node says about the age of the ledger, in seconds. */
  take({ ledger_index, ledger_time, fee_base, reserve_base, reserve_inc }: Message, age = 0): void {
    setLedgerTime(ledger_time);
    const ageByDevice = Date.now() / 1000 - ledgerEpoch - Number(ledger_time);
    if (typeof ledger_index === 'number' && Number.isSafeInteger(ledger_index)) {
      this.last = this.progress.limit(ledger_index, Math.max(ageByDevice || 0, age));
      this.isImpossible = this.last < ledger_index;
    }
    if (typeof fee_base === 'number' && fee_base > 0) this.fees = [...this.fees, fee_base].slice(-feeWindow);
    if (typeof reserve_base === 'number') this.reserves.base = reserve_base;
    if (typeof reserve_inc === 'number') this.reserves.owner = reserve_inc;
    const passed = (Number(ledger_time) - this.time) * 1000;
    this.closedAt = Number.isNaN(passed) ? Date.now() : Math.min(this.closedAt + passed, Date.now());
    this.time = Number(ledger_time);
    this.isLate = Math.min(this.getAge(), ageByDevice) >= staleSeconds;
  }

  setAge(seconds: number): void {
    this.closedAt = Date.now() - seconds * 1000;
    // Some ledgers close rarely. The next one will show whether the node is up to date.
    this.isLate = false;
    this.oldestSeconds = seconds < staleSeconds ? staleSeconds : seconds + staleSeconds;
  }

  /** Returns `true` if there was no new ledger for too long. */
  isStale(): boolean {
    return this.getAge() >= this.oldestSeconds;
  }

  /**
   * Returns `true` if the newest ledger was already old when it arrived, or can't exist yet. What is signed now would
   * expire too early or too late. The clocks of both the node and the device must confirm that it is old, because either
   * may be wrong.
   */
  isBehind(): boolean {
    return this.last > 0 && (this.isLate || this.isImpossible);
  }

  private getAge(): number {
    return (Date.now() - this.closedAt) / 1000;
  }

  /** Returns `true` if everything is known that signing needs. */
  isComplete(): boolean {
    return this.last > 0 && this.fees.length > 0;
  }

  getFee(): { last?: number; avg?: number } {
    const average = this.fees.reduce((sum, fee) => sum + fee, 0) / this.fees.length;
    return { last: this.fees.at(-1), avg: this.fees.length > 0 ? Math.ceil(average) : undefined };
  }
}

/**
 * What nodes have told of the newest ledger, and how old it is.
 */
import { ledgerEpoch, setLedgerTime } from './ledger-clock';
import type { Message } from './pending-requests';

/** Ledgers over which the fee is averaged. */
const feeWindow = 10;
/** Ledgers close every few seconds. */
export const staleSeconds = 60;

export class KnownLedger {
  /** Its index; 0 when none is known. */
  last = 0;
  /** In drops. */
  readonly reserves: { base?: number; owner?: number } = {};
  private fees: number[] = [];
  /** Seconds, as the ledger has it. Not every node tells it. */
  private time = Number.NaN;
  /** When the newest ledger closed, by the clock of this device: only differences count, so it may be wrong. */
  private closedAt = 0;
  private isLate = false;
  /** How old the newest ledger may become. More than usual where nobody has a newer one. */
  private oldestSeconds = staleSeconds;

  take({ ledger_index, ledger_time, fee_base, reserve_base, reserve_inc }: Message): void {
    setLedgerTime(ledger_time);
    if (typeof ledger_index === 'number') this.last = ledger_index;
    if (typeof fee_base === 'number' && fee_base > 0) this.fees = [...this.fees, fee_base].slice(-feeWindow);
    if (typeof reserve_base === 'number') this.reserves.base = reserve_base;
    if (typeof reserve_inc === 'number') this.reserves.owner = reserve_inc;
    const passed = (Number(ledger_time) - this.time) * 1000;
    this.closedAt = Number.isNaN(passed) ? Date.now() : Math.min(this.closedAt + passed, Date.now());
    this.time = Number(ledger_time);
    const ageByDevice = Date.now() / 1000 - ledgerEpoch - this.time;
    this.isLate = Math.min(this.getAge(), ageByDevice) >= staleSeconds;
  }

  setAge(seconds: number): void {
    this.closedAt = Date.now() - seconds * 1000;
    // Some ledgers close seldom. The next one tells whether the node follows them.
    this.isLate = false;
    this.oldestSeconds = seconds < staleSeconds ? staleSeconds : seconds + staleSeconds;
  }

  /** There is no news. */
  isStale(): boolean {
    return this.getAge() >= this.oldestSeconds;
  }

  /**
   * What is signed now may have expired for the rest of the network: the newest ledger was old when the node told of it. The
   * clocks of node and device both say so, as either may be wrong.
   */
  isBehind(): boolean {
    return this.last > 0 && this.isLate;
  }

  private getAge(): number {
    return (Date.now() - this.closedAt) / 1000;
  }

  /** Nothing can be signed without them. */
  isComplete(): boolean {
    return this.last > 0 && this.fees.length > 0;
  }

  getFee(): { last?: number; avg?: number } {
    const average = this.fees.reduce((sum, fee) => sum + fee, 0) / this.fees.length;
    return { last: this.fees.at(-1), avg: this.fees.length > 0 ? Math.ceil(average) : undefined };
  }
}

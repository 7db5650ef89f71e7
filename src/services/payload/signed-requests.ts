/**
 * Remembers which requests were signed, so that none is signed twice, and reports the results until the backend has
 * them. Everything is saved before a transaction is submitted, because the app may end at any moment afterwards. What
 * people have declined is reported in the same way, until they sign after all.
 */
import { EventEmitter } from 'eventemitter3';
import { Endpoints } from '#/base/endpoints';
import { LoggerService } from '#/base/logger';
import { Preferences } from '#/base/preferences';
import { isExpired, NEVER, type Pending, searchResult } from '#/ledger/network/ledger-result';
import { ledgerNow } from '#/platform/ledger-client/ledger-clock';
import { ApiService } from '#/services/api-service';
import { insist } from './insist';
import type { PayloadOrigin } from './origins';
import { isRefusedForGood } from './payload-errors';

/** The report about the signature. */
export interface SignedReport {
  signed_blob: string;
  tx_id?: string;
  signmethod: string;
  signpubkey: string;
  /** The address of the signer if the request has several signers, otherwise empty. */
  multisigned: string;
  environment: { nodeuri: string; nodetype: string };
}

/** The report about the transaction's result. */
export interface DispatchedReport {
  dispatched: { to: string; nodetype: string; result: string };
}

/** The report that the request was declined. */
interface DeclineReport {
  reject: true;
  reject_initiator: 'USER' | 'APP';
  reject_reason?: string;
  origintype: PayloadOrigin;
}

type Report = SignedReport | DispatchedReport;

interface SignedRequest {
  /** Milliseconds since 1970, by the ledger's clock, because the clock of the device may be wrong. */
  signedAt: number;
  origin: PayloadOrigin;
  /** Reports that the backend hasn't received yet. */
  reports: Report[];
  pending?: Pending;
  /** `true` while no node is known to have the transaction. The reports wait until then. */
  isHeld?: boolean;
  /** `true` if the request may be signed again, because a node has refused the transaction. */
  isWithdrawn?: boolean;
}

type Entry = [id: string, SignedRequest];

/** The time after which every request has expired, in milliseconds. */
const LIFETIME_MS = 30 * 24 * 60 * 60 * 1000;

const logger = LoggerService.createLogger('SignedRequests');

/** For changes after the submission, when people must learn the result anyway. The next start finds it out again. */
const notSaved = (failure: unknown) => logger.warn('A change could not be saved', failure);

interface Events {
  /** A request is open again, or no longer open, without people having done anything at that moment. */
  change: [];
}

class Memory extends EventEmitter<Events> {
  /** A request may have been withdrawn several times, and signed again after that. */
  private requests: Entry[] = [];
  /** The requests whose reports are being sent. */
  private readonly delivering = new Set<SignedRequest>();
  /** The declines that the backend doesn't know yet, by the id of the request. */
  private declines = new Map<string, DeclineReport>();
  /** The last attempt to report each decline. The backend may still accept it. */
  private readonly declining = new Map<string, Promise<unknown>>();
  /** The ids of requests that are being signed. An earlier decline isn't reported meanwhile. */
  readonly underWay = new Set<string>();

  /** Continues with what was unfinished when the app ended. */
  async initialize(): Promise<void> {
    this.requests = JSON.parse((await Preferences.get('SIGNED_REQUESTS')) ?? '[]');
    this.declines = new Map(JSON.parse((await Preferences.get('DECLINED_REQUESTS')) ?? '[]'));
    for (const [id, report] of this.declines) void this.deliverDecline(id, report);
    for (const [id, request] of this.requests) {
      if (request.isWithdrawn) continue;
      if (!request.isHeld) void this.deliver(id, request);
      void this.lookUp(id);
    }
  }

  private find(id: string): SignedRequest | undefined {
    return this.requests.find(([known, { isWithdrawn }]) => known === id && !isWithdrawn)?.[1];
  }

  has(id: string): boolean {
    return this.find(id) !== undefined;
  }

  /** `true` if people have signed or declined the request, even if the backend doesn't know it yet. */
  isAnswered(id: string): boolean {
    return this.has(id) || this.declines.has(id);
  }

  /**
   * Saves a report, and sends it until the backend has it. Resolves when it is saved. With `pending`, the report waits
   * until the transaction was submitted: the caller must then call `release` or `withdraw`. The result is reported by
   * the caller, or by `lookUp`.
   */
  async report(id: string, origin: PayloadOrigin, report: Report, pending?: Pending): Promise<void> {
    let request = this.find(id);
    if (!request) {
      request = { signedAt: ledgerNow(), origin, reports: [] };
      this.requests.push([id, request]);
    }
    // People have signed after all.
    this.declines.delete(id);
    request.reports.push(report);
    request.pending = pending;
    request.isHeld = pending !== undefined;
    this.forgetOld();
    await this.save();
    if (!request.isHeld) void this.deliver(id, request);
  }

  /**
   * Sends the waiting reports, because a node may have the transaction. Other devices with the same request learn of
   * the signature before the next ledger closes.
   */
  async release(id: string): Promise<void> {
    const request = this.find(id);
    if (!request?.isHeld) return;
    request.isHeld = false;
    await this.save().then(() => void this.deliver(id, request), notSaved);
  }

  /**
   * Forgets a signature that no ledger will ever accept, so that the request can be signed again. Does nothing if the
   * backend was told already.
   */
  async withdraw(id: string): Promise<void> {
    const request = this.find(id);
    if (!request?.isHeld) return;
    request.isWithdrawn = true;
    await this.save().catch(notSaved);
  }

  /**
   * Call it before a request is signed again. A node may have refused a transaction and still have submitted it later.
   * If the ledger has it, the request counts as signed, the result is reported, and this resolves to `true`. Resolves to
   * `undefined` if a ledger may still include it.
   */
  async restore(id: string): Promise<boolean | undefined> {
    // The backend may still accept a decline. Then the request can't be signed any more.
    await this.declining.get(id)?.catch(() => {});
    let isCertain = true;
    for (const [known, request] of this.requests) {
      if (known !== id || !request.isWithdrawn || !request.pending) continue;
      // Many nodes only know the latest ledgers, so they never say for certain that an old one doesn't have it. This is
      // asked before the search, which then includes the last ledger.
      const isOver = await isExpired(request.pending);
      const result = await searchResult(request.pending);
      if (!result && !isOver) isCertain = false;
      if (!result || result === NEVER) continue;
      // Another call may have found it meanwhile.
      if (!request.isWithdrawn) return true;
      request.isWithdrawn = false;
      await this.release(id);
      void this.lookUp(id);
      return true;
    }
    return isCertain ? false : undefined;
  }

  /** Reports that the request was declined, until the backend knows it or people sign after all. Never fails. */
  async decline(id: string, report: DeclineReport): Promise<void> {
    if (this.declines.has(id)) return;
    this.declines.set(id, report);
    this.save().catch(notSaved);
    await this.deliverDecline(id, report);
  }

  private async deliverDecline(id: string, report: DeclineReport): Promise<void> {
    let attempts = 0;
    await insist(async () => {
      attempts += 1;
      // A node may have refused a payment, and still have submitted it later.
      const isPaid = await this.restore(id);
      if (this.has(id) || this.declines.get(id) !== report) return {};
      if (isPaid === undefined || this.underWay.has(id)) return undefined;
      const attempt = this.send(id, report);
      this.declining.set(id, attempt);
      return attempt;
    });
    if (this.declines.get(id) === report) this.declines.delete(id);
    await this.save().catch(notSaved);
    if (attempts > 1) this.emit('change');
  }

  /** Keeps requests that still have something to report. */
  private forgetOld(): void {
    this.requests = this.requests.filter(([, { signedAt, reports, pending, isWithdrawn }]) => {
      const hasNews = !isWithdrawn && (reports.length > 0 || pending);
      return hasNews || ledgerNow() - signedAt <= LIFETIME_MS;
    });
  }

  /** Searches for the transaction until its result is certain, and reports the result. */
  async lookUp(id: string): Promise<void> {
    const request = this.find(id);
    if (!request?.pending) return;
    const { pending, origin } = request;
    const { to, nodetype } = pending;
    const result = await insist(() => searchResult(pending), pending.hash);
    if (result === NEVER) {
      await insist(() => this.restore(id));
      if (this.find(id) !== request) {
        // The ledger has the transaction that people had signed before this one.
        request.isWithdrawn = true;
        await this.save().catch(notSaved);
        return;
      }
      // No node has got the transaction, and the backend wasn't told, so it can be withdrawn.
      if (request.isHeld) {
        await this.withdraw(id);
        this.emit('change');
        return;
      }
    }
    await this.report(id, origin, { dispatched: { to, nodetype, result } });
  }

  /** Sends the reports in order, because the backend refuses a result before the signature. */
  private async deliver(id: string, request: SignedRequest): Promise<void> {
    if (this.delivering.has(request)) return;
    this.delivering.add(request);
    for (let report = request.reports[0]; report; report = request.reports[0]) {
      const body = { ...report, permission: { push: true, days: 365 }, origintype: request.origin };
      await insist(() => this.send(id, body));
      request.reports.shift();
      await this.save();
    }
    this.delivering.delete(request);
  }

  /** Resolves when the backend has the report, or has refused it for good. */
  private async send(id: string, report: object): Promise<object> {
    try {
      return await ApiService.fetch(Endpoints.Payload, 'PATCH', { uuid: id }, report);
    } catch (failure) {
      if (!isRefusedForGood(failure)) throw failure;
      return {};
    }
  }

  /** Both leave in one write, so that no request is stored as declined and signed. */
  private async save(): Promise<void> {
    const declines = Preferences.set('DECLINED_REQUESTS', JSON.stringify([...this.declines]));
    await Promise.all([declines, Preferences.set('SIGNED_REQUESTS', JSON.stringify(this.requests))]);
  }
}

export const SignedRequests = new Memory();

/**
 * Remembers what was signed for others: no request is signed twice, and in the end everybody hears what became of theirs.
 * It is on the disk before a transaction leaves, as the app may end at any moment after that.
 */
import { Endpoints } from '#/base/endpoints';
import { LoggerService } from '#/base/logger';
import { Preferences } from '#/base/preferences';
import { recordOf, textOf } from '#/base/unknown';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf } from '#/ledger/network/reply';
import { growingPause } from '#/platform/growing-pause';
import { ledgerNow } from '#/platform/ledger-client/ledger-clock';
import { ApiService } from '#/services/api-service';
import type { PayloadOrigin } from './origins';
import { isRefusedForGood } from './payload-errors';

/** What the app reports once a request was signed. */
export interface SignedReport {
  signed_blob: string;
  tx_id: string;
  signmethod: string;
  signpubkey: string;
  /** The signer of a multi-signed request, else empty. */
  multisigned: string;
  environment: { nodeuri: string; nodetype: string };
}

/** What it reports once the transaction has a result. */
export interface DispatchedReport {
  dispatched: { to: string; nodetype: string; result: string };
}

type Report = SignedReport | DispatchedReport;

/** A transaction without a result so far. */
export interface Pending {
  hash: string;
  /** Only these ledgers can have it, and those between them. */
  firstLedger: number;
  lastLedger: number;
  /** The node that it goes to, and the key of its network. */
  to: string;
  nodetype: string;
}

interface SignedRequest {
  /** Milliseconds since 1970, as the ledger counts them: the device's clock may be set at any time. */
  signedAt: number;
  origin: PayloadOrigin;
  /** Those that the backend doesn't have yet. */
  reports: Report[];
  pending?: Pending;
  /** As far as is known, no node has taken the pending transaction. Its reports wait. */
  isHeld?: boolean;
}

/** By then a request has expired. */
const LIFETIME_MS = 30 * 24 * 60 * 60 * 1000;
/** Nodes search no more ledgers at once. */
const WIDEST_RANGE = 1000;
const LONGEST_PAUSE_SECONDS = 60 * 60;

/** The result of what no ledger has taken in time. */
const NEVER = 'tefMAX_LEDGER';

const logger = LoggerService.createLogger('SignedRequests');

class Memory {
  /** By id. */
  private requests = new Map<string, SignedRequest>();
  /** By id, what was taken back since the start. */
  private readonly withdrawn = new Map<string, SignedRequest[]>();
  /** Ids whose reports are on their way. */
  private readonly delivering = new Set<string>();

  /** Goes on where the app has ended. */
  async initialize(): Promise<void> {
    const kept: [string, SignedRequest][] = JSON.parse((await Preferences.get('SIGNED_REQUESTS')) ?? '[]');
    this.requests = new Map(kept);
    for (const [id, request] of this.requests) {
      if (!request.isHeld) void this.deliver(id, request);
      void this.lookUp(id);
    }
  }

  has(id: string): boolean {
    return this.requests.has(id);
  }

  /**
   * Tells the backend until it knows. Once this settles, the disk has it. Of a pending transaction nobody hears until it has
   * left: whoever submits it calls `release` or `withdraw`, and reports its result, or leaves that to `lookUp`.
   */
  async report(id: string, origin: PayloadOrigin, report: Report, pending?: Pending): Promise<void> {
    const request = this.requests.get(id) ?? { signedAt: ledgerNow(), origin, reports: [] };
    request.reports.push(report);
    request.pending = pending;
    request.isHeld = pending !== undefined;
    this.requests.set(id, request);
    this.forgetOld();
    await this.save();
    if (!request.isHeld) void this.deliver(id, request);
  }

  /** Somebody may have the transaction. Another device that has the request hears of the signature before a ledger closes. */
  async release(id: string): Promise<void> {
    const request = this.requests.get(id);
    if (!request?.isHeld) return;
    request.isHeld = false;
    await this.save();
    void this.deliver(id, request);
  }

  /** No ledger ever takes it: the request may be signed again. Too late once whoever asked was told. */
  async withdraw(id: string): Promise<void> {
    const request = this.requests.get(id);
    if (!request?.isHeld) return;
    this.requests.delete(id);
    this.withdrawn.set(id, [...(this.withdrawn.get(id) ?? []), request]);
    await this.save();
  }

  /**
   * Before a request is signed again: whether the ledger has what was taken back. A node may keep what it refuses, and submit
   * it later. Then the request counts as signed, and whoever asked hears of it.
   */
  async restore(id: string): Promise<boolean> {
    for (const request of this.withdrawn.get(id) ?? []) {
      const result = request.pending && (await resultOf(request.pending));
      if (!result || result === NEVER) continue;
      this.requests.set(id, request);
      await this.release(id);
      void this.lookUp(id);
      return true;
    }
    return false;
  }

  /** What somebody still waits to hear stays for as long as that takes. */
  private forgetOld(): void {
    for (const [id, { signedAt, reports, pending }] of this.requests) {
      const isTold = reports.length === 0 && !pending;
      if (isTold && ledgerNow() - signedAt > LIFETIME_MS) this.requests.delete(id);
    }
  }

  /** Looks for the pending transaction until its result is certain, and reports that. */
  async lookUp(id: string): Promise<void> {
    const { pending, origin } = this.requests.get(id) ?? {};
    if (!pending || !origin) return;
    const { to, nodetype } = pending;
    const result = await insist(() => resultOf(pending));
    // Nobody has submitted it in time, nor heard of it.
    if (result === NEVER && this.requests.get(id)?.isHeld) return this.withdraw(id);
    await this.report(id, origin, { dispatched: { to, nodetype, result } });
  }

  /** One report after the other: the backend takes no result before the signature. */
  private async deliver(id: string, request: SignedRequest): Promise<void> {
    if (this.delivering.has(id)) return;
    this.delivering.add(id);
    for (let report = request.reports[0]; report; report = request.reports[0]) {
      const body = { ...report, permission: { push: true, days: 365 }, origintype: request.origin };
      const send = () => ApiService.fetch(Endpoints.Payload, 'PATCH', { uuid: id }, body);
      await insist(() =>
        send().catch((failure: unknown) => {
          if (!isRefusedForGood(failure)) throw failure;
          return {};
        }),
      );
      request.reports.shift();
      await this.save();
    }
    this.delivering.delete(id);
  }

  private save(): Promise<void> {
    return Preferences.set('SIGNED_REQUESTS', JSON.stringify([...this.requests]));
  }
}

/** Nothing while it isn't certain. */
async function resultOf(pending: Pending): Promise<string | undefined> {
  const { hash, lastLedger, nodetype } = pending;
  while (pending.firstLedger <= lastLedger) {
    const { firstLedger: min_ledger } = pending;
    const max_ledger = Math.min(min_ledger + WIDEST_RANGE, lastLedger);
    const question = { command: 'tx', transaction: hash, binary: false, min_ledger, max_ledger };
    const reply = await NetworkService.sendTo(nodetype, question);
    if (reply.validated === true) return textOf(recordOf(reply.meta).TransactionResult);
    if (errorOf(reply) !== 'txnNotFound' || reply.searched_all !== true) return undefined;
    // These have closed without it, and the node knows them.
    pending.firstLedger = max_ledger + 1;
  }
  return NEVER;
}

/** Tries until there is a result. The pauses grow, and a new connection to a node ends them. */
async function insist<Result>(attempt: () => Promise<Result | undefined>): Promise<Result> {
  for (let failures = 1; ; failures += 1) {
    try {
      const result = await attempt();
      if (result !== undefined) return result;
    } catch (failure) {
      logger.warn('Trying again later', failure);
    }
    await rest(growingPause(failures, LONGEST_PAUSE_SECONDS));
  }
}

function rest(milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      NetworkService.off('connect', end);
      resolve();
    };
    const timer = setTimeout(end, milliseconds);
    NetworkService.on('connect', end);
  });
}

export const SignedRequests = new Memory();

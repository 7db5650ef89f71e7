/**
 * Asks the ledger for ways to pay an amount. A new search ends the one before.
 *
 * ```ts
 * const finding = new LedgerPathFinding();
 * const alternatives = await finding.request(amount, payer, recipient);
 * finding.on('expire', () => {}); // the alternatives are too old to be used
 * finding.close(); // rejects a running search with "CANCELED"
 * ```
 */
import { EventEmitter } from 'eventemitter3';
import { randomUUID } from '#/base/random';
import { isRecord, recordsOf } from '#/base/unknown';
import { type AmountValue, writeAmount } from '#/ledger/model/fields/amount';
import type { Message } from '#/platform/ledger-client';
import { NetworkService } from './network-service';
import { NodeRefusal } from './node-refusal';
import { errorOf } from './reply';

interface Alternative {
  /** Drops, or an amount of a token. If the payer is its issuer, tokens of several issuers are spent, or his own. */
  source_amount: unknown;
  paths_computed: unknown[];
}

/** Milliseconds that a search may take, and the extra time if nothing was found until then. */
const LONGEST_SEARCH = 7000;
const GRACE = 20_000;
/** Seconds to wait for the node's first answer. */
const timeoutSeconds = 20;
/** Milliseconds for which the result is valid. */
const LIFETIME = 60_000;

/** Returns the issuers whose tokens are spent. A path begins with one of them, unless the payer issues the token. */
export function issuersInPaths(paths: unknown[]): string[] {
  const firstSteps = paths.flatMap((path) => recordsOf(path).slice(0, 1));
  const issuers = firstSteps.flatMap(({ type, account }) => (type === 1 && typeof account === 'string' ? account : []));
  return [...new Set(issuers)];
}

/**
 * Nodes name the payer as the issuer of what is spent, which means any issuer. The payment that people sign should name
 * the real one.
 */
function withIssuer(spent: unknown, paths: unknown[]): unknown {
  const [issuer, another] = issuersInPaths(paths);
  return isRecord(spent) && issuer && !another ? { ...spent, issuer } : spent;
}

export class LedgerPathFinding extends EventEmitter<{ expire: [] }> {
  /** If this is `false`, the search doesn't get any extra time, because people can pay in another way. */
  isPatient = true;
  private requestId?: string;
  /** The key is the code of what the payer would spend. Several issuers may have a token with the same code. */
  private readonly paymentOptions = new Map<string, Alternative[]>();
  private pending?: { resolve: (alternatives: Alternative[]) => void; reject: (reason: Error) => void };
  private timer?: ReturnType<typeof setTimeout>;
  private isLate = false;
  private repeat = () => {};

  async request(amount: AmountValue, source_account: string, destination_account: string): Promise<Alternative[]> {
    this.close();
    const id = randomUUID();
    this.requestId = id;
    const destination_amount = writeAmount(amount);
    const search = { source_account, destination_account, destination_amount };
    const isWanted = () => this.requestId === id;
    let isComplete = false;
    const question = { id, command: 'path_find', subcommand: 'create', ...search };
    const reply = await NetworkService.ask(question, () => false, { timeoutSeconds }).catch((failure) => {
      if (!(failure instanceof NodeRefusal) || !isWanted()) throw failure;
      // Some nodes send no updates. Their only answer is complete.
      isComplete = true;
      // The node may work on it for long. A second search beside it would take even longer.
      const sending = { timeoutSeconds, mayRepeat: () => false };
      return NetworkService.ask({ command: 'ripple_path_find', ...search }, isWanted, sending);
    });
    if (!isWanted()) throw new Error('Request has been canceled and invalidated');
    // This error means that one of the accounts doesn't exist, so there is no way to pay.
    if (errorOf(reply)) return [];
    this.store(reply.alternatives);

    return new Promise((resolve, reject) => {
      this.pending = { resolve, reject };
      if (isComplete) return this.resolve();
      NetworkService.onEvent('path', this.onPath);
      // Each new connection may lead to another node, which doesn't know of the search.
      this.repeat = () => void NetworkService.send(question).then(this.onPath, () => {});
      NetworkService.on('connect', this.repeat);
      this.timer = setTimeout(this.endSearch, LONGEST_SEARCH);
    });
  }

  private readonly onPath = ({ id, alternatives, full_reply }: Message): void => {
    if (id !== this.requestId || !Array.isArray(alternatives)) return;
    this.store(alternatives);
    if (full_reply === true || (this.isLate && alternatives.length > 0)) this.resolve();
  };

  private readonly endSearch = (): void => {
    this.isLate = true;
    if (this.paymentOptions.size > 0 || !this.isPatient) this.resolve();
    else this.timer = setTimeout(this.resolve, GRACE);
  };

  private store(alternatives: unknown): void {
    const ways = new Map<string, Alternative[]>();
    for (const { source_amount, paths_computed } of recordsOf(alternatives)) {
      const paths = Array.isArray(paths_computed) ? paths_computed : [];
      const code = isRecord(source_amount) ? String(source_amount.currency) : 'native';
      const way = { source_amount: withIssuer(source_amount, paths), paths_computed: paths };
      ways.set(code, [...(ways.get(code) ?? []), way]);
    }
    for (const [code, found] of ways) this.paymentOptions.set(code, found);
  }

  private readonly resolve = (): void => {
    const { pending } = this;
    const found = [...this.paymentOptions.values()].flat();
    this.pending = undefined;
    this.close();
    this.timer = setTimeout(() => this.emit('expire'), LIFETIME);
    pending?.resolve(found);
  };

  close(): void {
    clearTimeout(this.timer);
    this.isLate = false;
    this.paymentOptions.clear();
    NetworkService.offEvent('path', this.onPath);
    NetworkService.off('connect', this.repeat);
    this.pending?.reject(new Error('CANCELED'));
    this.pending = undefined;
    if (!this.requestId) return;
    const id = this.requestId;
    this.requestId = undefined;
    // If this request is lost, the node ends the search by itself.
    NetworkService.send({ id, command: 'path_find', subcommand: 'close' }).catch(() => undefined);
  }
}

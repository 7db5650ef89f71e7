/**
 * Holds the events of one account on one network, and decides when to load more. It doesn't depend on any screen.
 *
 * Each source is only loaded once at a time. If it is requested again meanwhile, it is loaded once more afterwards.
 * Answers that arrive after a change of the account or the network are ignored.
 */
import EventEmitter from 'eventemitter3';
import { LoggerService } from '#/base/logger';
import { oneAtATime } from '#/base/one-at-a-time';
import { recordOf, recordsOf, textOf } from '#/base/unknown';
import { needed } from '#/base/within';
import { TransactionFactory } from '#/ledger/model/factory';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { PAGE } from '#/ledger/network/pages';
import type { Reply } from '#/ledger/network/reply';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { type AccountName, isAnswer } from '#/services/resolver-service';
import { type HistoryEntry, isBlocked, isShown } from './hidden-transactions';
import { loadOpenObjects } from './open-objects';

export const EventSegments = { ALL: 'ALL', PLANNED: 'PLANNED', REQUESTS: 'REQUESTS' } as const;
export type EventSegments = (typeof EventSegments)[keyof typeof EventSegments];

/** "top" is the first page of the history, "page" is the next one. */
export type EventSources = 'top' | 'page' | 'objects' | 'requests' | 'offers';

const sourcesOf: Record<EventSegments, EventSources[]> = {
  ALL: ['top', 'requests'],
  PLANNED: ['objects'],
  REQUESTS: ['requests', 'offers'],
};

const PAGE_SIZE = 15;
/**
 * The number of pages that load by themselves if few of their transactions are shown. After that, people must ask for
 * more.
 */
const MOST_IN_ROW = 5;
/** The most transactions in the list. Older ones aren't loaded. */
const MOST_TRANSACTIONS = 1000;
/** The most hashes that are remembered, including those of hidden transactions. */
const MOST_HASHES = 5000;
/**
 * The milliseconds for each transaction in which the backend can say whether its sender is blocked. If the backend is
 * quick enough, people never see these payments. A short page waits as long as one of `PAGE_SIZE`.
 */
const GRACE_MS = 20;

interface Events {
  change: [];
  /** This source couldn't be loaded, and the current list needs it. */
  failure: [source: EventSources];
}

const emptyHistory = () => ({
  items: [] as BaseTransaction[],
  /** The hashes of all transactions so far, including hidden ones. */
  seen: new Set<string>(),
  /**
   * `true` after the first page has arrived. `marker` then leads to the next page. If it is `undefined`, the first page
   * comes next again.
   */
  isBegun: false,
  marker: undefined as unknown,
  /**
   * `true` while the history is read from its first page again: a node has refused a marker, or may know older
   * transactions. The first pages then contain only known transactions.
   */
  isRepeated: false,
  isEnded: false,
  /** `true` after a failure, until people try again. */
  isStopped: false,
});

export class EventFeed extends EventEmitter<Events> {
  segment: EventSegments = EventSegments.ALL;
  history = emptyHistory();
  /** `objects`, `offers` and `requests` are `undefined` until they are loaded. */
  objects?: BaseLedgerObject[];
  offers?: BaseLedgerObject[];
  requests?: Payload[];
  /** The names that were looked up for rows, so that a row is complete at once when it comes back into view. */
  names = new Map<string, AccountName>();
  /**
   * Returns `true` if people need more transactions than these, for example because a search hasn't found anything yet.
   */
  needsMore: (transactions: BaseTransaction[]) => boolean = () => false;

  private address?: string;
  /** Identifies the account and the network. */
  private key = '';
  private isEndReached = false;
  /**
   * The number of pages that have loaded by themselves since there was enough to show, or since people asked for more.
   */
  private pagesInRow = 0;
  /** Payments whose sender may be blocked, because the backend couldn't be asked. By hash. */
  private readonly unjudged = new Map<string, HistoryEntry>();
  private isVisible = true;
  /** `true` if something must be loaded when people look at the list again. */
  private isDue = false;
  /** Updates the number of requests on the tab. */
  private readonly ping = oneAtATime(() => BackendService.ping());
  /**
   * The sources that are loading. A change of the account or the network replaces the whole set. By this, each request
   * knows whether its answer is still needed.
   */
  private running = new Set<EventSources>();
  private again = new Set<EventSources>();
  /** The sources whose last attempt has failed. */
  private readonly missing = new Set<EventSources>();
  private readonly logger = LoggerService.createLogger('Events');

  /** Switches to another account or network. Requests belong to the user, so they stay. */
  follow(address: string | undefined, network: string): void {
    const key = `${network}.${address}`;
    if (key === this.key) return;
    this.key = key;
    this.address = address;
    this.restart();
  }

  /**
   * Loads everything again, for example after a change of what is hidden. If people don't look at the list, this waits.
   */
  restart(): void {
    this.forget();
    this.isDue = true;
    this.refreshIfDue();
  }

  appear(): void {
    this.isVisible = true;
    if (this.isDue) void this.refresh();
    else this.loadPageIfWanted();
  }

  disappear(): void {
    this.isVisible = false;
  }

  /**
   * Call this when transactions may have been missed. The node may now also know older ones, so a history that has
   * ended is continued.
   */
  catchUp(): void {
    const { history } = this;
    const isFull = history.items.length >= MOST_TRANSACTIONS;
    if (history.seen.size > 0 && history.isEnded && !isFull) {
      this.history = { ...history, isEnded: false, marker: undefined, isRepeated: true };
    }
    this.isDue = true;
    this.refreshIfDue();
  }

  /** Loads what is missing, but only while people look at the list. */
  refreshIfDue(): void {
    if (this.isVisible && this.isDue) void this.refresh();
  }

  private forget(): void {
    this.history = emptyHistory();
    this.objects = undefined;
    this.offers = undefined;
    this.isEndReached = false;
    this.pagesInRow = 0;
    this.unjudged.clear();
    this.running = new Set();
    this.again = new Set();
    this.missing.clear();
    this.emit('change');
  }

  /** Call this when the user has changed the name of somebody. */
  forgetNames(): void {
    this.names = new Map();
    this.emit('change');
  }

  show(segment: EventSegments): void {
    if (segment === this.segment) return;
    this.segment = segment;
    this.emit('change');
    void this.refresh();
  }

  /** Call this when a request has arrived or was answered. Loads only the requests. */
  refreshRequests(): void {
    void this.ping();
    if (this.segment !== 'PLANNED') void this.load('requests');
  }

  /** Call this when something may have changed. If people don't look at the list, it is loaded later. */
  async refresh(): Promise<void> {
    void this.ping();
    this.isDue = !this.isVisible;
    if (this.isDue) return;
    this.history.isStopped = false;
    void this.judge([...this.unjudged.values()]).then(this.drop);
    const answers = [...this.names].filter(([, name]) => isAnswer(name));
    if (answers.length < this.names.size) this.names = new Map(answers);
    await Promise.all(sourcesOf[this.segment].map((source) => this.load(source)));
  }

  reachEnd(): void {
    this.isEndReached = true;
    this.history.isStopped = false;
    this.loadPageIfWanted();
  }

  /** Loads further pages after a pause, because people have asked for them. */
  goOn(): void {
    this.pagesInRow = 0;
    this.loadPageIfWanted();
  }

  /** `true` if there are further pages that wait for `goOn`. */
  get isPaused(): boolean {
    return this.hasRest && this.pagesInRow >= MOST_IN_ROW && !this.running.has('page');
  }

  /** `true` while people wait for something: for further events, or for the first ones of an empty list. */
  get isLoading(): boolean {
    const { items, isEnded, isStopped } = this.history;
    const isComing = (source: 'objects' | 'requests' | 'offers') => this.running.has(source) && !this[source];
    if (this.segment === 'PLANNED') return isComing('objects');
    if (this.segment === 'REQUESTS') return isComing('requests') || isComing('offers');
    return this.running.has('page') || (items.length === 0 && !isEnded && !isStopped && !this.isPaused);
  }

  /** The sources without which the current list is incomplete. Requests are only an extra in the list of all events. */
  private get essential(): EventSources[] {
    return this.segment === 'ALL' ? ['top', 'page'] : sourcesOf[this.segment];
  }

  /** A source of the current list that couldn't be loaded. */
  get lack(): EventSources | undefined {
    return this.essential.find((source) => this.missing.has(source));
  }

  /** `true` if the current list has further pages of the history. */
  private get hasRest(): boolean {
    const { isBegun, isEnded, isStopped } = this.history;
    return this.segment === 'ALL' && isBegun && !isEnded && !isStopped;
  }

  /** `true` if further pages load by themselves when they are needed. */
  get hasMore(): boolean {
    return this.hasRest && !this.isPaused;
  }

  loadPageIfWanted(): void {
    const { items } = this.history;
    const isWanted = items.length < PAGE_SIZE || this.isEndReached || this.needsMore(items);
    if (!isWanted) this.pagesInRow = 0;
    else if (this.hasMore && this.isVisible) void this.load('page');
  }

  private async load(source: EventSources): Promise<void> {
    if (!this.address && source !== 'requests') return;
    const { running } = this;
    if (running.has(source)) {
      if (source !== 'page') this.again.add(source);
      return;
    }
    running.add(source);
    this.missing.delete(source);
    this.emit('change');
    const isWanted = () => running === this.running;
    let isLate = false;
    const shown = this.ask(source, this.address ?? '').then((take) => {
      if (!isWanted()) return;
      take();
      if (isLate) this.recover(source);
    });
    try {
      await needed(shown);
    } catch (failure) {
      isLate = true;
      if (isWanted()) this.failed(source, failure);
    }
    running.delete(source);
    if (!isWanted()) return;
    this.emit('change');
    if (this.again.delete(source)) await this.load(source);
    else this.loadPageIfWanted();
  }

  private failed(source: EventSources, failure: unknown): void {
    this.logger.error(source, failure);
    if (source === 'page' && failure instanceof NodeRefusal && this.history.marker !== undefined) {
      // Only the node that has sent a marker accepts it, and the app may use another node by now.
      const { isRepeated } = this.history;
      this.history = { ...this.history, marker: undefined, isRepeated: true };
      if (!isRepeated) return;
    }
    this.missing.add(source);
    // Requests come from the backend, so a new connection to a node doesn't help.
    if (source !== 'requests') this.isDue = true;
    if (source === 'top' || source === 'page') this.history.isStopped = true;
    if (this.isVisible && this.essential.includes(source)) this.emit('failure', source);
  }

  /** Called when an answer has come after all. */
  private recover(source: EventSources): void {
    this.missing.delete(source);
    this.history.isStopped = this.missing.has('top') || this.missing.has('page');
    this.emit('change');
  }

  /** Resolves to a function that stores the answer. */
  private async ask(source: EventSources, address: string): Promise<() => void> {
    switch (source) {
      case 'requests': {
        const requests = await BackendService.getPendingPayloads();
        return () => Object.assign(this, { requests });
      }
      case 'offers': {
        const offers = await BackendService.getNFTOffered(address);
        return () => Object.assign(this, { offers });
      }
      case 'objects': {
        const objects = await loadOpenObjects(address);
        return () => Object.assign(this, { objects });
      }
      default:
        return this.askHistory(source, address);
    }
  }

  private async askHistory(source: 'top' | 'page', address: string): Promise<() => void> {
    const asked = source === 'page' ? this.history.marker : undefined;
    const limit = source === 'page' ? this.nextPageSize : PAGE_SIZE;
    const { error, transactions, marker } = await askPage(address, asked, limit);
    if (error) return () => Object.assign(this, { history: { ...emptyHistory(), isEnded: true } });
    if (!Array.isArray(transactions)) throw new Error('The node told no transactions.');

    const entries = recordsOf(transactions);
    const blocked = new Set<string>();
    const candidates = entries.filter(isShown);
    const search = this.judge(candidates, blocked);
    const grace = GRACE_MS * Math.max(candidates.length, PAGE_SIZE);
    await Promise.race([search, new Promise((resolve) => setTimeout(resolve, grace))]);
    const shown = candidates.filter((entry) => !blocked.has(hashOf(entry)));
    const items = shown.map((entry) => TransactionFactory.fromLedger(entry));
    const hashes = entries.map(hashOf);
    // A page may be short or empty. Only the marker tells whether there are more.
    const isLast = isEnd(marker, asked);
    return () => {
      if (source === 'page') this.append(items, hashes, asked, marker, isLast);
      else this.putInFront(items, hashes, marker, isLast);
      void search.then(this.drop);
    };
  }

  /** The number of transactions that will probably fill a screen. If many were hidden so far, more are needed. */
  private get nextPageSize(): number {
    const { isRepeated, items, seen } = this.history;
    if (isRepeated || this.needsMore(items)) return PAGE;
    return Math.min(Math.ceil((PAGE_SIZE * seen.size) / Math.max(items.length, 1)), PAGE);
  }

  /**
   * Resolves to the hashes of payments from blocked senders. If the backend doesn't answer, the next refresh asks
   * again.
   */
  private async judge(entries: HistoryEntry[], blocked = new Set<string>()): Promise<Set<string>> {
    const { address = '', running } = this;
    await Promise.all(
      entries.map(async (entry) => {
        const verdict = await isBlocked(entry, address);
        if (verdict) blocked.add(hashOf(entry));
        // People may have chosen meanwhile to see these payments.
        if (running !== this.running) return;
        if (verdict === undefined) this.unjudged.set(hashOf(entry), entry);
        else this.unjudged.delete(hashOf(entry));
      }),
    );
    return running === this.running ? blocked : new Set();
  }

  private readonly drop = (hashes: Set<string>): void => {
    const items = this.history.items.filter(({ hash }) => !hashes.has(hash ?? ''));
    if (items.length === this.history.items.length) return;
    this.history = { ...this.history, items };
    this.emit('change');
    this.loadPageIfWanted();
  };

  private append(items: BaseTransaction[], hashes: string[], asked: unknown, marker: unknown, isLast: boolean): void {
    const { history } = this;
    // The history has started again meanwhile.
    if (history.marker !== asked) return;
    const added = items.filter(({ hash }) => !history.seen.has(hash ?? ''));
    const isKnown = history.isRepeated && hashes.every((hash) => history.seen.has(hash));
    if (!isKnown) this.pagesInRow += 1;
    // If nothing was added, people are still at the end of the list. The list doesn't report this again, so the next
    // page must load by itself.
    if (added.length > 0) this.isEndReached = false;
    this.history = {
      ...history,
      items: inOrder([...history.items, ...added]),
      isRepeated: isKnown,
      seen: new Set([...history.seen, ...hashes]),
      marker,
      isEnded: isLast || history.items.length + added.length >= MOST_TRANSACTIONS,
    };
  }

  /**
   * Adds only new transactions, so that people don't lose their place in the list. If there is a gap between new and
   * old ones, the list starts again.
   */
  private putInFront(items: BaseTransaction[], hashes: string[], marker: unknown, isLast: boolean): void {
    const { history } = this;
    // An account never loses its history, but some nodes only know the last hours of it.
    if (hashes.length === 0 && history.seen.size > 0) return;
    const isConnected = hashes.some((hash) => history.seen.has(hash));
    if (!isConnected) {
      this.pagesInRow = 0;
      this.history = {
        ...emptyHistory(),
        items: inOrder(items),
        seen: new Set(hashes),
        isBegun: true,
        marker,
        isEnded: isLast,
      };
      return;
    }
    const added = items.filter(({ hash }) => !history.seen.has(hash ?? ''));
    if (added.length === 0 && hashes.every((hash) => history.seen.has(hash))) return;
    const all = inOrder([...added, ...history.items]);
    this.history = {
      ...history,
      items: all.slice(0, MOST_TRANSACTIONS),
      seen: new Set([...hashes, ...history.seen].slice(0, MOST_HASHES)),
      isEnded: history.isEnded || all.length > MOST_TRANSACTIONS,
    };
  }
}

const isEnd = (marker: unknown, asked: unknown) =>
  marker === undefined || JSON.stringify(marker) === JSON.stringify(asked);

/** Skips empty pages. */
async function askPage(address: string, asked: unknown, limit: number): Promise<Reply> {
  const reply = await LedgerService.getTransactions(address, asked, limit);
  const isEmpty = Array.isArray(reply.transactions) && reply.transactions.length === 0;
  return isEmpty && !isEnd(reply.marker, asked) ? askPage(address, reply.marker, limit) : reply;
}

/** Returns the newest transaction first. Inside a page, nodes don't promise any order. */
function inOrder(items: BaseTransaction[]): BaseTransaction[] {
  const places = items.map((item) => ({ item, ledger: item.LedgerIndex ?? 0, index: item.TransactionIndex ?? 0 }));
  return places.sort((a, b) => b.ledger - a.ledger || b.index - a.index).map(({ item }) => item);
}

const hashOf = ({ tx }: HistoryEntry): string => textOf(recordOf(tx).hash) ?? '';

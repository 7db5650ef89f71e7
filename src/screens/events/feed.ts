/**
 * What the events list holds for one account on one network, and when it loads more. It knows no screen.
 *
 * A source never loads twice at once: asked again meanwhile, it runs once more at the end. An answer that comes after the
 * account or the network was changed is dropped.
 */
import EventEmitter from 'eventemitter3';
import { LoggerService } from '#/base/logger';
import { recordOf, recordsOf, textOf } from '#/base/unknown';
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
import { type Entry, isBlocked, isShown } from './hidden-transactions';
import { loadOpenObjects } from './open-objects';

export const EventSegments = { ALL: 'ALL', PLANNED: 'PLANNED', REQUESTS: 'REQUESTS' } as const;
export type EventSegments = (typeof EventSegments)[keyof typeof EventSegments];

/** "top" is the first page of the history, "page" the next one. */
export type Source = 'top' | 'page' | 'objects' | 'requests' | 'offers';

const sourcesOf: Record<EventSegments, Source[]> = {
  ALL: ['top', 'requests'],
  PLANNED: ['objects'],
  REQUESTS: ['requests', 'offers'],
};

const PAGE_SIZE = 15;
/** Further pages that are loaded by themselves, when little of them is shown. The next ones are for whoever asks. */
const MOST_IN_ROW = 5;
/** No further page is asked for once so many transactions are held. */
const MOST_TRANSACTIONS = 1000;
/** Hidden ones are known too. */
const MOST_HASHES = 5000;
/** Milliseconds for each transaction, and for a usual page at least, in which a quick backend keeps blocked senders out unseen. */
const GRACE_MS = 20;

interface Events {
  change: [];
  /** Whoever has it couldn't be asked. */
  failure: [source: Source];
}

const emptyHistory = () => ({
  items: [] as BaseTransaction[],
  /** Hashes, also of what isn't shown. */
  seen: new Set<string>(),
  /** A page was told, and this is the marker of the next one. Without one it is the first page again. */
  isBegun: false,
  marker: undefined as unknown,
  /** The node refused a marker. What it tells from the first page on is held already, up to the first news. */
  isAnew: false,
  isEnded: false,
  /** After a failure, until somebody asks again. */
  isStopped: false,
});

export class EventFeed extends EventEmitter<Events> {
  segment: EventSegments = EventSegments.ALL;
  history = emptyHistory();
  /** Absent as long as they haven't been loaded. */
  objects?: BaseLedgerObject[];
  offers?: BaseLedgerObject[];
  requests?: Payload[];
  /** Of everybody who was looked up for a row, so that those that come back into view are whole at once. */
  names = new Map<string, AccountName>();
  /** Whoever looks at a part of the history alone may want more of it than a page. */
  needsMore: (transactions: BaseTransaction[]) => boolean = () => false;

  private address?: string;
  /** Of the account and the network. */
  private key = '';
  private isEndReached = false;
  /** Pages since what was wanted was there, or somebody asked for more. */
  private pagesInRow = 0;
  /** Payments of which nobody could tell whether their sender is blocked. */
  private readonly unjudged = new Map<string, Entry>();
  private isVisible = true;
  /** What is to be shown next isn't held, or couldn't be loaded. */
  private isDue = false;
  private pinging?: Promise<void>;
  /** Another set after each change of account or network: so every load knows whether its answer is still wanted. */
  private running = new Set<Source>();
  private again = new Set<Source>();
  /** At the last attempt. */
  private readonly missing = new Set<Source>();
  private readonly logger = LoggerService.createLogger('Events');

  /** Requests are the user's, not the account's: they stay. */
  follow(address: string | undefined, network: string): void {
    const key = `${network}.${address}`;
    if (key === this.key) return;
    this.key = key;
    this.address = address;
    this.restart();
  }

  /** Loads everything anew, as after a change of what is hidden: at once, if somebody looks. */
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

  /** Things may have happened unheard. Whoever tells of them now may also know more of the past. */
  catchUp(): void {
    const { history } = this;
    const isFull = history.items.length >= MOST_TRANSACTIONS;
    if (history.items.length > 0 && history.isEnded && !isFull) {
      this.history = { ...history, isEnded: false, marker: undefined, isAnew: true };
    }
    this.isDue = true;
    this.refreshIfDue();
  }

  /** At once if somebody looks, and otherwise when somebody does. */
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

  /** The user calls somebody otherwise. */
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

  /** Their number stands on the tab. */
  private ping(): void {
    this.pinging ??= BackendService.ping().finally(() => {
      this.pinging = undefined;
    });
  }

  /** One has come, or was answered. Nothing else has changed by that. */
  refreshRequests(): void {
    this.ping();
    if (this.segment !== 'PLANNED') void this.load('requests');
  }

  /** Something has happened, or may have. It is loaded once somebody looks. */
  async refresh(): Promise<void> {
    this.ping();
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

  /** Little of the last pages was shown, or nothing that is looked for: somebody has asked for more of them. */
  goOn(): void {
    this.pagesInRow = 0;
    this.loadPageIfWanted();
  }

  /** There is more, and it waits for `goOn`. */
  get isPaused(): boolean {
    return this.hasRest && this.pagesInRow >= MOST_IN_ROW && !this.running.has('page');
  }

  /** More is on its way to what is shown, or to an empty list. */
  get isLoading(): boolean {
    const { items, isEnded, isStopped } = this.history;
    const isComing = (source: 'objects' | 'requests' | 'offers') => this.running.has(source) && !this[source];
    if (this.segment === 'PLANNED') return isComing('objects');
    if (this.segment === 'REQUESTS') return isComing('requests') || isComing('offers');
    return this.running.has('page') || (items.length === 0 && !isEnded && !isStopped && !this.isPaused);
  }

  /** What is to be shown, and couldn't be loaded. */
  get lack(): Source | undefined {
    const sources: Source[] = this.segment === 'ALL' ? ['top', 'page', 'requests'] : sourcesOf[this.segment];
    return sources.find((source) => this.missing.has(source));
  }

  /** Further pages of the history can be loaded for what is shown. */
  private get hasRest(): boolean {
    const { isBegun, isEnded, isStopped } = this.history;
    return this.segment === 'ALL' && isBegun && !isEnded && !isStopped;
  }

  /** They come by themselves, if they are wanted. */
  get hasMore(): boolean {
    return this.hasRest && !this.isPaused;
  }

  loadPageIfWanted(): void {
    const { items } = this.history;
    const isWanted = items.length < PAGE_SIZE || this.isEndReached || this.needsMore(items);
    if (!isWanted) this.pagesInRow = 0;
    else if (this.hasMore && this.isVisible) void this.load('page');
  }

  private async load(source: Source): Promise<void> {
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
    try {
      const take = await this.ask(source, this.address ?? '');
      if (isWanted()) take();
    } catch (failure) {
      if (isWanted()) this.failed(source, failure);
    }
    running.delete(source);
    if (!isWanted()) return;
    this.emit('change');
    if (this.again.delete(source)) await this.load(source);
    else this.loadPageIfWanted();
  }

  private failed(source: Source, failure: unknown): void {
    this.logger.error(source, failure);
    if (source === 'page' && failure instanceof NodeRefusal && this.history.marker !== undefined) {
      // Markers are good only where they were given, and there may be another node by now.
      const { isAnew } = this.history;
      this.history = { ...this.history, marker: undefined, isAnew: true };
      if (!isAnew) return;
    }
    this.missing.add(source);
    // Requests come from the backend: no node brings them back.
    if (source !== 'requests') this.isDue = true;
    if (source === 'top' || source === 'page') this.history.isStopped = true;
    if (this.isVisible) this.emit('failure', source);
  }

  /** Gives what is to be done with the answer. */
  private async ask(source: Source, address: string): Promise<() => void> {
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
    // Pages may be short, or empty: only the marker tells whether there is more.
    const isLast = isEnd(marker, asked);
    return () => {
      if (source === 'page') this.append(items, hashes, asked, marker, isLast);
      else this.putInFront(items, hashes, marker, isLast);
      void search.then(this.drop);
    };
  }

  /** As many transactions as are likely to bring a screen full of events. */
  private get nextPageSize(): number {
    const { isAnew, items, seen } = this.history;
    if (isAnew || this.needsMore(items)) return PAGE;
    return Math.min(Math.ceil((PAGE_SIZE * seen.size) / Math.max(items.length, 1)), PAGE);
  }

  /** Collects the payments of blocked senders. Those of which nobody could tell are asked for again with the next refresh. */
  private async judge(entries: Entry[], blocked = new Set<string>()): Promise<Set<string>> {
    const { address = '', running } = this;
    await Promise.all(
      entries.map(async (entry) => {
        const verdict = await isBlocked(entry, address);
        if (verdict) blocked.add(hashOf(entry));
        // By then the user may have chosen to see them.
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
    // The history has begun anew meanwhile.
    if (history.marker !== asked) return;
    const added = items.filter(({ hash }) => !history.seen.has(hash ?? ''));
    const isKnown = history.isAnew && hashes.every((hash) => history.seen.has(hash));
    if (!isKnown) this.pagesInRow += 1;
    // Whoever is at the end still sees the same one: nothing else would ask for the next page.
    if (added.length > 0) this.isEndReached = false;
    this.history = {
      ...history,
      items: inOrder([...history.items, ...added]),
      isAnew: isKnown,
      seen: new Set([...history.seen, ...hashes]),
      marker,
      isEnded: isLast || history.items.length + added.length >= MOST_TRANSACTIONS,
    };
  }

  /** Only what is new, so that nobody's place in the list is lost. A gap between new and old begins the list anew. */
  private putInFront(items: BaseTransaction[], hashes: string[], marker: unknown, isLast: boolean): void {
    const { history } = this;
    // No account loses its history, but some nodes know only the last hours of it.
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

/** The next one that has something in it. */
async function askPage(address: string, asked: unknown, limit: number): Promise<Reply> {
  const reply = await LedgerService.getTransactions(address, asked, limit);
  const isEmpty = Array.isArray(reply.transactions) && reply.transactions.length === 0;
  return isEmpty && !isEnd(reply.marker, asked) ? askPage(address, reply.marker, limit) : reply;
}

/** The latest first. Inside a page nodes don't promise any order. */
function inOrder(items: BaseTransaction[]): BaseTransaction[] {
  const places = items.map((item) => ({ item, ledger: item.LedgerIndex ?? 0, index: item.TransactionIndex ?? 0 }));
  return places.sort((a, b) => b.ledger - a.ledger || b.index - a.index).map(({ item }) => item);
}

const hashOf = ({ tx }: Entry): string => textOf(recordOf(tx).hash) ?? '';

/**
 * Holds the events of one account on one network, and decides when to load more. It doesn't depend on any screen.
 *
 * Each source is only loaded once at a time. If it is requested again meanwhile, it is loaded once more afterwards.
 * Answers that arrive after a change of the account or the network are ignored.
 */
import EventEmitter from 'eventemitter3';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { PAGE } from '#/ledger/network/pages';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { type AccountName, isAnswer } from '#/services/resolver-service';
import { EventHistory, PAGE_SIZE } from './history';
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

/**
 * The number of pages that load by themselves if few of their transactions are shown. After that, people must ask for
 * more.
 */
const MOST_IN_ROW = 5;

interface Events {
  change: [];
  /** This source couldn't be loaded, and the current list needs it. */
  failure: [source: EventSources];
}

export class EventFeed extends EventEmitter<Events> {
  segment: EventSegments = EventSegments.ALL;
  history = new EventHistory();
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
  /** `true` if something must be loaded when there is a node, and people look at the list. */
  isDue = false;

  private address?: string;
  /** Identifies the account and the network. */
  private key = '';
  private isEndReached = false;
  /**
   * The number of pages that have loaded by themselves since there was enough to show, or since people asked for more.
   */
  private pagesInRow = 0;
  private isVisible = true;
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
    this.names = new Map();
    this.restart();
  }

  /**
   * Loads everything again, for example after a change of what is hidden. If people don't look at the list, this waits.
   */
  restart(): void {
    this.history = new EventHistory(this.address, () => {
      this.emit('change');
      this.loadPageIfWanted();
    });
    this.objects = undefined;
    this.offers = undefined;
    this.isEndReached = false;
    this.pagesInRow = 0;
    this.running = new Set();
    this.again = new Set();
    this.emit('change');
    void this.refresh();
  }

  appear(): void {
    this.isVisible = true;
    if (this.isDue) void this.refresh();
    else this.loadPageIfWanted();
  }

  disappear(): void {
    this.isVisible = false;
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
    if (this.segment !== 'PLANNED') void this.load('requests');
  }

  /** Call this when something may have changed. If people don't look at the list, it is loaded later. */
  refresh(): Promise<void> {
    this.missing.clear();
    return this.catchUp();
  }

  /** Does the same after an interruption. People aren't told again what is still missing. */
  async catchUp(): Promise<void> {
    this.isDue = !this.isVisible;
    if (this.isDue) return;
    void BackendService.ping();
    void this.history.judge();
    this.forgetFailedNames();
    const sources = [...sourcesOf[this.segment]];
    if (this.missing.has('page')) sources.push('page');
    await Promise.all(sources.map((source) => this.load(source)));
  }

  reachEnd(): void {
    // An empty list reports its end, too, but its first page loads without that.
    if (this.history.isEnded === undefined) return;
    this.isEndReached = true;
    this.missing.delete('top');
    this.missing.delete('page');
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
    const { items, isEnded } = this.history;
    const isComing = (source: 'objects' | 'requests' | 'offers') => this.running.has(source) && !this[source];
    if (this.segment === 'PLANNED') return isComing('objects');
    if (this.segment === 'REQUESTS') return isComing('requests') || isComing('offers');
    return this.running.has('page') || (items.length === 0 && !isEnded && !this.isStopped && !this.isPaused);
  }

  /** The sources without which the current list is incomplete. Requests are only an extra in the list of all events. */
  private get essential(): EventSources[] {
    return this.segment === 'ALL' ? ['top', 'page'] : sourcesOf[this.segment];
  }

  /** `true` after a failure, until people try again. */
  private get isStopped(): boolean {
    return this.missing.has('top') || this.missing.has('page');
  }

  /** A source of the current list that couldn't be loaded. */
  get lack(): EventSources | undefined {
    return this.essential.find((source) => this.missing.has(source));
  }

  /** `true` if the current list has further pages of the history. */
  private get hasRest(): boolean {
    return this.segment === 'ALL' && this.history.isEnded === false && !this.isStopped;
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
    this.emit('change');
    const isWanted = () => running === this.running;
    try {
      await needed(this.fill(source));
    } catch (failure) {
      if (isWanted()) this.failed(source, failure);
    }
    running.delete(source);
    if (!isWanted()) return;
    this.emit('change');
    if (this.again.delete(source)) await this.load(source);
    else this.loadPageIfWanted();
  }

  /** The answer may come after people have read that there is none. */
  private async fill(source: EventSources): Promise<void> {
    const { running } = this;
    const changes = await this.ask(source, this.address ?? '');
    if (running !== this.running) return;
    Object.assign(this, changes);
    this.missing.delete(source);
    this.emit('change');
  }

  private failed(source: EventSources, failure: unknown): void {
    this.logger.error(source, failure);
    const isKnown = this.missing.has(source);
    this.missing.add(source);
    // Requests come from the backend, so a new connection to a node doesn't help.
    if (source !== 'requests') this.isDue = true;
    if (this.isVisible && !isKnown && this.essential.includes(source)) this.emit('failure', source);
  }

  private forgetFailedNames(): void {
    const answers = [...this.names].filter(([, name]) => isAnswer(name));
    if (answers.length === this.names.size) return;
    this.names = new Map(answers);
    this.emit('change');
  }

  /** Resolves to the changes of this feed. The history stores its transactions itself. */
  private async ask(source: EventSources, address: string): Promise<object> {
    const { history } = this;
    switch (source) {
      case 'requests':
        return { requests: await BackendService.getPendingPayloads() };
      case 'offers':
        return { offers: await BackendService.getNFTOffered(address) };
      case 'objects':
        return { objects: await loadOpenObjects(address) };
      case 'top':
        return (await history.loadTop()) ? { pagesInRow: 0 } : {};
      case 'page': {
        const hasGrown = await history.loadNext(this.needsMore(history.items) ? PAGE : history.nextPageSize);
        // If nothing was added, people are still at the end of the list. The list doesn't report this again, so the next
        // page must load by itself.
        return { pagesInRow: this.pagesInRow + 1, isEndReached: this.isEndReached && !hasGrown };
      }
    }
  }
}

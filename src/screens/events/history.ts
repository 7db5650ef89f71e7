/**
 * Holds the transactions of one account on one network, and decides which of them the list shows.
 */
import { TransactionFactory } from '#/ledger/model/factory';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { PAGE } from '#/ledger/network/pages';
import { isBlocked, isShown } from './hidden-transactions';
import { askPage, type HistoryEntry, type HistoryPage, hashOf, ledgerOf, type Place } from './history-page';

/** The number of transactions that fill a screen. */
export const PAGE_SIZE = 15;
/** The most transactions in the list. Older ones aren't loaded. */
const MOST_TRANSACTIONS = 1000;
/**
 * The milliseconds for each transaction in which the backend can say whether its sender is blocked. If the backend is
 * quick enough, people never see these payments. A short page waits as long as one of `PAGE_SIZE`.
 */
const GRACE_MS = 20;

export class EventHistory {
  /** The transactions in the list, the newest first. Each change replaces them all. */
  items: BaseTransaction[] = [];
  /** The ledgers of all transactions so far, including hidden ones. By hash. */
  private known = new Map<string, number>();
  /** The hashes of payments whose sender is blocked. */
  private readonly blocked = new Set<string>();
  /** Payments whose sender may be blocked, because the backend couldn't be asked. By hash. */
  private readonly unjudged = new Map<string, HistoryEntry>();
  /** The ledger with which the next page begins. */
  private next?: number;
  /** The oldest ledger that a node is known to have. If `next` is older, the history has ended. */
  private first = 0;

  /** `onRemoval` is called when payments leave the list because the backend has answered late. */
  constructor(
    private readonly address = '',
    private readonly onRemoval = () => {},
  ) {}

  /** `undefined` until the first page has arrived. */
  get isEnded(): boolean | undefined {
    if (this.next === undefined) return undefined;
    return this.next < this.first || this.items.length >= MOST_TRANSACTIONS;
  }

  /** The number of transactions that will probably fill a screen. If many were hidden so far, more are needed. */
  get nextPageSize(): number {
    return Math.min(Math.ceil((PAGE_SIZE * this.known.size) / Math.max(this.items.length, 1)), PAGE);
  }

  /**
   * Loads the latest transactions. Adds only new ones, so that people don't lose their place in the list. If there is a
   * gap between new and old ones, the list starts again, and the result is `true`.
   */
  async loadTop(): Promise<boolean> {
    const page = await this.ask(PAGE_SIZE);
    const isConnected = page.entries.some((entry) => this.known.has(hashOf(entry)));
    // An account never loses its history, but some nodes only know the last hours of it.
    const isStart = !isConnected && (page.entries.length > 0 || this.next === undefined);
    if (isStart) Object.assign(this, { items: [], known: new Map(), next: page.next, first: page.first });
    // The app may use another node by now, which knows older transactions.
    this.first = Math.min(this.first, page.first);
    this.add(page);
    if (this.items.length > MOST_TRANSACTIONS) this.cut();
    return isStart;
  }

  /** Resolves to `true` if the list has got older transactions. */
  async loadNext(size: number): Promise<boolean> {
    const { next = 0 } = this;
    const page = await this.ask(size, { ledger: next, known: this.known });
    // The list has started again meanwhile.
    if (next !== this.next) return false;
    Object.assign(this, { next: page.next, first: page.first });
    return this.add(page);
  }

  private add({ entries }: HistoryPage): boolean {
    const added = entries.filter((entry) => !this.known.has(hashOf(entry)));
    for (const entry of added) this.known.set(hashOf(entry), ledgerOf(entry));
    const shown = added.filter((entry) => isShown(entry) && !this.blocked.has(hashOf(entry)));
    if (shown.length > 0) this.items = inOrder([...this.items, ...shown.map(TransactionFactory.fromLedger)]);
    return shown.length > 0;
  }

  /** Forgets the oldest transactions. They aren't loaded again. */
  private cut(): void {
    this.items = this.items.slice(0, MOST_TRANSACTIONS);
    const oldest = this.items.at(-1)?.LedgerIndex ?? 0;
    this.known = new Map([...this.known].filter(([, ledger]) => ledger >= oldest));
    this.next = -1;
  }

  private async ask(size: number, place?: Place): Promise<HistoryPage> {
    const page = await askPage(this.address, size, place);
    const candidates = page.entries.filter(isShown);
    const grace = GRACE_MS * Math.max(candidates.length, PAGE_SIZE);
    await Promise.race([this.judge(candidates), new Promise((resolve) => setTimeout(resolve, grace))]);
    return page;
  }

  /**
   * Finds payments from blocked senders, and removes them if the list already shows them. Without `entries`, it asks the
   * backend again about senders for which it had no answer.
   */
  async judge(entries = [...this.unjudged.values()]): Promise<void> {
    await Promise.all(
      entries.map(async (entry) => {
        const verdict = await isBlocked(entry, this.address);
        if (verdict) this.blocked.add(hashOf(entry));
        if (verdict === undefined) this.unjudged.set(hashOf(entry), entry);
        else this.unjudged.delete(hashOf(entry));
      }),
    );
    const items = this.items.filter(({ hash = '' }) => !this.blocked.has(hash));
    if (items.length === this.items.length) return;
    this.items = items;
    this.onRemoval();
  }
}

/** Returns the newest transaction first. Inside a page, nodes don't promise any order. */
function inOrder(items: BaseTransaction[]): BaseTransaction[] {
  const places = items.map((item) => ({ item, ledger: item.LedgerIndex ?? 0, index: item.TransactionIndex ?? 0 }));
  return places.sort((a, b) => b.ledger - a.ledger || b.index - a.index).map(({ item }) => item);
}

/**
 * Sorts the events of the feed into sections by day, after applying the search or the filters.
 */
import { Localize } from '#/base/localize';
import { dayjs } from '#/base/localize/dates';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { Payload } from '#/services/payload/payload';
import type { EventSegments } from './feed';
import { type EventFilters, filterEvents, isFiltering } from './filter/filters';
import { searchEvents, searchRequests } from './search';
import type { LedgerEvent } from './view-event';

export type EventItem = LedgerEvent | Payload;

export interface EventSection {
  /** Doesn't change when the section gets more events. */
  key: string;
  title: string;
  data: EventItem[];
}

/** The lists in the feed. */
export interface Contents {
  segment: EventSegments;
  transactions: BaseTransaction[];
  objects?: BaseLedgerObject[];
  offers?: BaseLedgerObject[];
  requests?: Payload[];
}

/** The search text or the filters. They are never set together. */
export interface Choice {
  text: string;
  filters?: EventFilters;
}

/** Returns the events that match the search or the filters. */
export function applyFilters(contents: Contents, { text, filters }: Choice, address: string): Contents {
  const { segment, transactions, objects = [], offers = [], requests = [] } = contents;
  if (text.trim()) {
    return {
      segment,
      transactions: searchEvents(transactions, text),
      objects: searchEvents(objects, text),
      offers: searchEvents(offers, text),
      requests: searchRequests(requests, text),
    };
  }
  // The result of a request isn't known yet, so there is nothing to filter by.
  if (!isFiltering(filters) || segment === 'REQUESTS') return contents;
  return {
    segment,
    transactions: filterEvents(transactions, filters, address),
    objects: filterEvents(objects, filters, address),
  };
}

export function buildDataSource(
  { segment, transactions, objects, offers, requests = [] }: Contents,
  today: Date,
): EventSection[] {
  if (segment === 'PLANNED') return plannedSections(objects ?? [], today);
  return byDay([...requests, ...(segment === 'ALL' ? transactions : (offers ?? []))], today);
}

const openTypes: string[] = ['Offer', 'NFTokenOffer', 'Check', 'Ticket', 'PayChannel'];

function plannedSections(objects: BaseLedgerObject[], today: Date): EventSection[] {
  const sorted = objects.toSorted((one, other) => timeOf(one) - timeOf(other));
  const open = sorted.filter(({ Type }) => openTypes.includes(Type));
  const escrows = byDay(
    sorted.filter(({ Type }) => Type === 'Escrow'),
    today,
  );
  return [
    ...(open.length > 0 ? [{ key: 'open', title: Localize.t('events.eventTypeOpen'), data: open }] : []),
    ...(escrows.length > 0 ? [{ key: 'planned', title: Localize.t('events.plannedOn'), data: [] }] : []),
    ...escrows,
  ];
}

/** Objects without a date come last. */
const timeOf = ({ Date: date }: BaseLedgerObject): number => (date ? Date.parse(date) : Number.MAX_SAFE_INTEGER);

/** The days have the order of their first events. */
function byDay(items: EventItem[], today: Date): EventSection[] {
  const days = new Map<string, EventSection>();
  for (const item of items) {
    const date = new Date(item.Date ?? '');
    const key = date.toDateString();
    const day = days.get(key);
    if (day) day.data.push(item);
    else days.set(key, { key, title: titleOf(date, today), data: [item] });
  }
  return [...days.values()];
}

function titleOf(date: Date, today: Date): string {
  const day = dayjs(date);
  if (!day.isValid()) return 'N/A';
  if (day.isSame(today, 'day')) return Localize.t('global.today');
  if (day.isSame(dayjs(today).subtract(1, 'day'), 'day')) return Localize.t('global.yesterday');
  return day.format(day.isSame(today, 'year') ? 'DD MMM' : 'DD MMM, YYYY');
}

/*
 * Checks which events the feed shows, in which order and under which headings. Small helpers build
 * transactions, open objects and requests around one fixed day. The tests send them through
 * `applyFilters` and `buildDataSource`, then compare short ids instead of whole events. All tests
 * share `contents`, so a new entry there can change the expected lists of several tests.
 */
import { expect, test } from 'vitest';
import { LedgerObjectFactory, TransactionFactory } from '#/ledger/model/factory';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { Payload } from '#/services/payload/payload';
import { applyFilters, buildDataSource, type Choice, type Contents } from './sections';
import type { LedgerEvent } from './view-event';

const me = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const friend = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
const issuer = 'r4BYXsmVrsY1UV46qi7R3bktMGQVgsETx4';
/**
 * Months count from zero, so 11 is December. At nine o'clock, an hour gained or lost through
 * summer time can't move an event to another day.
 */
const today = new Date(2026, 11, 23, 9);

/** Returns a date as the ledger writes it, in seconds since 2000. `days` counts from today. */
const inDays = (days: number) => Math.floor(today.getTime() / 1000) - 946_684_800 + days * 86_400;

/**
 * `tx` is spread last so that an event can replace the defaults, as AA03 does with its sender.
 */
const happened = (hash: string, tx: object, daysAgo = 0) =>
  TransactionFactory.fromLedger({ tx: { hash, Account: me, date: inDays(-daysAgo), ...tx }, meta: {} });

const open = (index: string, entry: object) =>
  LedgerObjectFactory.fromLedger({ index, Account: me, ...entry }) as BaseLedgerObject;

const request = (uuid: string, name: string, daysAgo = 0) =>
  Payload.fromList({
    payload: {
      tx_type: 'SignIn',
      request_json: {},
      created_at: new Date(today.getTime() - daysAgo * 86_400_000).toISOString(),
    },
    meta: { uuid },
    application: { name },
  });

const euros = { currency: 'EUR', issuer, value: '10' };

/**
 * The objects are out of order on purpose of the sorting test: `late` stands before `soon`, and
 * the ticket, which has no date, stands first but must end up behind the offer.
 */
const contents: Contents = {
  segment: 'ALL',
  requests: [request('asked', 'The bakery', 1)],
  transactions: [
    happened('AA01', { TransactionType: 'Payment', Destination: friend, Amount: '12500000', DestinationTag: 7 }),
    happened('AA02', { TransactionType: 'TrustSet', LimitAmount: { currency: 'USD', issuer, value: '100' } }, 1),
    happened(
      'AA03',
      {
        TransactionType: 'Payment',
        Account: friend,
        Destination: me,
        Amount: { currency: 'USD', issuer, value: '20' },
      },
      30,
    ),
    happened('AA04', { TransactionType: 'OfferCreate', TakerGets: '100000000', TakerPays: euros }, 400),
  ],
  objects: [
    open('ticket', { LedgerEntryType: 'Ticket', TicketSequence: 3 }),
    open('late', { LedgerEntryType: 'Escrow', Destination: friend, Amount: '1', FinishAfter: inDays(9) }),
    open('offer', { LedgerEntryType: 'Offer', TakerGets: '1', TakerPays: '1', Expiration: inDays(2) }),
    open('soon', { LedgerEntryType: 'Escrow', Destination: friend, Amount: '1', FinishAfter: inDays(1) }),
  ],
  offers: [open('nft', { LedgerEntryType: 'NFTokenOffer', Owner: friend, Amount: '1' })],
};

/**
 * Only transactions have a `hash` here; open objects are known by their `Index`.
 */
const idOf = (item: LedgerEvent | Payload) =>
  item instanceof Payload ? item.getPayloadUUID() : 'hash' in item ? item.hash : item.Index;

/**
 * Turns each section into one string, the title followed by the ids. A section without events,
 * such as "Planned on", is just its title.
 */
const read = (shown: Contents) =>
  buildDataSource(shown, today).map(({ title, data }) => [title, ...data.map(idOf)].join(' '));

// Requests are placed before transactions, so yesterday's request puts "Yesterday" ahead of
// "Today", and AA02 joins it there. Dates outside the current year show their year: AA04 is 400
// days old, and `late` is nine days ahead, in January. The NFT offer has no date and lands under
// "N/A".
test.each<[Contents['segment'], string[]]>([
  ['ALL', ['Yesterday asked AA02', 'Today AA01', '23 Nov AA03', '18 Nov, 2025 AA04']],
  ['REQUESTS', ['Yesterday asked', 'N/A nft']],
  ['PLANNED', ['Open offer ticket', 'Planned on', '24 Dec soon', '01 Jan, 2027 late']],
])('sorts %s by day', (segment, expected) => expect(read({ ...contents, segment })).toEqual(expected));

/**
 * The empty default text matters: any other text would make `applyFilters` search and ignore the
 * filters.
 */
const find = (choice: Partial<Choice>, segment: Contents['segment'] = 'ALL') =>
  buildDataSource(applyFilters({ ...contents, segment }, { text: '', ...choice }, me), today).flatMap(({ data }) =>
    data.map(idOf),
  );

// AA01 moves 12500000 drops, which is 12.5 XRP, and "12.50" is shortened to that before comparing.
// "007" becomes the whole number 7 and equals the tag, while "012" becomes 12, which no event has
// as a whole value. A lone "7" is below the shortest search.
test.each<[text: string, found: string[]]>([
  ['GgSAhF3uCW', ['AA01', 'AA03']],
  // One letter of this long address is wrong.
  ['rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCX', ['AA01', 'AA03']],
  ['usd', ['AA02', 'AA03']],
  ['12.5', ['AA01']],
  ['12,5', ['AA01']],
  ['12.50', ['AA01']],
  ['12,50', ['AA01']],
  // A part of the amount, in the format of other countries.
  ['2,5', ['AA01']],
  // This is the tag. The issuer's address also has a 7.
  ['007', ['AA01']],
  ['012', []],
  ['aa04', ['AA04']],
  ['AA', []],
  ['bakery', ['asked']],
  ['7', []],
])('the search for "%s" finds %j', (text, found) => expect(find({ text })).toEqual(found));

// AA04 offers 100 XRP for 10 EUR. "Bigger" than 100 finds it, so the limit itself counts. Above 50
// EUR it doesn't match, because the 100 is in XRP and the euros are only 10. The last filters
// don't count as filtering, so even the request stays.
test.each<[Choice['filters'], string[]]>([
  [{ TransactionType: 'Payment' }, ['AA01', 'AA03']],
  [{ ExpenseType: 'Income' }, ['AA03']],
  [{ ExpenseType: 'Outcome' }, ['AA01']],
  [{ Currency: 'XRP' }, ['AA01', 'AA04']],
  [{ AmountIndicator: 'Bigger', Amount: '100' }, ['AA04']],
  [{ AmountIndicator: 'Smaller', Amount: '25', Currency: 'USD' }, ['AA03']],
  // One and the same amount must match both filters.
  [{ AmountIndicator: 'Bigger', Amount: '50', Currency: 'EUR' }, []],
  // An amount without a comparison, and a filter that was removed.
  [{ Amount: '10', Currency: undefined }, ['asked', 'AA02', 'AA01', 'AA03', 'AA04']],
])('the filters %j leave %j', (filters, found) => expect(find({ filters })).toEqual(found));

test('filters do not apply to requests, and find open objects by their type', () => {
  const filters = { TransactionType: 'Other' } as const;
  expect(find({ filters }, 'REQUESTS')).toEqual(['asked', 'nft']);
  expect(find({ filters }, 'PLANNED')).toEqual(['ticket']);
});

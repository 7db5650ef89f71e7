/**
 * Judges from an account's own data and history what could go wrong with a payment to it.
 */

import { isRecent } from '#/base/is-recent';
import { numberOf, recordOf, recordsOf } from '#/base/unknown';
import { helpful, within } from '#/base/within';
import type { Json } from '#/ledger/model/fields';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { errorOf } from '#/ledger/network/reply';
import { parseDecimal } from '#/platform/decimal';
import { AccountRepository } from '#/storage/repositories';
import { BackendService } from './backend-service';
import { tagNeeds } from './contact-of';
import { LRUCache } from './lru-cache';

/** Addresses whose keys nobody has. */
const BLACK_HOLE_KEYS: unknown[] = ['rrrrrrrrrrrrrrrrrrrrrhoLvTp', 'rrrrrrrrrrrrrrrrrrrrBZbvji'];
/** In drops. This is a million units. */
const EXCHANGE_BALANCE_THRESHOLD = 1_000_000_000_000;
/** Only tags above this number count, because exchanges give out high numbers, and people choose low ones. */
const MIN_TRANSACTION_TAG = 9999;
const HIGH_SENDER_COUNT = 10;
const HIGH_PERCENTAGE_TAGGED_TX = 50;
/** In drops. Smaller amounts aren't real payments. */
const MIN_AMOUNT = 1000;
/**
 * The number of transactions in one request. They are long, and on a slow connection a larger request would take so
 * long that the node seems to be gone.
 */
const PAGE = 50;
const MOST_PAGES = 4;
/**
 * The most seconds that a payment waits for this check, however often it needs the result. The check itself goes on, so
 * its result is there when people look again.
 */
const HABIT_PATIENCE = 5;
/**
 * The milliseconds for which a result is reused, so that a second look at the same payment doesn't read the whole
 * history again.
 */
const HABIT_LIFETIME = 10 * 60 * 1000;

interface Habit {
  since: number;
  isTagUsual: Promise<boolean>;
}

const habits = new LRUCache<string, Habit>(20);

export const AdvisoryChecks = {
  checkPossibleExchange: ({ Balance }: Json): boolean => parseDecimal(Balance)?.gt(EXCHANGE_BALANCE_THRESHOLD) ?? false,

  isBlackHoleKey: (address: string): boolean => BLACK_HOLE_KEYS.includes(address),

  /** `true` if nobody can sign for the account any more. */
  checkBlackHoleAccount: ({ RegularKey }: Json, { disableMasterKey }: Json): boolean =>
    Boolean(disableMasterKey) && BLACK_HOLE_KEYS.includes(RegularKey),

  checkDisallowIncomingXRP: ({ disallowIncomingXRP }: Json): boolean => Boolean(disallowIncomingXRP),

  /** Whether the backend, the account or the habit of many senders wants a tag. `undefined` if the history is late. */
  async checkRequireDestinationTag(address: string, advisory: { force_dtag: boolean }, flags: Json) {
    if (advisory.force_dtag || flags.requireDestinationTag) return true;
    const { since, isTagUsual } = habitOf(address);
    const rest = Math.max(HABIT_PATIENCE - (Date.now() - since) / 1000, 0);
    return within(rest, isTagUsual, 'No history in time').catch(() => undefined);
  },

  forgetHabits: (): void => habits.clear(),
};

/** Rejects if the backend or the ledger doesn't answer, because "no danger" must never be a guess. */
export async function askAboutAccount(address: string) {
  const advice = BackendService.getAccountAdvisory(address);
  const none = { danger: 'UNKNOWN', force_dtag: false };
  const [advisory, reply] = await Promise.all([
    // People may have to save their money to their own accounts while the backend is away.
    AccountRepository.isSignable({ address }) ? helpful(advice).catch(() => none) : advice,
    LedgerService.getAccountInfo(address),
  ]);
  const { danger } = advisory;
  if (!danger) throw new Error('Account advisory risk level not found.');
  const failure = errorOf(reply);
  if (failure && failure !== 'actNotFound') throw new Error('Error fetching account info.');
  const [data, flags] = [recordOf(reply.account_data), recordOf(reply.account_flags)];
  const requireDestinationTag = failure
    ? advisory.force_dtag
    : await AdvisoryChecks.checkRequireDestinationTag(address, advisory, flags);
  // Some exchanges don't set the flag, and the backend doesn't know all of them.
  tagNeeds.set(address, AdvisoryChecks.checkPossibleExchange(data) || requireDestinationTag);
  return { danger, exist: !failure, data, flags, requireDestinationTag };
}

function habitOf(address: string): Habit {
  const key = `${NetworkService.network?.key} ${address}`;
  const known = habits.get(key);
  if (known && isRecent(Date.now() - known.since, HABIT_LIFETIME)) return known;
  const habit = { since: Date.now(), isTagUsual: readHabit(address) };
  habits.set(key, habit);
  habit.isTagUsual.catch(() => habits.delete(key));
  return habit;
}

async function readHabit(address: string): Promise<boolean> {
  const incoming = (await latestTransactions(address))
    .map(({ tx }) => recordOf(tx))
    .filter(({ Destination, Amount }) => Destination === address && isNativeAbove(Amount, MIN_AMOUNT));
  const tagged = incoming.filter(({ DestinationTag }) => (numberOf(DestinationTag) ?? 0) > MIN_TRANSACTION_TAG);
  const senders = new Set(incoming.map(({ Account }) => Account));
  const percentage = (tagged.length / incoming.length) * 100;
  return senders.size >= HIGH_SENDER_COUNT && percentage > HIGH_PERCENTAGE_TAGGED_TX;
}

async function latestTransactions(address: string): Promise<Json[]> {
  const found: Json[] = [];
  let marker: unknown;
  for (let page = 0; page < MOST_PAGES; page += 1) {
    const reply = await LedgerService.getTransactions(address, marker, PAGE).catch((failure) => {
      // A busy node may answer later, so its refusal is no result. Any other failure counts as an empty history,
      // because some nodes keep none or are too slow.
      if (failure instanceof NodeRefusal && failure.isPassing) throw failure;
    });
    found.push(...recordsOf(reply?.transactions));
    marker = reply?.marker;
    if (!marker) break;
  }
  return found;
}

const isNativeAbove = (amount: unknown, drops: number) =>
  typeof amount === 'string' && (parseDecimal(amount)?.gt(drops) ?? false);

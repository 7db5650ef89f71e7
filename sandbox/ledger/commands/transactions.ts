/*
 * Submits transactions and finds them again, singly or in pages for one account. Both lookups read
 * the ledger's map of transactions, ignore what lies before the session's first ledger and tell
 * transactions in the same form.
 */
import { CommandError } from '../command-error';
import type { ValidatedTransaction } from '../ledger';
import { engineAnswer } from '../results';
import { addressIn, type Call, type Command, type Reply } from './command';

/** The largest number of ledgers in a request. */
const widestRange = 1000;

export const submit: Command = ({ ledger, request, isLost }) => {
  const failHard = request.fail_hard === true;
  const { result, hash, blob, tx } = ledger.submit(request.tx_blob, { isLost, failHard });
  // A tec result still enters a ledger and costs the fee, so it counts as taken unless the request
  // asks to fail hard.
  const isTaken = result === 'tesSUCCESS' || (!failHard && result.startsWith('tec'));
  // Asked after submitting, so that the answer can take the new transaction into account.
  const next = ledger.nextSequence(tx.Account);
  return {
    accepted: isTaken,
    account_sequence_available: next,
    account_sequence_next: next,
    applied: isTaken,
    broadcast: isTaken,
    ...engineAnswer(ledger.network, result),
    kept: isTaken,
    open_ledger_cost: String(ledger.network.baseFee),
    queued: false,
    tx_blob: blob,
    tx_json: { ...tx, hash },
    validated_ledger_index: ledger.last.index,
  };
};

/** Returns a transaction in the form that lists and single answers have. */
function toldOf({ tx, hash, ctid, ledger }: ValidatedTransaction): Reply {
  return { ...tx, ctid, date: ledger.closeTime, hash, inLedger: ledger.index, ledger_index: ledger.index };
}

export const tx: Command = (call) => {
  const { ledger, session, request } = call;
  const { transaction, ctid } = request;
  // Comes before the search, so a bad range fails even if the transaction exists. The result is
  // only used when nothing is found.
  const range = searchedAll(call);
  const found =
    typeof ctid === 'string'
      ? [...ledger.transactions.values()].find((candidate) => candidate.ctid === ctid.toUpperCase())
      : ledger.transactions.get(String(transaction).toUpperCase());
  if (!found || found.ledger.index < session.firstLedger || !isInRange(call, found.ledger.index)) {
    throw new CommandError('txnNotFound', range);
  }
  return { ...toldOf(found), meta: found.meta, validated: true };
};

/**
 * Each missing limit leaves its side open, so one limit alone also works.
 */
const isInRange = ({ request: { min_ledger = 0, max_ledger = Number.POSITIVE_INFINITY } }: Call, index: number) =>
  index >= Number(min_ledger) && index <= Number(max_ledger);

/** If a request names a range of ledgers, the answer tells whether the node knows all of them. */
function searchedAll({ ledger, session, request }: Call): Reply {
  const [first, last] = [Number(request.min_ledger), Number(request.max_ledger)];
  // The sum is NaN as soon as one limit is missing, so only a full range is checked and answered.
  if (Number.isNaN(first + last)) return {};
  // Has to come first: a reversed range has a negative width and would pass the next check.
  if (first > last) throw new CommandError('invalidLgrRange');
  if (last - first > widestRange) throw new CommandError('excessiveLgrRange');
  return { searched_all: first >= session.firstLedger && last <= ledger.last.index };
}

/** Tells with which transaction the next page begins. */
interface Marker {
  ledger: number;
  seq: number;
}

const isMarker = (value: unknown): value is Marker =>
  typeof Object(value).ledger === 'number' && typeof Object(value).seq === 'number';

export const accountTx: Command = (call) => {
  const { ledger, session, request } = call;
  const { marker, forward = false, ledger_index_min = -1, ledger_index_max = -1 } = request;
  const account = addressIn(call);
  if (marker !== undefined && !isMarker(marker)) throw new CommandError('invalidParams');
  // Missing, zero or non-numeric limits become 200, and the rest is held between 1 and 400: 1000
  // gives 400 and -5 gives 1.
  const limit = Math.min(Math.max(Number(request.limit) || 200, 1), 400);
  const [first, last] = [session.firstLedger, ledger.last.index];
  // The default of -1 lies below the first ledger and so means the start of the session's range.
  // For the upper end, any negative number means the newest ledger.
  const from = Math.max(Number(ledger_index_min), first);
  const to = Number(ledger_index_max) < 0 ? last : Number(ledger_index_max);

  const all = [...ledger.transactions.values()].filter(
    (candidate) => candidate.accounts.has(account) && candidate.ledger.index >= from && candidate.ledger.index <= to,
  );
  // A map keeps the order of insertion, so reversing puts the latest additions first.
  if (!forward) all.reverse();
  // The marker is searched in the filtered list, so the next page must ask for the same account
  // and a range that includes it.
  const start = marker ? all.findIndex((candidate) => isAt(candidate, marker)) : 0;
  if (start < 0) throw new CommandError('invalidParams', { error_message: "Invalid field 'marker'." });
  // The first transaction after this page, if there is one. With 250 matches and a limit of 200,
  // the marker names the one at position 200; the next page starts with it, returns 50 and has no
  // marker.
  const next = all[start + limit];
  return {
    account,
    ledger_index_max: to,
    ledger_index_min: from,
    limit,
    ...(next && { marker: { ledger: next.ledger.index, seq: next.meta.TransactionIndex } }),
    transactions: all
      .slice(start, start + limit)
      .map((found) => ({ meta: found.meta, tx: toldOf(found), validated: true })),
    validated: true,
  };
};

/**
 * The position is only unique within its ledger, so both numbers are needed.
 */
const isAt = ({ ledger, meta }: ValidatedTransaction, marker: Marker) =>
  ledger.index === marker.ledger && meta.TransactionIndex === marker.seq;

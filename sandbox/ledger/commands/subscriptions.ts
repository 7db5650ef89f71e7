/*
 * Keeps what a session listens to and turns each closed ledger into messages for it. Subscribing
 * and unsubscribing only edit two sets on the session, and the announcement reads those sets at
 * the time a ledger is told. The ledger message goes out first, then the transactions, then an
 * update for an open path request.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { CommandError } from '../command-error';
import type { ClosedLedger, Ledger, ValidatedTransaction } from '../ledger';
import { engineAnswer } from '../results';
import type { Session } from '../session';
import type { Command, Reply, Request } from './command';
import { tellPaths } from './path-find';
import { completeLedgers } from './server';

/** Only these streams send something. Clients may subscribe to others, as on public nodes. */
const [ledgerStream, transactionStream] = ['ledger', 'transactions'];

export const subscribe: Command = ({ ledger, session, request }) => {
  // Sets absorb duplicates, so subscribing twice doesn't double the messages.
  for (const stream of texts(request, 'streams')) session.streams.add(stream);
  for (const account of accountsOf(request)) session.accounts.add(account);
  // Looks at this request and not at the session, so a client that only adds accounts gets an
  // empty answer even if it already follows ledgers.
  const asksForLedgers = texts(request, 'streams').includes(ledgerStream);
  if (!asksForLedgers) return {};
  // These two members belong to the stream message and are left out of the answer.
  const { type, txn_count, ...state } = ledgerMessage(session, ledger.last);
  return state;
};

export const unsubscribe: Command = ({ session, request }) => {
  for (const stream of texts(request, 'streams')) session.streams.delete(stream);
  for (const account of accountsOf(request)) session.accounts.delete(account);
  return {};
};

function texts(request: Request, name: string): string[] {
  // A missing or null list counts as empty, which lets a request name only streams or only
  // accounts.
  const list = request[name] ?? [];
  if (!Array.isArray(list) || !list.every((item) => typeof item === 'string')) throw new CommandError('invalidParams');
  return list;
}

function accountsOf(request: Request): string[] {
  const accounts = texts(request, 'accounts');
  if (!accounts.every(isValidClassicAddress)) throw new CommandError('actMalformed');
  return accounts;
}

/** Sends the news of a closed ledger to a session. Each transaction is sent once. */
export function announce(ledger: Ledger, closed: ClosedLedger, session: Session): void {
  if (session.streams.has(ledgerStream)) session.send(ledgerMessage(session, closed));
  for (const transaction of closed.transactions) {
    // All reasons to send are joined into one condition. A payment between two watched accounts
    // gives one message, also when the transaction stream is on.
    const concerns = [...transaction.accounts].some((account) => session.accounts.has(account));
    if (concerns || session.streams.has(transactionStream)) session.send(transactionMessage(ledger, transaction));
  }
  tellPaths(ledger, session);
}

function ledgerMessage(session: Session, last: ClosedLedger) {
  const { id, baseFee, baseReserve, ownerReserve } = session.ledger.network;
  const closed = session.seen(last);
  return {
    type: 'ledgerClosed',
    fee_base: baseFee,
    fee_ref: baseFee,
    ledger_hash: closed.hash,
    ledger_index: closed.index,
    ledger_time: closed.closeTime,
    network_id: id,
    reserve_base: baseReserve,
    reserve_inc: ownerReserve,
    txn_count: closed.transactions.length,
    validated_ledgers: completeLedgers(session),
  };
}

/**
 * The inner `ledger` is the closed ledger that holds the transaction; the first parameter only
 * supplies the network.
 */
function transactionMessage({ network }: Ledger, { tx, hash, ctid, meta, ledger }: ValidatedTransaction): Reply {
  return {
    type: 'transaction',
    ctid,
    ...engineAnswer(network, meta.TransactionResult),
    ledger_hash: ledger.hash,
    ledger_index: ledger.index,
    meta,
    status: 'closed',
    transaction: { ...tx, date: ledger.closeTime, hash, ledger_index: ledger.index },
    validated: true,
  };
}

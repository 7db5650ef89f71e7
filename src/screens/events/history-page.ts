/**
 * Asks the node for the transactions of an account, page by page.
 *
 * A page begins with a ledger, not with the marker of the page before: a marker is only good for some minutes, and only
 * for the node that has sent it. By the next page, the app may use another node.
 */
import { numberOf, recordOf, recordsOf, textOf } from '#/base/unknown';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';

/** A transaction with its metadata, as a node sends it. */
export type HistoryEntry = Record<string, unknown>;

export interface HistoryPage {
  entries: HistoryEntry[];
  /** The newest ledger that may have further transactions. */
  next: number;
  /** The oldest ledger that the node knows. */
  first: number;
}

export const hashOf = ({ tx }: HistoryEntry): string => textOf(recordOf(tx).hash) ?? '';
export const ledgerOf = ({ tx }: HistoryEntry): number => numberOf(recordOf(tx).ledger_index) ?? 0;

/** What a page follows. A page may end in the middle of a ledger, so the next one begins with the same ledger. */
export interface Place {
  ledger: number;
  /** The ledgers of all transactions that are known so far, by hash. */
  known: Map<string, number>;
}

/** Resolves to the latest transactions, or to those after `place`. Unless the history has ended, some are new. */
export async function askPage(account: string, size: number, place?: Place, marker?: unknown): Promise<HistoryPage> {
  const { ledger, known = new Map<string, number>() } = place ?? {};
  const limit = size + [...known.values()].filter((index) => index === ledger).length;
  const answer = LedgerService.getTransactions(account, marker, limit, ledger);
  const reply = await answer.catch((failure): Record<string, unknown> => {
    const isTooOld = ledger !== undefined && failure instanceof NodeRefusal && failure.code === 'lgrIdxsInvalid';
    if (isTooOld) return { transactions: [], ledger_index_min: ledger + 1 };
    throw failure;
  });
  const { error, transactions, marker: rest } = reply;
  // An unknown account has no transactions.
  if (!error && !Array.isArray(transactions)) throw new Error('The node told no transactions.');

  const entries = recordsOf(transactions);
  const first = numberOf(reply.ledger_index_min) ?? 0;
  // A page may be short or empty. Only the marker tells whether there are more.
  if (rest === undefined || JSON.stringify(rest) === JSON.stringify(marker)) return { entries, next: first - 1, first };
  const isNew = entries.some((entry) => !known.has(hashOf(entry)));
  return isNew ? { entries, next: Math.min(...entries.map(ledgerOf)), first } : askPage(account, size, place, rest);
}

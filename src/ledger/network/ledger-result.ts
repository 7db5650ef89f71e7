/**
 * Finds out what has become of a signed transaction. If a validated ledger has it, its result is certain. It will never
 * arrive if another transaction has used its number or ticket, or if none of the ledgers that could include it has it.
 * In all other cases it may still arrive, so it must not be paid again.
 */
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { numberOf, recordOf, recordsOf } from '#/base/unknown';
import type { Json } from '#/ledger/model/fields';
import { oneAtATime } from '#/platform/one-at-a-time';
import { NetworkService } from './network-service';
import { refusalIn } from './node-refusal';
import { PAGE } from './pages';
import { codeOf, errorOf, type Reply } from './reply';
import type { Verdict } from './submit-verdict';

/** What the app stores about a transaction until its result is certain. */
export interface Pending {
  hash: string;
  /** Only ledgers from this one to `lastLedger` can include it. */
  firstLedger: number;
  lastLedger: number;
  /** The address of the node, and the key of its network. */
  to: string;
  nodetype: string;
  /** What the transaction uses up. Earlier versions of the app didn't store these. */
  account?: string;
  sequence?: number;
  ticket?: number;
}

/** The result of a transaction that no ledger has included, and that none can include any more. */
export const NEVER = 'tefMAX_LEDGER';

/** The sequence number or ticket was used, either by another transaction or by this one. */
const taken = new Set(['tefPAST_SEQ', 'tefNO_TICKET']);

/** The largest number of ledgers that nodes search in one request. */
const WIDEST_RANGE = 1000;

/** Returns the transaction's result if the node has found it in a validated ledger. */
export const resultIn = ({ validated, meta }: Reply): string | undefined =>
  validated === true ? codeOf(recordOf(meta).TransactionResult) : undefined;

export const lastLedger = (): number => NetworkService.connection?.getState().ledger.last ?? 0;

interface Search {
  /** Milliseconds. */
  patience?: number;
  /** Also looks before the next ledger, because an earlier one may have the transaction already. */
  atOnce?: boolean;
}

/**
 * Calls `look` with each new ledger until it finds something, usually for 30 seconds. The time starts again when the app
 * returns to the front, because it gets no ledgers while it sleeps. Never rejects.
 */
export function withEachLedger<Found>(
  look: () => Promise<Found | undefined>,
  { patience = 30_000, atOnce = false }: Search = {},
): Promise<Found | undefined> {
  const { connection } = NetworkService;
  const { id } = NetworkService.getNetwork();
  return new Promise((resolve) => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const end = (found?: Found) => {
      clearTimeout(timer);
      AppService.off('appStateChange', wait);
      NetworkService.offEvent('ledger', search);
      connection?.off('offline', search);
      resolve(found);
    };
    const search = async () => {
      const found = await look().catch(() => undefined);
      // Another network doesn't know the transaction.
      if (found && NetworkService.getNetwork().id.equals(id)) end(found);
    };
    const wait = (state: AppStateStatus) => {
      clearTimeout(timer);
      if (state !== AppStateStatus.Inactive) timer = setTimeout(end, patience);
    };
    wait(AppService.currentAppState);
    AppService.on('appStateChange', wait);
    NetworkService.onEvent('ledger', search);
    // This request waits for the next connection. The app searches faster for a node while a request waits.
    connection?.on('offline', search);
    if (atOnce) void search();
  });
}

export async function isInLedger(transaction: string): Promise<boolean> {
  const { validated } = await NetworkService.ask({ command: 'tx', transaction, binary: false });
  return validated === true;
}

/**
 * Call it when a node has refused the transaction because of its number, its expiry or its keys. Nodes check the number
 * first: if the same transaction has already reached the ledger through another node, this one answers that the number
 * was used. "accepted": a validated ledger has it. "refused": no ledger will ever have it, unless somebody submits it
 * again. Never rejects.
 */
export async function verifyRefusal(transaction: Json, hash: string, code: string): Promise<Verdict> {
  // The ledger that was open when the node refused the transaction.
  const open = lastLedger() + 1;
  const decisive = code === NEVER ? Number(transaction.LastLedgerSequence ?? open) : open;
  // The list of the account's transactions is long. On a slow connection, several requests would delay each other.
  const findRival = oneAtATime(() => hasRival(transaction, hash));
  const look = async (): Promise<Verdict | undefined> => {
    const closed = lastLedger();
    if (await isInLedger(hash)) return 'accepted';
    // The answer includes what had closed before the request. After a lost connection, it may come from a node that is late.
    const searched = Math.min(closed, lastLedger());
    const isLost = taken.has(code) ? await findRival() : searched >= decisive;
    return isLost ? 'refused' : undefined;
  };
  return (await withEachLedger(look, { atOnce: true })) ?? 'unknown';
}

/** `true` if another transaction of the account has used the same number or ticket. */
async function hasRival({ Account, Sequence, TicketSequence }: Json, hash: string): Promise<boolean> {
  const request = { command: 'account_tx', account: Account, limit: PAGE, binary: false };
  const { transactions } = await NetworkService.ask(request);
  return recordsOf(transactions).some(({ validated, tx }) => {
    const other = recordOf(tx);
    const isInPlace = other.Sequence === Sequence && other.TicketSequence === TicketSequence;
    return validated === true && other.Account === Account && isInPlace && other.hash !== hash;
  });
}

/**
 * Searches the ledgers that may have the transaction, also after a restart of the app. Returns `undefined` as long as
 * the result isn't certain. The next search continues where this one has ended.
 */
export async function searchResult(pending: Pending): Promise<string | undefined> {
  const { hash, nodetype } = pending;
  const lastLedger = pending.account ? await findLastChance(pending) : pending.lastLedger;
  while (pending.firstLedger <= lastLedger) {
    const { firstLedger: min_ledger } = pending;
    const max_ledger = Math.min(min_ledger + WIDEST_RANGE, lastLedger);
    const question = { command: 'tx', transaction: hash, binary: false, min_ledger, max_ledger };
    const reply = await NetworkService.sendTo(nodetype, question);
    if (errorOf(reply) !== 'txnNotFound' || reply.searched_all !== true) return resultIn(reply);
    // The node knows all these ledgers, and none has the transaction.
    pending.firstLedger = max_ledger + 1;
  }
  return NEVER;
}

/** Some servers get new ledgers up to a minute late. */
const LATEST = 20;

/** Returns `true` when no ledger can include the transaction any more, and every server knows the last one that could. */
export async function isExpired({ lastLedger, nodetype }: Pending): Promise<boolean> {
  const { ledger_index } = await NetworkService.sendTo(nodetype, { command: 'ledger', ledger_index: 'validated' });
  return (numberOf(ledger_index) ?? 0) > lastLedger + LATEST;
}

/**
 * Finds the last ledger that can include the transaction. Usually that is the one in which it expires. If another
 * transaction of the account has used its number or ticket, it is an earlier one.
 */
async function findLastChance({ lastLedger, nodetype, account, sequence, ticket }: Pending): Promise<number> {
  const ask = (question: object) => NetworkService.sendTo(nodetype, { ledger_index: 'validated', ...question });
  const reply = await ask({ command: 'account_info', account });
  const ledger_index = numberOf(reply.ledger_index);
  const next = numberOf(recordOf(reply.account_data).Sequence);
  // A ticket has a number, too. If that number is still to come, the ticket may yet be made.
  const isPast = ledger_index !== undefined && next !== undefined && next > (ticket || (sequence ?? next));
  if (!isPast || ledger_index >= lastLedger) return lastLedger;
  if (!ticket) return ledger_index;
  const entry = await ask({ command: 'ledger_entry', ticket: { account, ticket_seq: ticket }, ledger_index });
  const isGone = 'error' in entry && !refusalIn(entry);
  return isGone ? ledger_index : lastLedger;
}

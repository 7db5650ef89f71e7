/**
 * Finds out what happened to a transaction that a node has refused because of its sequence number, its expiry or its
 * keys.
 *
 * Nodes check the number first. If the same transaction has already reached the ledger through another node, this one
 * answers that the number was used, although this very transaction has used it. Only the ledger can tell the
 * difference.
 */
import { recordOf, recordsOf } from '#/base/unknown';
import type { Json } from '#/ledger/model/fields';
import { NetworkService } from './network-service';
import { PAGE } from './pages';
import type { Verdict } from './submit-verdict';

/** The sequence number or ticket was used, either by another transaction or by this one. */
const taken = new Set(['tefPAST_SEQ', 'tefNO_TICKET']);
const EXPIRED = 'tefMAX_LEDGER';

const LONGEST_LOOK_MS = 30_000;

/**
 * Checks each new ledger until the result is certain. "accepted": a validated ledger has the transaction. "refused": no
 * ledger will ever have it, unless somebody submits it again. Never rejects.
 */
export async function verifyRefusal(transaction: Json, hash: string, code: string): Promise<Verdict> {
  const network = NetworkService.getNetwork();
  const end = Date.now() + LONGEST_LOOK_MS;
  // The ledger that was open when the node refused the transaction.
  const open = lastLedger() + 1;
  const decisive = code === EXPIRED ? Number(transaction.LastLedgerSequence ?? open) : open;
  while (Date.now() < end) {
    const verdict = await look(transaction, hash, taken.has(code) ? undefined : decisive).catch(() => undefined);
    // The new network doesn't know the transaction.
    if (NetworkService.getNetwork() !== network) break;
    if (verdict) return verdict;
    await nextLedger(end - Date.now());
  }
  return 'unknown';
}

/**
 * Returns `undefined` while the result isn't certain. Without `decisive`, only another transaction with the same number
 * proves a refusal.
 */
async function look(transaction: Json, hash: string, decisive?: number): Promise<Verdict | undefined> {
  // Read before the request, so that the node's answer includes this ledger.
  const closed = lastLedger();
  if (await isValidated(hash)) return 'accepted';
  const isLost = decisive === undefined ? await hasRival(transaction, hash) : closed >= decisive;
  return isLost ? 'refused' : undefined;
}

/** Resolves to `true` as soon as a validated ledger has the transaction, and to `false` if `isOver` is true before. */
export async function isInLedger(hash: string, isOver: () => boolean): Promise<boolean> {
  while (!isOver()) {
    if (await isValidated(hash).catch(() => false)) return true;
    await nextLedger(LONGEST_LOOK_MS);
  }
  return false;
}

export const lastLedger = (): number => NetworkService.connection?.getState().ledger.last ?? 0;

async function isValidated(transaction: string): Promise<boolean> {
  const { validated } = await NetworkService.ask({ command: 'tx', transaction, binary: false });
  return validated === true;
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

function nextLedger(patience: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      NetworkService.offEvent('ledger', end);
      resolve();
    };
    const timer = setTimeout(end, patience);
    NetworkService.onEvent('ledger', end);
  });
}

/**
 * What has become of a transaction that a node refuses because of its number, its time or its keys.
 *
 * Nodes look at the number first. Whoever has submitted the same transaction elsewhere hears that it has "passed", although it
 * is this very one that has used it up: only the ledger can say which it was.
 */
import { recordOf, recordsOf } from '#/base/unknown';
import { NetworkService } from './network-service';
import { PAGE } from './pages';
import type { Verdict } from './submit-verdict';

/** Another transaction has used the number or the ticket, or this one has. */
const taken = new Set(['tefPAST_SEQ', 'tefNO_TICKET']);
const EXPIRED = 'tefMAX_LEDGER';

const LONGEST_LOOK_MS = 30_000;

export type Members = Record<string, unknown>;

/**
 * With every ledger that closes, until it is certain: "accepted" when a validated ledger has it, "refused" when none ever will,
 * unless somebody submits it anew. Never rejects.
 */
export async function verifyRefusal(transaction: Members, hash: string, code: string): Promise<Verdict> {
  const network = NetworkService.getNetwork();
  const end = Date.now() + LONGEST_LOOK_MS;
  // The ledger that was open when the node refused it.
  const open = lastLedger() + 1;
  const decisive = code === EXPIRED ? Number(transaction.LastLedgerSequence ?? open) : open;
  while (Date.now() < end) {
    const verdict = await look(transaction, hash, taken.has(code) ? undefined : decisive).catch(() => undefined);
    // Another network knows nothing of it.
    if (NetworkService.getNetwork() !== network) break;
    if (verdict) return verdict;
    await nextLedger(end - Date.now());
  }
  return 'unknown';
}

/** Nothing while it isn't certain. Without a decisive ledger, only another transaction in its place speaks against it. */
async function look(transaction: Members, hash: string, decisive?: number): Promise<Verdict | undefined> {
  // Before the question: the answer knows this ledger.
  const closed = lastLedger();
  if (await isValidated(hash)) return 'accepted';
  const isLost = decisive === undefined ? await hasRival(transaction, hash) : closed >= decisive;
  return isLost ? 'refused' : undefined;
}

export const lastLedger = (): number => NetworkService.connection?.getState().ledger.last ?? 0;

async function isValidated(transaction: string): Promise<boolean> {
  const { validated } = await NetworkService.ask({ command: 'tx', transaction, binary: false });
  return validated === true;
}

/** Another transaction of the account in its place. */
async function hasRival({ Account, Sequence, TicketSequence }: Members, hash: string): Promise<boolean> {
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

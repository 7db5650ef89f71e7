/**
 * Finds the result of a transaction after the app has stopped waiting for it, because people would pay again without it.
 */
import type { SignableTransaction } from '#/ledger/model/factory';
import { NEVER, type Pending, searchResult } from '#/ledger/network/ledger-result';
import { LedgerService, type SubmitResult } from '#/ledger/network/ledger-service';

/** How often the ledger is searched. Each time takes half a minute. */
const MOST_SEARCHES = 20;

/**
 * Resolves to `true` when the ledger has proved the result, unless people have left the screen before. `answer` is the
 * result of the submission. It becomes a refusal when no ledger can have the transaction any more.
 */
export async function awaitLateResult(
  transaction: SignableTransaction,
  answer: SubmitResult,
  pending: Pending,
  isLeft: () => boolean,
): Promise<boolean> {
  for (let search = 0; search < MOST_SEARCHES; search += 1) {
    await transaction.verify();
    if (isLeft()) return false;
    const isExpired = LedgerService.getLedgerStatus().LastLedger > pending.lastLedger;
    const result = isExpired ? await searchResult(pending).catch(() => undefined) : undefined;
    if (result === NEVER) Object.assign(answer, { outcome: 'refused', engineResult: NEVER, message: '' });
    if (transaction.FinalResult.outcome !== 'unconfirmed') return true;
  }
  return false;
}

/**
 * Finds the result of a transaction after the app has stopped waiting for it, because people would pay again without it.
 */
import { Localize } from '#/base/localize';
import { recordOf } from '#/base/unknown';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService, type SubmitResult } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { NEVER, type Pending, searchResult } from '#/services/payload/signed-requests';

/** Milliseconds. People who think that a payment has failed pay again soon. */
const MEMORY = 10 * 60_000;

/** How often the ledger is searched. Each time takes half a minute. */
const MOST_SEARCHES = 20;

/** What the payments whose result people haven't seen pay to whom, by their hashes. */
const doubtful = new Map<string, string>();

function keyOf({ JsonForSigning }: SignableTransaction, payer?: string): string | undefined {
  const { TransactionType, Destination, DestinationTag, Amount } = JsonForSigning;
  if (TransactionType !== 'Payment') return undefined;
  return JSON.stringify([NetworkService.getNetwork().key, payer, Destination, DestinationTag, Amount]);
}

/**
 * Resolves to `true` when the ledger has proved the result, unless people have left the screen before. `answer` is the
 * result of the submission. It becomes a refusal when no ledger can have the transaction any more.
 */
export async function findLateResult(
  transaction: SignableTransaction,
  answer: SubmitResult,
  pending: Pending,
  isLeft: () => boolean,
): Promise<boolean> {
  const key = keyOf(transaction, transaction.Account);
  if (key) doubtful.set(pending.hash, key);
  setTimeout(() => doubtful.delete(pending.hash), MEMORY);
  for (let search = 0; search < MOST_SEARCHES; search += 1) {
    await transaction.verify();
    if (isLeft()) return false;
    const isExpired = LedgerService.getLedgerStatus().LastLedger > pending.lastLedger;
    const result = isExpired ? await searchResult(pending).catch(() => undefined) : undefined;
    if (result === NEVER) Object.assign(answer, { outcome: 'refused', engineResult: NEVER, message: '' });
    if (transaction.FinalResult.outcome === 'unconfirmed') continue;
    doubtful.delete(pending.hash);
    return true;
  }
  return false;
}

/**
 * Rejects once if the same payment has arrived after people had left its screen. `place` settles when the new one has
 * its sequence number. If the earlier one arrives later than that, the ledger accepts only one of them.
 */
export async function checkEarlier(transaction: SignableTransaction, payer: string, place: Promise<void>) {
  const key = keyOf(transaction, payer);
  const earlier = [...doubtful].filter(([, other]) => other === key);
  if (earlier.length > 0) await place;
  for (const [hash] of earlier) {
    const { validated, meta } = await LedgerService.getTransaction(hash);
    if (validated !== true || recordOf(meta).TransactionResult !== 'tesSUCCESS') continue;
    // People read the error only if the run still goes on.
    transaction.agreement.throwIfAborted();
    doubtful.delete(hash);
    throw new Error(Localize.t('errors.tefPAST_SEQ'));
  }
}

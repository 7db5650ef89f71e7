/**
 * Decides which transactions the list hides: failed ones, and those that the user doesn't want to see.
 */
import { AppConfig } from '#/base/constants';
import { recordOf, textOf } from '#/base/unknown';
import { isAnswer, ResolverService } from '#/services/resolver-service';
import { CoreRepository } from '#/storage/repositories';
import type { HistoryEntry } from './history-page';

/**
 * Failed transactions are hidden, except those that a hook has rejected: the sender couldn't know that this would
 * happen.
 */
const shownResults: unknown[] = ['tesSUCCESS', 'tecHOOK_REJECTED'];

/** Checks only what the ledger knows, not the sender. For that, see `isBlocked`. */
export function isShown({ tx, meta }: HistoryEntry): boolean {
  const { TransactionType, Destination } = recordOf(tx);
  if (!shownResults.includes(recordOf(meta).TransactionResult)) return false;
  const isServiceFee = TransactionType === 'Payment' && Destination === AppConfig.feeAccount;
  return !(isServiceFee && CoreRepository.getSettings().hideServiceFeeTransactions);
}

/**
 * Resolves to `true` if the account got this payment from a sender that the backend has blocked, and to `undefined` if
 * the backend couldn't be asked. This may take a while.
 */
export async function isBlocked({ tx }: HistoryEntry, address: string): Promise<boolean | undefined> {
  const { TransactionType, Account, Destination } = recordOf(tx);
  const sender = textOf(Account);
  if (TransactionType !== 'Payment' || Destination !== address || !sender || sender === address) return false;
  if (!CoreRepository.getSettings().hideAdvisoryTransactions) return false;
  const info = await ResolverService.getAccountName(sender);
  return isAnswer(info) ? info.blocked === true : undefined;
}

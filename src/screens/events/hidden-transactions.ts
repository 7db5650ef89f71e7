/**
 * What the list leaves out: failures, and what the user doesn't want to see.
 */
import { AppConfig } from '#/base/constants';
import { recordOf, textOf } from '#/base/unknown';
import { isAnswer, ResolverService } from '#/services/resolver-service';
import { CoreRepository } from '#/storage/repositories';

/** A transaction with its metadata, as a node tells it. */
export type Entry = Record<string, unknown>;

/** A hook's rejection tells something that the sender didn't know. */
const shownResults: unknown[] = ['tesSUCCESS', 'tecHOOK_REJECTED'];

/** As far as the ledger alone tells. */
export function isShown({ tx, meta }: Entry): boolean {
  const { TransactionType, Destination } = recordOf(tx);
  if (!shownResults.includes(recordOf(meta).TransactionResult)) return false;
  const isServiceFee = TransactionType === 'Payment' && Destination === AppConfig.feeAccount;
  return !(isServiceFee && CoreRepository.getSettings().hideServiceFeeTransactions);
}

/**
 * Whether the account was paid by someone whom the backend has blocked. The backend may take its time, and when it couldn't
 * be asked, nobody knows.
 */
export async function isBlocked({ tx }: Entry, address: string): Promise<boolean | undefined> {
  const { TransactionType, Account, Destination } = recordOf(tx);
  const sender = textOf(Account);
  if (TransactionType !== 'Payment' || Destination !== address || !sender || sender === address) return false;
  if (!CoreRepository.getSettings().hideAdvisoryTransactions) return false;
  const info = await ResolverService.getAccountName(sender);
  return isAnswer(info) ? info.blocked === true : undefined;
}

/**
 * What the list leaves out: failures, and what the user doesn't want to see.
 */
import { AppConfig } from '#/base/constants';
import { recordOf, textOf } from '#/base/unknown';
import { ResolverService } from '#/services/resolver-service';
import { CoreRepository } from '#/storage/repositories';

type Entry = Record<string, unknown>;

/** A hook's rejection tells something that the sender didn't know. */
const shownResults: unknown[] = ['tesSUCCESS', 'tecHOOK_REJECTED'];

/** As far as the ledger alone tells. */
export function isShown({ tx, meta }: Entry): boolean {
  const { TransactionType, Destination } = recordOf(tx);
  if (!shownResults.includes(recordOf(meta).TransactionResult)) return false;
  const isServiceFee = TransactionType === 'Payment' && Destination === AppConfig.feeAccount;
  return !(isServiceFee && CoreRepository.getSettings().hideServiceFeeTransactions);
}

/** Whether the account was paid by someone whom the backend has blocked. The backend may take its time. */
export async function isBlocked({ tx }: Entry, address: string): Promise<boolean> {
  const { TransactionType, Account, Destination } = recordOf(tx);
  const sender = textOf(Account);
  if (TransactionType !== 'Payment' || Destination !== address || !sender || sender === address) return false;
  if (!CoreRepository.getSettings().hideAdvisoryTransactions) return false;
  return (await ResolverService.getAccountName(sender)).blocked === true;
}

/**
 * What the list leaves out: failures, and what the user doesn't want to see.
 */
import { AppConfig } from '#/base/constants';
import { recordOf, textOf } from '#/ledger/network/reply';
import { ResolverService } from '#/services/resolver-service';
import { CoreRepository } from '#/storage/repositories';

/** A hook's rejection tells something that the sender didn't know. */
const shownResults: unknown[] = ['tesSUCCESS', 'tecHOOK_REJECTED'];

export async function isShown(entry: Record<string, unknown>, address: string): Promise<boolean> {
  const { TransactionType, Account, Destination } = recordOf(entry.tx);
  if (!shownResults.includes(recordOf(entry.meta).TransactionResult)) return false;
  if (TransactionType !== 'Payment') return true;

  const { hideServiceFeeTransactions, hideAdvisoryTransactions } = CoreRepository.getSettings();
  if (hideServiceFeeTransactions && Destination === AppConfig.feeAccount) return false;
  const sender = textOf(Account);
  if (!hideAdvisoryTransactions || !sender || sender === address || Destination !== address) return true;
  const { blocked } = await ResolverService.getAccountName(sender);
  return !blocked;
}

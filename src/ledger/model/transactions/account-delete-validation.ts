/**
 * Checks whether an account can be deleted. The ledger would refuse it, too, but it would keep the fee, which is high.
 */

import { Localize } from '#/base/localize';
import { numberOf, recordOf } from '#/base/unknown';
import type { Validation } from '#/ledger/model/family';
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';
import { LedgerService } from '#/ledger/network/ledger-service';
import { errorOf } from '#/ledger/network/reply';
import type { AccountDelete } from './account-delete';

/** The account's next sequence number must be this much lower than the ledger's index. */
const LEDGERS_OF_REST = 256;

/**
 * The comparison comes first because it needs no request. Two missing addresses both become empty
 * texts, so they count as equal and stop here too. The first check that fails throws, and the
 * later ones don't run.
 */
export const AccountDeleteValidation: Validation<AccountDelete> = async (transaction) => {
  const { Account = '', Destination = '', DestinationTag } = transaction;
  if (Account === Destination) throw new Error(Localize.t('account.destinationAccountAndSourceCannotBeSame'));
  const blockers = await LedgerService.getAccountBlockerObjects(Account);
  if (blockers.length > 0) throw new Error(Localize.t('account.deleteAccountObjectsExistError'));
  await checkAge(Account);
  await checkDestination(Destination, DestinationTag);
};

async function checkAge(account: string) {
  const { LastLedger } = LedgerService.getLedgerStatus();
  if (LastLedger === 0) throw new Error(Localize.t('account.unableToFetchLedgerSequence'));
  // The original error stays available as the cause of the translated one.
  const sequence = await LedgerService.getAccountSequence(account).catch((cause) => {
    throw new Error(Localize.t('account.unableGetAccountInfo'), { cause });
  });
  // With sequence 1000 and last ledger 1200, 56 ledgers remain, and the error names that number.
  // From ledger 1256 on, the result is 0 or less and the check passes.
  const remainingSequence = sequence + LEDGERS_OF_REST - LastLedger;
  if (remainingSequence > 0) {
    throw new Error(Localize.t('account.deleteAccountSequenceIsNotEnoughError', { remainingSequence }));
  }
}

async function checkDestination(destination: string, tag: number | undefined) {
  // A failed request becomes `undefined`, so `flags` is `undefined` as well and the general error
  // below is thrown.
  const reply = await LedgerService.getAccountInfo(destination).catch(() => undefined);
  const failure = reply && errorOf(reply);
  // This must come before the general check, which would otherwise hide the more precise message.
  if (failure === 'actNotFound') throw new Error(Localize.t('account.destinationAccountIsNotActivated'));
  const flags = numberOf(recordOf(reply?.account_data).Flags);
  if (failure || flags === undefined) throw new Error(Localize.t('account.unableGetDestinationAccountInfo'));
  // Tag 0 counts as a tag, since only `undefined` is refused.
  if (flags & LedgerEntryFlags.AccountRoot.lsfRequireDestTag && tag === undefined) {
    throw new Error(Localize.t('account.destinationAddressRequiredDestinationTag'));
  }
}

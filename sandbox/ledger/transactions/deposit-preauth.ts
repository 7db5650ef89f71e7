/*
 * Adds or removes the entry for one pair of accounts. Its key is derived from both, so a single
 * lookup serves to refuse a duplicate and to find the entry that is to be removed.
 */
import { disown, findAccount, own } from '../accounts';
import { depositPreauthKey } from '../keys';
import { demand } from '../results';
import { transactionType } from './transaction-type';

/** Allows another account to pay into an account that refuses payments from strangers. */
export const depositPreauth = transactionType({
  optional: ['Authorize', 'Unauthorize'],
  apply(context) {
    const { tx, view } = context;
    const { Account, Authorize, Unauthorize } = tx;
    const other = Authorize ?? Unauthorize;
    demand(other && !(Authorize && Unauthorize), 'temMALFORMED');
    demand(other !== Account, 'temCANNOT_PREAUTH_SELF');
    const index = depositPreauthKey(Account, other);
    const isThere = view.find('DepositPreauth', index) !== undefined;
    // Only adding requires that the other account exists. A permission can thus still be withdrawn
    // after that account was deleted.
    if (Authorize) {
      demand(findAccount(view, Authorize), 'tecNO_TARGET');
      demand(!isThere, 'tecDUPLICATE');
      own(context);
      view.set(index, { LedgerEntryType: 'DepositPreauth', Account, Authorize, Flags: 0, OwnerNode: '0' });
    } else {
      demand(isThere, 'tecNO_ENTRY');
      view.delete(index);
      disown(view, Account);
    }
  },
});

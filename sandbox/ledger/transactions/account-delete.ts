import { findDestination, pay } from '../accounts';
import { accountKey } from '../keys';
import { deletionBlockers, entriesOf } from '../owned-entries';
import { demand } from '../results';
import { transactionType } from './transaction-type';

/** By so many ledgers an account's next number must lie back. */
const waitingTime = 255;

export const accountDelete = transactionType({
  required: ['Destination'],
  optional: ['DestinationTag'],
  /** An owner's reserve in all. */
  extraFee: (_, { ownerReserve, baseFee }) => ownerReserve - baseFee,
  apply(context) {
    const { tx, view, account, ledgerIndex, outcome } = context;
    const { Account, Destination } = tx;
    demand(Account !== Destination, 'temDST_IS_SRC');
    const destination = findDestination(context, Destination);
    demand(account.Sequence + waitingTime <= ledgerIndex, 'tecTOO_SOON');
    const entries = entriesOf(view, Account);
    demand(!entries.some(({ LedgerEntryType }) => deletionBlockers.has(LedgerEntryType)), 'tecHAS_OBLIGATIONS');

    for (const { index } of entries) view.delete(index);
    outcome.delivered = account.Balance;
    pay(destination, account.Balance);
    account.Balance = '0';
    view.delete(accountKey(Account));
  },
});

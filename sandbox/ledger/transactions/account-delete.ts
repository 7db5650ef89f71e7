import { findDestination, pay } from '../accounts';
import { accountKey } from '../keys';
import { deletionBlockers, entriesOf } from '../owned-entries';
import { demand } from '../results';
import { transactionType } from './transaction-type';

/** The sequence number of the account must be at least this much lower than the ledger's index. */
const waitingTime = 255;

export const accountDelete = transactionType({
  required: ['Destination'],
  optional: ['DestinationTag'],
  /** The fee is as high as the reserve for one entry. */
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

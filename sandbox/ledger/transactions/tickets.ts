/*
 * Sets aside a run of the sender's next sequence numbers, with a Ticket entry for each, and adds
 * them to the account's TicketCount.
 */
import { own } from '../accounts';
import { ticketKey } from '../keys';
import { demand } from '../results';
import { transactionType } from './transaction-type';

const most = 250;

export const ticketCreate = transactionType({
  required: ['TicketCount'],
  apply(context) {
    const { tx, view, account } = context;
    const { Account, TicketCount } = tx;
    demand(TicketCount >= 1 && TicketCount <= most, 'temINVALID_COUNT');
    own(context, TicketCount);
    // With Sequence 10 and a TicketCount of 3, the tickets are 10, 11 and 12, and the account goes
    // on at 13.
    for (let count = 0; count < TicketCount; count++) {
      // Tickets are the account's next sequence numbers, which are reserved for later.
      const TicketSequence = account.Sequence++;
      view.set(ticketKey(Account, TicketSequence), {
        LedgerEntryType: 'Ticket',
        Account,
        Flags: 0,
        OwnerNode: '0',
        TicketSequence,
      });
    }
    account.TicketCount = (account.TicketCount ?? 0) + TicketCount;
  },
});

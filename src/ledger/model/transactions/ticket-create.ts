/**
 * Sets numbers aside, under which transactions can be sent out of turn.
 */
import { type Explanation, line } from '#/ledger/model/explanation';
import { UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';

export class TicketCreate extends transaction('TicketCreate', { TicketCount: UInt32 }) {
  /** Known once the tickets are there. */
  get TicketsSequence(): number[] {
    return this.Meta.parseTicketSequences();
  }
}

export const TicketCreateInfo: Explanation<TicketCreate> = {
  label: 'events.createTicket',
  lines: ({ TicketCount: ticketCount, TicketsSequence }) => [
    line('events.itCreatesTicketForThisAccount', { ticketCount }),
    line('events.createdTicketsSequence', { ticketsSequence: TicketsSequence.join(', ') || undefined }),
  ],
};

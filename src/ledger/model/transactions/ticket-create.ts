/**
 * Reserves sequence numbers, so that transactions can be sent with them later.
 */
import { type Explanation, line, phrase } from '#/ledger/model/explanation';
import { UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';

export class TicketCreate extends transaction('TicketCreate', { TicketCount: UInt32 }) {
  /** Empty until the tickets exist. */
  get TicketsSequence(): number[] {
    return this.Meta.parseTicketSequences();
  }
}

export const TicketCreateInfo: Explanation<TicketCreate> = {
  label: 'events.createTicket',
  lines: ({ TicketCount: ticketCount, TicketsSequence }) => [
    line('events.itCreatesTicketForThisAccount', { ticketCount }),
    line('events.createdTicketsSequence', { ticketsSequence: phrase(TicketsSequence.join(', ') || undefined) }),
  ],
};

/**
 * A ticket: a reserved sequence number, with which a transaction can be sent later.
 */
import { Localize } from '#/base/localize';
import type { Explanation } from '#/ledger/model/explanation';
import { AccountID, UInt32 } from '#/ledger/model/fields';
import { ledgerObject } from './ledger-object';

export class Ticket extends ledgerObject('Ticket', { Account: AccountID, TicketSequence: UInt32 }) {}

export const TicketInfo: Explanation<Ticket> = {
  label: ({ TicketSequence }) => `${Localize.t('global.ticket')} #${TicketSequence ?? ''}`,
  lines: ({ TicketSequence }) => [`${Localize.t('global.ticketSequence')} #${TicketSequence ?? ''}`],
};

/**
 * Finds out how long ledgers can include a signed transaction. Usually that is until it expires. If another transaction
 * of the account has used its number or ticket, it is shorter.
 */
import { numberOf, recordOf } from '#/base/unknown';
import { NetworkService } from '#/ledger/network/network-service';
import { refusalIn } from '#/ledger/network/node-refusal';
import type { Pending } from './signed-requests';

/** Some servers get new ledgers up to a minute late. */
const LATEST = 20;

/** Returns `true` when no ledger can include the transaction any more, and every server knows the last one that could. */
export async function isExpired({ lastLedger, nodetype }: Pending): Promise<boolean> {
  const { ledger_index } = await NetworkService.sendTo(nodetype, { command: 'ledger', ledger_index: 'validated' });
  return (numberOf(ledger_index) ?? 0) > lastLedger + LATEST;
}

/** Returns the last ledger that can include the transaction. */
export async function findLastChance({ lastLedger, nodetype, account, sequence, ticket }: Pending): Promise<number> {
  const ask = (question: object) => NetworkService.sendTo(nodetype, { ledger_index: 'validated', ...question });
  const reply = await ask({ command: 'account_info', account });
  const ledger_index = numberOf(reply.ledger_index);
  const next = numberOf(recordOf(reply.account_data).Sequence);
  // A ticket has a number, too. If that number is still to come, the ticket may yet be made.
  const isPast = ledger_index !== undefined && next !== undefined && next > (ticket || (sequence ?? next));
  if (!isPast || ledger_index >= lastLedger) return lastLedger;
  if (!ticket) return ledger_index;
  const entry = await ask({ command: 'ledger_entry', ticket: { account, ticket_seq: ticket }, ledger_index });
  const isGone = 'error' in entry && !refusalIn(entry);
  return isGone ? ledger_index : lastLedger;
}

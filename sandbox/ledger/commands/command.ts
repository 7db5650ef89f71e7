/**
 * What a command gets to work with. To add one, write such a function and name it in `index.ts`.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { findAccount } from '../accounts';
import { CommandError } from '../command-error';
import type { AccountRoot } from '../entries';
import type { Ledger } from '../ledger';
import type { Session } from '../session';
import { type State, View } from '../view';

export type Request = Record<string, unknown>;
export type Reply = Record<string, unknown>;

export interface Call {
  ledger: Ledger;
  session: Session;
  request: Request;
  /** A submitted transaction is to get lost on its way. */
  isLost?: boolean;
}

export type Command = (call: Call) => Reply;

const isOfOpenLedger = ({ request }: Call) => request.ledger_index === 'current';

/** The entries that are asked about: those of the last ledger, or as they will be when all that waits is in. */
export const stateOf = (call: Call): State => (isOfOpenLedger(call) ? call.ledger.open : call.ledger.entries);

/** Which ledger the answer is of. Only the last one is kept with all that it holds. */
export function ledgerOf(call: Call): Reply {
  const { last } = call.ledger;
  if (isOfOpenLedger(call)) return { ledger_current_index: last.index + 1, validated: false };
  const { ledger_index = 'validated', ledger_hash } = call.request;
  const isLast = typeof ledger_index === 'string' || ledger_index === last.index;
  if (!isLast || (ledger_hash !== undefined && ledger_hash !== last.hash)) throw new CommandError('lgrNotFound');
  return { ledger_hash: last.hash, ledger_index: last.index, validated: true };
}

export function addressIn({ request }: Call, name = 'account'): string {
  const address = request[name];
  if (address === undefined) throw new CommandError('invalidParams', { error_message: `Missing field '${name}'.` });
  if (!isValidClassicAddress(address)) throw new CommandError('actMalformed');
  return address;
}

export function accountIn(call: Call): AccountRoot {
  const address = addressIn(call);
  const account = findAccount(new View(stateOf(call)), address);
  if (!account) throw new CommandError('actNotFound', { account: address, ...ledgerOf(call) });
  return account;
}

const [fewest, most] = [10, 400];

/** One page of a list. The marker says how many entries were told before. */
export function page<Item>({ request }: Call, items: Item[], usual = 200): { items: Item[]; marker?: string } {
  const limit = Math.min(Math.max(Number(request.limit) || usual, fewest), most);
  const start = Number(request.marker ?? 0);
  if (!Number.isInteger(start)) throw new CommandError('invalidParams', { error_message: "Invalid field 'marker'." });
  const end = start + limit;
  return { items: items.slice(start, end), ...(end < items.length && { marker: String(end) }) };
}

/**
 * What a command can work with. To add a command, write a function of the type `Command`, and name it in `index.ts`.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { findAccount } from '../accounts';
import { CommandError } from '../command-error';
import type { AccountRoot } from '../entries';
import type { ClosedLedger, Ledger } from '../ledger';
import type { Session } from '../session';
import { type State, View } from '../view';

export type Request = Record<string, unknown>;
export type Reply = Record<string, unknown>;

export interface Call {
  ledger: Ledger;
  session: Session;
  request: Request;
  /** The submitted transaction must get lost. */
  isLost?: boolean;
}

export type Command = (call: Call) => Reply;

const isOfOpenLedger = ({ request }: Call) => request.ledger_index === 'current';

/**
 * Returns the entries that the request asks about: those of a closed ledger, or those that include all waiting
 * transactions.
 */
export function stateOf(call: Call): State {
  if (isOfOpenLedger(call)) return call.ledger.open;
  const state = call.ledger.stateOf(closedLedgerOf(call).index);
  if (!state) throw new CommandError('lgrNotFound');
  return state;
}

/** Names the ledger that the answer is about. */
export function ledgerOf(call: Call): Reply {
  if (isOfOpenLedger(call)) return { ledger_current_index: call.ledger.last.index + 1, validated: false };
  const { hash, index } = closedLedgerOf(call);
  return { ledger_hash: hash, ledger_index: index, validated: true };
}

/** Returns the last closed ledger if the request names none. */
export function closedLedgerOf({ ledger, request }: Call): ClosedLedger {
  const { ledger_index = 'validated', ledger_hash } = request;
  const isNamed = ({ index, hash }: ClosedLedger) =>
    ledger_hash === undefined ? index === ledger_index : hash === ledger_hash;
  const isLast = ledger_hash === undefined && typeof ledger_index === 'string';
  const found = isLast ? ledger.last : ledger.closed.findLast(isNamed);
  if (!found) throw new CommandError('lgrNotFound');
  return found;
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

/** Returns one page of a list. The marker is the number of items on earlier pages. */
export function page<Item>({ request }: Call, items: Item[], usual = 200): { items: Item[]; marker?: string } {
  const limit = Math.min(Math.max(Number(request.limit) || usual, fewest), most);
  const start = Number(request.marker ?? 0);
  if (!Number.isInteger(start)) throw new CommandError('invalidParams', { error_message: "Invalid field 'marker'." });
  const end = start + limit;
  return { items: items.slice(start, end), ...(end < items.length && { marker: String(end) }) };
}

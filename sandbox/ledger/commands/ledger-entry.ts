/*
 * Looks up one ledger entry, whichever way the request names it. The request is first turned into
 * an index, trying plain index strings, then an account root, a trust line's two accounts, and
 * last the entries numbered per account. The index is then read from the ledger state that the
 * request selects, and the entry is returned with that index added.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { CommandError } from '../command-error';
import { accountKey, escrowKey, lineKey, offerKey, ticketKey } from '../keys';
import { type Command, ledgerOf, type Request, stateOf } from './command';

/** Members with which a request can name an entry by its index. */
const names = ['index', 'amendments', 'amm', 'check', 'nft_offer', 'nft_page', 'payment_channel', 'uri_token'];

/** Entries that are named by their account and the sequence number of the transaction that made them. */
const numbered = {
  escrow: { key: escrowKey, owner: 'owner', number: 'seq' },
  offer: { key: offerKey, owner: 'account', number: 'seq' },
  ticket: { key: ticketKey, owner: 'account', number: 'ticket_seq' },
};

export const ledgerEntry: Command = (call) => {
  const index = indexOf(call.request);
  const node = stateOf(call).get(index);
  if (!node) throw new CommandError('entryNotFound', { index, ...ledgerOf(call) });
  return { index, node: { ...node, index }, ...ledgerOf(call) };
};

function indexOf(request: Request): string {
  // The first string in the order of `names` wins, so a request with both `index` and `check` is
  // answered for `index`.
  for (const name of names) if (typeof request[name] === 'string') return request[name].toUpperCase();
  if (isValidClassicAddress(request.account_root)) return accountKey(request.account_root);

  // `Object(undefined)` is an empty object, so a request without this member falls through to the
  // next way of naming.
  const { accounts, currency } = Object(request.ripple_state);
  const [a, b] = Array.isArray(accounts) ? accounts : [];
  // Must come before the key is made, because no account has a trust line to itself.
  if (isValidClassicAddress(a) && a === b) throw new CommandError('malformedRequest');
  if (isValidClassicAddress(a) && isValidClassicAddress(b)) return lineKey(a, b, String(currency));
  for (const [type, { key, owner, number }] of Object.entries(numbered)) {
    const named = request[type];
    if (typeof named === 'string') return named.toUpperCase();
    const [account, sequence] = [Object(named)[owner], Object(named)[number]];
    if (isValidClassicAddress(account) && Number.isInteger(sequence)) return key(account, sequence);
  }
  throw new CommandError('invalidParams');
}

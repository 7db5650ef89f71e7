import { CommandError } from '../command-error';
import type { EntryType } from '../entries';
import { deletionBlockers, entriesOf } from '../owned-entries';
import { accountIn, type Command, ledgerOf, page, stateOf } from './command';

/** The key is the name that requests use. */
const types = new Map<unknown, EntryType>(
  Object.entries({
    amm: 'AMM',
    check: 'Check',
    escrow: 'Escrow',
    nft_offer: 'NFTokenOffer',
    nft_page: 'NFTokenPage',
    offer: 'Offer',
    payment_channel: 'PayChannel',
    signer_list: 'SignerList',
    state: 'RippleState',
    ticket: 'Ticket',
    uri_token: 'URIToken',
  }),
);

export const accountObjects: Command = (call) => {
  const { type, deletion_blockers_only } = call.request;
  const wanted = types.get(type);
  if (type !== undefined && !wanted)
    throw new CommandError('invalidParams', { error_message: "Invalid field 'type'." });
  const { Account } = accountIn(call);
  const objects = entriesOf(stateOf(call), Account).filter(
    ({ LedgerEntryType }) =>
      (!wanted || LedgerEntryType === wanted) && (!deletion_blockers_only || deletionBlockers.has(LedgerEntryType)),
  );
  const { items, marker } = page(call, objects);
  return { account: Account, account_objects: items, marker, limit: call.request.limit ?? 200, ...ledgerOf(call) };
};

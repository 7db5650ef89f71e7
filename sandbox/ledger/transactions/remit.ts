/*
 * Pays several amounts, hands over existing URI tokens and mints a new one in a single
 * transaction. A missing destination is created first, so that the later steps find an account to
 * credit. Payments and reserves alike go through send, and each works on the view that the steps
 * before it have changed.
 */
import { createAccount, disown, findAccount, findDestination } from '../accounts';
import { type Asset, assetOf, decimal, native, quantityOf } from '../amounts';
import { move, spendable } from '../funds';
import { demand, refuse } from '../results';
import { type Context, transactionType } from './transaction-type';
import { mintURIToken } from './uri-tokens';

/** Sends several amounts and tokens at once. The sender also pays the reserves for what is new at the destination. */
export const remit = transactionType({
  asset: 'XAH',
  required: ['Destination'],
  optional: ['Amounts', 'Blob', 'DestinationTag', 'Inform', 'InvoiceID', 'MintURIToken', 'URITokenIDs'],
  apply(context) {
    const { tx, view, network } = context;
    const { Account, Destination, Amounts = [], MintURIToken, URITokenIDs = [] } = tx;
    demand(Account !== Destination, 'temREDUNDANT');
    if (!findAccount(view, Destination)) {
      createAccount(context, Destination);
      send(context, native, network.baseReserve);
    }
    const destination = findDestination(context, Destination);
    for (const { AmountEntry } of Amounts) send(context, assetOf(AmountEntry.Amount), quantityOf(AmountEntry.Amount));

    // Each token that arrives costs the sender one ownerReserve. Two URITokenIDs and a minted
    // token move three and raise OwnerCount by 3.
    const add = () => {
      send(context, native, network.ownerReserve);
      destination.OwnerCount += 1;
    };
    for (const id of URITokenIDs) {
      const token = view.find('URIToken', id) ?? refuse('tecNO_ENTRY');
      // An id listed twice fails here, because the first round has already made Destination the
      // owner.
      demand(token.Owner === Account, 'tecNO_PERMISSION');
      token.Owner = Destination;
      disown(view, Account);
      add();
    }
    if (!MintURIToken) return;
    // This only writes the entry, so add must follow to count it.
    mintURIToken(view, MintURIToken, { Issuer: Account, Owner: Destination });
    add();
  },
});

function send({ tx, view, network }: Context, asset: Asset, amount: ReturnType<typeof decimal> | number): void {
  const { Account, Destination = '' } = tx;
  const value = decimal(String(amount));
  demand(spendable({ view, network }, Account, asset, Destination).gte(value), 'tecUNFUNDED_PAYMENT');
  move(view, asset, Account, Destination, value);
}

/**
 * Transactions for the tokens of networks with hooks. Each token has the address of its content.
 */
import { disown, findAccount, own } from '../accounts';
import { assetOf, isSameAsset, quantityOf } from '../amounts';
import type { URIToken } from '../entries';
import { has } from '../flags';
import { move, spendable } from '../funds';
import { uriTokenKey } from '../keys';
import { demand, refuse } from '../results';
import type { View } from '../view';
import { type Context, transactionType } from './transaction-type';

const burnable = 1;
const longestURI = 512;

export const uriTokenMint = transactionType({
  asset: 'XAH',
  required: ['URI'],
  optional: ['Amount', 'Destination', 'Digest'],
  apply(context) {
    const { tx, flags, view } = context;
    const { Account, Amount, Destination } = tx;
    demand(!Destination || findAccount(view, Destination), 'tecNO_DST');
    // Counts the token for the sender, which mintURIToken leaves to its callers.
    own(context);
    mintURIToken(view, { ...tx, Flags: flags }, { Issuer: Account, Owner: Account, Amount, Destination });
  },
});

type Content = Pick<URIToken, 'URI' | 'Digest'> & { Flags?: number };

/** `owner` must have the reserve for the token. */
export function mintURIToken(
  view: View,
  { URI, Digest, Flags = 0 }: Content,
  terms: Pick<URIToken, 'Issuer' | 'Owner' | 'Amount' | 'Destination'>,
): void {
  demand(URI !== '' && URI.length <= longestURI, 'temMALFORMED');
  // The key comes from issuer and URI, so an issuer can't mint the same URI again while the first
  // token exists.
  const index = uriTokenKey(terms.Issuer, URI);
  demand(!view.find('URIToken', index), 'tecDUPLICATE');
  // Keeps only the burnable bit, so flags of 5 are stored as 1. The terms may include a price,
  // which puts the token up for sale at once.
  view.set(index, { LedgerEntryType: 'URIToken', Digest, Flags: Flags & burnable, OwnerNode: '0', URI, ...terms });
}

export const uriTokenBurn = transactionType({
  asset: 'XAH',
  required: ['URITokenID'],
  apply(context) {
    const { tx, view } = context;
    const { Owner, Issuer, Flags } = findToken(context);
    // The owner may burn a token at will, its issuer only if it was minted as burnable.
    const mayBurn = Owner === tx.Account || (Issuer === tx.Account && has(Flags, burnable));
    demand(mayBurn, 'tecNO_PERMISSION');
    view.delete(tx.URITokenID);
    // The entry counts for its owner, who isn't the sender when the issuer burns it.
    disown(view, Owner);
  },
});

export const uriTokenCreateSellOffer = transactionType({
  asset: 'XAH',
  required: ['Amount', 'URITokenID'],
  optional: ['Destination'],
  apply(context) {
    const { tx, view } = context;
    const token = ownToken(context);
    demand(!tx.Destination || findAccount(view, tx.Destination), 'tecNO_DST');
    token.Amount = tx.Amount;
    // Replaces the earlier terms as a whole. Without a Destination, the token is open to any buyer
    // again, even if the last offer named one.
    token.Destination = tx.Destination;
  },
});

export const uriTokenCancelSellOffer = transactionType({
  asset: 'XAH',
  required: ['URITokenID'],
  apply: (context) => endSale(ownToken(context)),
});

export const uriTokenBuy = transactionType({
  asset: 'XAH',
  required: ['Amount', 'URITokenID'],
  apply(context) {
    const { tx, view } = context;
    const { Account, Amount } = tx;
    const token = findToken(context);
    demand(token.Owner !== Account, 'tecCANT_ACCEPT_OWN_NFTOKEN_OFFER');
    // Only a missing amount means that the token isn't for sale. A price of zero is an offer, and
    // the payment below is then skipped if the buyer also names zero.
    demand(token.Amount !== undefined, 'tecNO_PERMISSION');
    demand(!token.Destination || token.Destination === Account, 'tecNO_PERMISSION');
    const asset = assetOf(Amount);
    demand(isSameAsset(asset, assetOf(token.Amount)), 'temBAD_CURRENCY');
    // The buyer pays the amount in the transaction, not the one asked for: an offer of 12 for a
    // token priced at 10 moves 12.
    const price = quantityOf(Amount);
    demand(price.gte(quantityOf(token.Amount)), 'tecINSUFFICIENT_PAYMENT');
    demand(spendable(context, Account, asset, token.Owner).gte(price), 'tecINSUFFICIENT_FUNDS');

    if (price.gt(0)) move(view, asset, Account, token.Owner, price);
    // Must come before the new owner is set, because token.Owner still tells whose entry it was.
    disown(view, token.Owner);
    own(context);
    token.Owner = Account;
    endSale(token);
  },
});

/**
 * Returns the view's own copy, so callers change the token by assigning to its fields and needn't
 * set it again.
 */
function findToken({ tx, view }: Context): URIToken {
  return view.find('URIToken', tx.URITokenID ?? '') ?? refuse('tecNO_ENTRY');
}

function ownToken(context: Context): URIToken {
  const token = findToken(context);
  demand(token.Owner === context.tx.Account, 'tecNO_PERMISSION');
  return token;
}

/**
 * Clears both fields, so that a new owner doesn't take over the old offer and uriTokenBuy refuses
 * the token until there is another.
 */
function endSale(token: URIToken): void {
  token.Amount = undefined;
  token.Destination = undefined;
}

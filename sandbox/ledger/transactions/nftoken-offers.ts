/*
 * Creates, cancels and accepts offers to buy or sell NFTs. An offer is stored as an entry that
 * counts toward its owner's reserve, with a flag that tells a sale from a bid. Its price isn't set
 * aside, so the token and the money are checked again on acceptance. Accepting removes the offer
 * first, then settle pays the seller and the issuer, and finally the token changes hands.
 */
import { disown, findAccount, own } from '../accounts';
import { type Amount, assetOf, quantityOf, rounded } from '../amounts';
import type { NFTokenOffer } from '../entries';
import { accountFlags, has, sellsNFToken } from '../flags';
import { move, spendable } from '../funds';
import { nftOfferKey } from '../keys';
import { addNFToken, findNFToken, nftFlags, readNFTokenID, removeNFToken } from '../nftokens';
import { demand, refuse } from '../results';
import { hasExpired } from '../time';
import { type Context, transactionType } from './transaction-type';

/** The issuer's fee is stored in hundred-thousandths. */
const feeUnit = 100_000;

export const nftokenCreateOffer = transactionType({
  asset: 'XRP',
  required: ['Amount', 'NFTokenID'],
  optional: ['Destination', 'Expiration', 'Owner'],
  apply(context) {
    const { tx, flags, view, now, outcome } = context;
    const { Account, Amount, NFTokenID, Owner } = tx;
    const isSale = has(flags, sellsNFToken);
    // A sale must not name an Owner, since the sender has the token. A bid must name one, and it
    // can't be the sender.
    demand(isSale === !Owner && Owner !== Account, 'temMALFORMED');
    // A token may be given away for nothing, but a bid has to offer something.
    demand(isSale || quantityOf(Amount).gt(0), 'temBAD_AMOUNT');
    demand(!hasExpired(tx, now), 'tecEXPIRED');
    demand(findNFToken(view, Owner ?? Account, NFTokenID), 'tecNO_ENTRY');
    const { Issuer, Flags } = readNFTokenID(NFTokenID);
    // A token without the transferable flag can still move from or to its issuer, so one of the
    // two parties must be the issuer.
    const isMovable = has(Flags, nftFlags.transferable) || Issuer === Account || Issuer === Owner;
    demand(isMovable, 'tefNFTOKEN_IS_NOT_TRANSFERABLE');
    // A bidder needs only some of the asset at this point. The full price is checked in settle.
    if (!isSale) demand(spendable(context, Account, assetOf(Amount)).gt(0), 'tecUNFUNDED_OFFER');
    outcome.identifiers = { offer_id: offerNFToken(context, { NFTokenID, Amount, isSale }) };
  },
});

/** Returns the index of the new offer. */
export function offerNFToken(
  context: Context,
  { NFTokenID, Amount, isSale }: { NFTokenID: string; Amount: Amount; isSale: boolean },
): string {
  // The token, price and direction come as arguments, but the remaining fields come from the
  // transaction in the context. The caller has to check the token and the price first, as only the
  // destination is checked here.
  const { tx, view, sequence } = context;
  const { Account, Destination, Expiration } = tx;
  if (Destination) {
    const destination = findAccount(view, Destination) ?? refuse('tecNO_DST');
    demand(!has(destination.Flags, accountFlags.disallowIncomingNFTokenOffer), 'tecNO_PERMISSION');
  }
  own(context);
  const index = nftOfferKey(Account, sequence);
  view.set(index, {
    LedgerEntryType: 'NFTokenOffer',
    Amount,
    Destination,
    Expiration,
    Flags: isSale ? sellsNFToken : 0,
    NFTokenID,
    NFTokenOfferNode: '0',
    Owner: Account,
    OwnerNode: '0',
  });
  return index;
}

export const nftokenCancelOffer = transactionType({
  asset: 'XRP',
  required: ['NFTokenOffers'],
  apply({ tx, view, now }) {
    const { Account, NFTokenOffers } = tx;
    demand(NFTokenOffers.length > 0, 'temMALFORMED');
    for (const index of NFTokenOffers) {
      const offer = view.find('NFTokenOffer', index);
      // An offer that is already gone, perhaps accepted in the meantime, doesn't make the whole
      // transaction fail.
      if (!offer) continue;
      const isParty = [offer.Owner, offer.Destination].includes(Account);
      demand(isParty || hasExpired(offer, now), 'tecNO_PERMISSION');
      view.delete(index);
      // The reserve belongs to the owner of the offer, who may be someone other than the sender.
      disown(view, offer.Owner);
    }
  },
});

/** Accepts one offer. Trades through a broker, who brings two offers together, aren't supported. */
export const nftokenAcceptOffer = transactionType({
  asset: 'XRP',
  optional: ['NFTokenBrokerFee', 'NFTokenBuyOffer', 'NFTokenSellOffer'],
  apply(context) {
    const { tx, view, now, outcome } = context;
    const { Account, NFTokenBuyOffer, NFTokenSellOffer } = tx;
    const index = NFTokenSellOffer ?? NFTokenBuyOffer;
    demand(index, 'temMALFORMED');
    demand(!(NFTokenBuyOffer && NFTokenSellOffer), 'temDISABLED');
    const offer = view.find('NFTokenOffer', index) ?? refuse('tecOBJECT_NOT_FOUND');
    demand(!hasExpired(offer, now), 'tecEXPIRED');
    const isSale = has(offer.Flags, sellsNFToken);
    // The field in which the offer is given must match its kind, or the sender would end up on the
    // wrong side of the trade.
    demand(isSale === Boolean(NFTokenSellOffer), 'tecNFTOKEN_OFFER_TYPE_MISMATCH');
    demand(offer.Owner !== Account, 'tecCANT_ACCEPT_OWN_NFTOKEN_OFFER');
    demand(!offer.Destination || offer.Destination === Account, 'tecNO_PERMISSION');

    // The owner of a sale offer is the seller. For a bid it is the other way round, and the sender
    // sells.
    const [seller, buyer] = isSale ? [offer.Owner, Account] : [Account, offer.Owner];
    // The seller may have parted with the token since the offer was made, so it is looked up
    // again.
    const token = findNFToken(view, seller, offer.NFTokenID) ?? refuse('tecNO_PERMISSION');
    view.delete(index);
    disown(view, offer.Owner);
    settle(context, offer, seller, buyer);
    // The token found above is handed on as it is, so it has to leave the seller's tokens before
    // it joins the buyer's.
    removeNFToken(view, seller, token.NFTokenID);
    addNFToken(view, buyer, token);
    outcome.identifiers = { nftoken_id: token.NFTokenID };
  },
});

function settle(context: Context, { Amount, NFTokenID }: NFTokenOffer, seller: string, buyer: string): void {
  const price = quantityOf(Amount);
  // A gift needs no funds and bears no fee.
  if (price.isZero()) return;
  const { view } = context;
  const asset = assetOf(Amount);
  demand(spendable(context, buyer, asset, seller).gte(price), 'tecINSUFFICIENT_FUNDS');
  const { Issuer, TransferFee } = readNFTokenID(NFTokenID);
  // The issuer gets no fee on trades in which it buys or sells itself.
  const isFirstHand = [seller, buyer].includes(Issuer);
  // With a TransferFee of 10,000, a price of 5,000,000 drops gives 5,000,000 × 10,000 / 100,000 =
  // 500,000 for the issuer.
  const fee = rounded(price.times(isFirstHand ? 0 : TransferFee).div(feeUnit), asset);
  if (fee.gt(0)) move(view, asset, buyer, Issuer, fee);
  // The seller gets the rest after the rounded fee, 4,500,000 drops in that case, so both payments
  // add up to exactly the price.
  move(view, asset, buyer, seller, price.minus(fee));
}

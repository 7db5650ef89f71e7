/*
 * Trades an offer against the order book first and then writes what is left of it to the ledger.
 * `offerCreate` checks the amounts, removes the offer to be replaced, trades, and lets `leftOf`
 * work out the rest for `place`. The checks on filling come after the trade because they depend on
 * its result, so a refusal there counts on the changes to the view being dropped. `offerCancel`
 * shares `cancelFormer` with it.
 */
import { BigNumber } from '#/platform/decimal';
import { findAccount, own, reserveOf } from '../accounts';
import { amountOf, assetOf, decimal, isSameAsset, isToken, quantityOf } from '../amounts';
import { accountFlags, has, offerFlags } from '../flags';
import { type Ground, isAuthorized, spendable } from '../funds';
import { bookKey, offerKey } from '../keys';
import { demand, refuse } from '../results';
import { type Deal, removeOffer, trade } from '../trade';
import { TrustLine } from '../trust-line';
import { type Context, type Fields, transactionType } from './transaction-type';

const passive = 0x0001_0000;
const immediateOrCancel = 0x0002_0000;
const fillOrKill = 0x0004_0000;
const sell = 0x0008_0000;

type OfferContext = Context<Pick<Fields, 'TakerGets' | 'TakerPays'> & Partial<Fields>>;

export const offerCreate = transactionType({
  required: ['TakerGets', 'TakerPays'],
  optional: ['Expiration', 'OfferID', 'OfferSequence'],
  apply(context) {
    const { tx, flags, now, account } = context;
    const { TakerGets, TakerPays, Expiration } = tx;
    const [gets, pays] = [quantityOf(TakerGets), quantityOf(TakerPays)];
    const [given, wanted] = [assetOf(TakerGets), assetOf(TakerPays)];
    demand(!has(flags, immediateOrCancel) || !has(flags, fillOrKill), 'temINVALID_FLAG');
    demand(Expiration !== 0, 'temBAD_EXPIRATION');
    // Both amounts must be above 0, since each is used as a divisor below. Two native amounts are
    // refused too.
    demand((isToken(TakerGets) || isToken(TakerPays)) && gets.gt(0) && pays.gt(0), 'temBAD_OFFER');
    demand(!isSameAsset(given, wanted), 'temREDUNDANT');
    checkReceiver(context);
    cancelFormer(context);
    demand(!Expiration || Expiration > now, 'tecEXPIRED');
    demand(spendable(context, tx.Account, given).gt(0), 'tecUNFUNDED_OFFER');

    // What is given for one unit of what is wanted: giving 100 for 20 makes a price of 5, the
    // worst that the trade may accept.
    const price = gets.div(pays);
    const isSale = has(flags, sell);
    const deal = trade(context, {
      taker: tx.Account,
      receiver: tx.Account,
      wanted,
      // An offer to sell may get more than it asks for.
      most: isSale ? new BigNumber(Number.POSITIVE_INFINITY) : pays,
      given,
      budget: gets,
      limit: { price, isPassive: has(flags, passive) },
    });
    const left = leftOf(context, deal, price);
    // One side at zero is enough, as a rest needs both amounts to be an offer.
    const isFilled = quantityOf(left.TakerGets).isZero() || quantityOf(left.TakerPays).isZero();
    demand(isFilled || !has(flags, fillOrKill), 'tecKILLED');
    // An immediate offer ends here and is never placed; it fails if it got nothing.
    if (has(flags, immediateOrCancel)) return demand(deal.got.gt(0), 'tecKILLED');
    // Someone who has run out of the given asset couldn't honour the rest, so it is dropped while
    // the trade stands.
    if (isFilled || spendable(context, tx.Account, given).lte(0)) return;

    // The trade is kept even if the reserve for the rest of the offer is missing.
    const isCovered = decimal(context.balanceBefore).gte(reserveOf(context.network, account.OwnerCount + 1));
    if (deal.got.isZero()) demand(isCovered, 'tecINSUF_RESERVE_OFFER');
    // The quality is the inverse of the price, 20 / 100 = 0.2 in the example above. It comes from
    // the full amounts, so a partly filled offer keeps its place in the book.
    if (isCovered) place(context, left, pays.div(gets));
  },
});

/**
 * Refuses before any trade if the sender couldn't hold the wanted token. The native asset and the
 * sender's own tokens pass at once. A missing trust line matters only if the issuer requires
 * authorization.
 */
function checkReceiver({ tx, view }: OfferContext): void {
  const { currency, issuer } = assetOf(tx.TakerPays);
  if (!issuer || issuer === tx.Account) return;
  const bank = findAccount(view, issuer) ?? refuse('tecNO_ISSUER');
  const line = TrustLine.find(view, tx.Account, issuer, currency);
  if (has(bank.Flags, accountFlags.requireAuthorization)) demand(line && isAuthorized(view, line), 'tecNO_AUTH');
}

/** The rest of an offer keeps its price. */
function leftOf({ tx, flags }: OfferContext, { got, given }: Deal, price: BigNumber) {
  // Take 100 given for 20 wanted, so a price of 5, of which 32 bought 8. A normal offer still
  // wants 12 and gives 60 for them. A sale still has 68 to give and asks 13.6.
  const [gets, pays] = [quantityOf(tx.TakerGets), quantityOf(tx.TakerPays)];
  const isSale = has(flags, sell);
  const leftPays = isSale ? gets.minus(given).div(price) : pays.minus(got);
  const leftGets = isSale ? gets.minus(given) : leftPays.times(price);
  return {
    TakerGets: amountOf(assetOf(tx.TakerGets), leftGets),
    TakerPays: amountOf(assetOf(tx.TakerPays), leftPays),
  };
}

function place(context: OfferContext, left: Pick<Fields, 'TakerGets' | 'TakerPays'>, quality: BigNumber): void {
  const { tx, flags, view, sequence } = context;
  own(context, 1, 'tecINSUF_RESERVE_OFFER');
  // The key holds the transaction's sequence, which is how a later `OfferSequence` finds this
  // entry.
  view.set(offerKey(tx.Account, sequence), {
    LedgerEntryType: 'Offer',
    Account: tx.Account,
    BookDirectory: bookKey(assetOf(tx.TakerPays), assetOf(tx.TakerGets), quality),
    BookNode: '0',
    Expiration: tx.Expiration,
    Flags: (has(flags, passive) ? offerFlags.passive : 0) | (has(flags, sell) ? offerFlags.sell : 0),
    OwnerNode: '0',
    Sequence: sequence,
    ...left,
  });
}

export const offerCancel = transactionType({
  optional: ['OfferID', 'OfferSequence'],
  apply(context) {
    demand(context.tx.OfferSequence !== undefined || context.tx.OfferID, 'temMALFORMED');
    cancelFormer(context);
  },
});

/** It is no error if the old offer doesn't exist any more. */
function cancelFormer({ tx, ...ground }: Ground & Pick<Context, 'tx'>): void {
  // `OfferID` wins over `OfferSequence`. `offerCreate` may come with neither, and then looks under
  // 0.
  const index = tx.OfferID ?? offerKey(tx.Account, tx.OfferSequence ?? 0);
  const offer = ground.view.find('Offer', index);
  // An `OfferID` can name anybody's offer, so one of another account is left alone without an
  // error.
  if (offer?.Account === tx.Account) removeOffer(ground, index, offer);
}

/**
 * Payments of the native asset, of a token through its issuer, or with an exchange through one order book.
 */
import { createAccount, findAccount, findDestination, reserveOf } from '../accounts';
import { type Asset, amountOf, assetOf, decimal, isSameAsset, isToken, least, native, quantityOf } from '../amounts';
import { accountFlags, has } from '../flags';
import { move, passOn, room } from '../funds';
import { depositPreauthKey } from '../keys';
import { demand } from '../results';
import { trade } from '../trade';
import { type Context, type Fields, transactionType } from './transaction-type';

const partialPayment = 0x0002_0000;

/**
 * Both fields are required here so that the helpers needn't check them again.
 */
type PaymentContext = Context<Pick<Fields, 'Amount' | 'Destination'> & Partial<Fields>>;

/**
 * Checks the form of the payment, then the receiver, and then moves the money in one of two ways:
 * `payNative` for a plain native payment, which is all or nothing, or `deliver` for the others,
 * whose result is measured afterwards.
 */
export const payment = transactionType({
  required: ['Amount', 'Destination'],
  optional: ['DeliverMin', 'DestinationTag', 'InvoiceID', 'Paths', 'SendMax'],
  apply(context) {
    const { tx, flags, view, outcome } = context;
    const { Amount, SendMax, DeliverMin, Destination } = tx;
    const isPartial = has(flags, partialPayment);
    demand(quantityOf(Amount).gt(0) && !(SendMax && quantityOf(SendMax).lte(0)), 'temBAD_AMOUNT');
    demand(isToken(Amount) || !SendMax || isToken(SendMax), 'temBAD_SEND_XRP_MAX');
    demand(isToken(Amount) || SendMax || !isPartial, 'temBAD_SEND_XRP_PARTIAL');
    const given = givenAsset(tx);
    const isPlain = isSameAsset(given, assetOf(Amount));
    // Paying oneself makes sense only as an exchange of one asset for another.
    demand(Destination !== tx.Account || !isPlain, 'temREDUNDANT');

    if (!findAccount(view, Destination)) {
      demand(!isToken(Amount), 'tecNO_DST');
      // A new account has to start with at least the base reserve, and a token can't create one.
      demand(decimal(Amount).gte(context.network.baseReserve), 'tecNO_DST_INSUF_XRP');
      createAccount(context, Destination);
    }
    // Must follow the creation, or a new receiver wouldn't be found.
    const destination = findDestination(context, Destination);
    const isWelcome =
      !has(destination.Flags, accountFlags.depositAuth) ||
      Destination === tx.Account ||
      view.find('DepositPreauth', depositPreauthKey(Destination, tx.Account));
    demand(isWelcome, 'tecNO_PERMISSION');

    if (!isToken(Amount) && !SendMax) {
      payNative(context, Amount);
      outcome.delivered = Amount;
      return;
    }
    const delivered = deliver(context, given);
    // Nothing delivered is a failure even for a partial payment. Less than `Amount` needs the
    // flag, and `DeliverMin` sets a floor in either case.
    demand(delivered.gt(0), 'tecPATH_DRY');
    demand(isPartial || delivered.gte(quantityOf(Amount)), 'tecPATH_PARTIAL');
    demand(!DeliverMin || delivered.gte(quantityOf(DeliverMin)), 'tecPATH_PARTIAL');
    outcome.delivered = amountOf(assetOf(Amount), delivered);
  },
});

/**
 * In `SendMax`, people may name themselves as the issuer, which means any issuer. The real one is then in the path, or
 * is that of the amount to deliver.
 */
function givenAsset({ Account, Amount, SendMax, Paths }: PaymentContext['tx']): Asset {
  const [given, wanted] = [assetOf(SendMax ?? Amount), assetOf(Amount)];
  // Example: `SendMax` is in dollars with the sender as issuer, and `Amount` in dollars of a bank.
  // Without a path, the bank's dollars are given and the payment needs no exchange. If the
  // currencies differ too, the asset stays as named.
  if (given.issuer !== Account) return given;
  const first = Paths?.[0]?.[0]?.account;
  return first ? { ...given, issuer: first } : given.currency === wanted.currency ? wanted : given;
}

function payNative({ tx, view, account, balanceBefore, network }: PaymentContext, drops: string): void {
  // The fee may be paid from the reserve.
  const reserve = reserveOf(network, account.OwnerCount);
  // The larger of reserve and fee is added, not both. With a reserve of 1,000,000 and a fee of 12,
  // sending 500 needs 1,000,500.
  const needed = decimal(drops).plus(reserve.gt(tx.Fee) ? reserve : tx.Fee);
  demand(decimal(balanceBefore).gte(needed), 'tecUNFUNDED_PAYMENT');
  move(view, native, tx.Account, tx.Destination, decimal(drops));
}

/** Delivers as much as possible and returns the amount. The caller decides whether it is enough. */
function deliver(context: PaymentContext, given: Asset) {
  const { Account, Amount, Destination, SendMax } = context.tx;
  const wanted = assetOf(Amount);
  // Limited by what the receiver can still hold, so a full trust line gives 0 and the caller
  // refuses.
  const most = least(quantityOf(Amount), room(context, Destination, wanted));
  // Without `SendMax` there is nothing above `Amount` to cover an issuer's fee.
  const budget = quantityOf(SendMax ?? Amount);
  if (isSameAsset(given, wanted)) return passOn(context, wanted, Account, Destination, { most, budget });
  return trade(context, { taker: Account, receiver: Destination, wanted, most, given, budget }).got;
}

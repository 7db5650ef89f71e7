/*
 * Moves tokens from a holder's trust line back to the sender, whose account must have the flag
 * that allows it.
 */
import { isToken, least, quantityOf } from '../amounts';
import { accountFlags, has } from '../flags';
import { move } from '../funds';
import { demand, refuse } from '../results';
import { TrustLine } from '../trust-line';
import { transactionType } from './transaction-type';

/** Takes tokens back from a holder. `Amount` names the holder instead of the issuer. */
export const clawback = transactionType({
  asset: 'XRP',
  required: ['Amount'],
  apply({ tx, view, account }) {
    const { Account, Amount } = tx;
    demand(isToken(Amount) && Amount.issuer !== Account && quantityOf(Amount).gt(0), 'temBAD_AMOUNT');
    demand(has(account.Flags, accountFlags.allowTrustLineClawback), 'tecNO_PERMISSION');
    const { currency, issuer: holder } = Amount;
    const line = TrustLine.find(view, holder, Account, currency) ?? refuse('tecNO_LINE');
    demand(line.balance.gt(0), 'tecINSUFFICIENT_FUNDS');
    // The asset is rebuilt with the sender as its issuer, because `Amount` has the holder in that
    // place. A claim above the balance takes what is there: 50 from a line with 30 moves 30.
    move(view, { currency, issuer: Account }, holder, Account, least(quantityOf(Amount), line.balance));
  },
});

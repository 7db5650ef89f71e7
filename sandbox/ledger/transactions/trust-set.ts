/*
 * Sets the sender's side of a trust line: its limit, flags and qualities. TrustLine picks the low
 * or high half of the shared entry, so nothing here depends on which one the sender has. All
 * changes come first, then settle updates the reserves and drops an unneeded line, and the last
 * step checks the outcome against the sender's balance.
 */
import { findAccount, reserveOf } from '../accounts';
import { decimal, isToken, quantityOf } from '../amounts';
import { accountFlags, has } from '../flags';
import { demand } from '../results';
import { TrustLine } from '../trust-line';
import { transactionType } from './transaction-type';

const setAuth = 0x0001_0000;
const [setNoRipple, clearNoRipple] = [0x0002_0000, 0x0004_0000];
const [setFreeze, clearFreeze] = [0x0010_0000, 0x0020_0000];
/** The first two trust lines of an account need no reserve, so that newcomers can get their first tokens. */
const freeLines = 2;

export const trustSet = transactionType({
  required: ['LimitAmount'],
  optional: ['QualityIn', 'QualityOut'],
  apply({ tx, flags, view, account, balanceBefore, network }) {
    const { LimitAmount, Account } = tx;
    demand(isToken(LimitAmount) && quantityOf(LimitAmount).gte(0), 'temBAD_LIMIT');
    const { issuer, currency } = LimitAmount;
    demand(issuer !== Account, 'temDST_IS_SRC');
    const peer = findAccount(view, issuer);
    demand(peer, 'tecNO_DST');

    const found = TrustLine.find(view, Account, issuer, currency);
    const limit = quantityOf(LimitAmount);
    // A limit of 0 without flags would create a line that says nothing. The same limit with
    // setFreeze may create one.
    const saysNothing = limit.isZero() && !has(flags, setAuth | setNoRipple | setFreeze) && !tx.QualityIn;
    demand(found || !saysNothing, 'tecNO_LINE_REDUNDANT');
    demand(found || !has(peer.Flags, accountFlags.disallowIncomingTrustline), 'tecNO_PERMISSION');

    // Must be read before settle, which may raise the count.
    const ownedBefore = account.OwnerCount;
    const line = found ?? TrustLine.create(view, Account, issuer, currency);
    line.limit = limit;
    if (has(flags, setAuth)) line.setFlag('auth', true);
    if (has(flags, setNoRipple)) {
      // A negative balance means that the peer holds tokens of the sender, so -5 is refused and 0
      // passes.
      demand(line.balance.gte(0), 'tecNO_PERMISSION');
      line.setFlag('noRipple', true);
    }
    if (has(flags, clearNoRipple)) line.setFlag('noRipple', false);
    if (has(flags, setFreeze) && !has(account.Flags, accountFlags.noFreeze)) line.setFlag('freeze', true);
    if (has(flags, clearFreeze)) line.setFlag('freeze', false);
    line.setQuality(tx.QualityIn, tx.QualityOut);
    line.settle();

    // An account that owned 1 entry gets its second unchecked. One that owned 2 must cover the
    // reserve for 3.
    if (account.OwnerCount > ownedBefore && ownedBefore >= freeLines) {
      const isCovered = decimal(balanceBefore).gte(reserveOf(network, account.OwnerCount));
      demand(isCovered, found ? 'tecINSUF_RESERVE_LINE' : 'tecNO_LINE_INSUF_RESERVE');
    }
  },
});

/**
 * Pools of two assets, which belong to the holders of their shares.
 *
 * This ledger only supports deposits of both assets in the pool's proportion or of a single one, and withdrawals of
 * both.
 */
import { encodeAccountID } from '#/ledger/codec/address';
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';
import type { BigNumber } from '#/platform/decimal';
import { findAccount } from '../accounts';
import { type Amount, type Asset, amountOf, assetOf, decimal, least, native, quantityOf } from '../amounts';
import type { AMM, Issue } from '../entries';
import { has } from '../flags';
import { move, spendable } from '../funds';
import { accountKey, ammKey } from '../keys';
import { demand, refuse } from '../results';
import { TrustLine } from '../trust-line';
import type { View } from '../view';
import { type Context, transactionType } from './transaction-type';

/**
 * The first two are for withdrawals, the others for deposits.
 */
const modes = { shares: 0x0001_0000, all: 0x0002_0000, oneAsset: 0x0008_0000, twoAssets: 0x0010_0000 };
/** Nobody can sign for the pool's account, and its shares can be passed on. */
export const poolAccountFlags = 0x0190_0000;
/** The highest fee of a trade, in hundred-thousandths. */
const highestFee = 1000;
const day = 86_400;

const readIssue = ({ currency, issuer }: Issue): Asset => (issuer ? { currency, issuer } : native);

/**
 * The pool's own account is the issuer of its shares, so shares are moved like any other token.
 */
const sharesOf = ({ Account, LPTokenBalance }: AMM): Asset => ({
  currency: LPTokenBalance.currency,
  issuer: Account,
});

function findPool({ tx, view }: Context): AMM {
  // The key depends on the order of the assets, and `ammCreate` keeps the order it was given, so
  // both are tried. An asset left out counts as the native one.
  const [one, other] = [readIssue(tx.Asset ?? native), readIssue(tx.Asset2 ?? native)];
  return view.find('AMM', ammKey(one, other)) ?? view.find('AMM', ammKey(other, one)) ?? refuse('terNO_AMM');
}

/**
 * A pool has no stored totals of its assets. They are read from its account's balance or trust
 * line, so trades that move them need no update of the pool's entry. Without a trust line the
 * content is 0.
 */
function contentOf(view: View, { Account }: AMM, { currency, issuer }: Asset): BigNumber {
  if (!issuer) return decimal(findAccount(view, Account)?.Balance ?? 0);
  return TrustLine.find(view, Account, issuer, currency)?.balance ?? decimal(0);
}

/** Moves an asset without the issuer's fee, which only applies to trades. */
function pass(view: View, asset: Asset, from: string, to: string, value: BigNumber): void {
  if (value.isZero()) return;
  // The native asset has no issuer, so the sender stands in and a single move is enough. A token
  // goes to its issuer first and from there to the receiver.
  const { issuer = from } = asset;
  if (issuer !== from) move(view, asset, from, issuer, value);
  move(view, asset, issuer, to, value);
}

/** Gives new shares to a holder. A negative value destroys them. */
function addShares(view: View, pool: AMM, holder: string, value: BigNumber): void {
  const shares = sharesOf(pool);
  // Shares coming from the pool's account are new, as it issues them, and those returning to it
  // cease to exist.
  const [from, to] = value.gt(0) ? [pool.Account, holder] : [holder, pool.Account];
  move(view, shares, from, to, value.abs());
  // The total must change together with the holder's balance, as each share's part of the pool is
  // worked out from it. Sixteen significant digits are kept.
  pool.LPTokenBalance.value = decimal(pool.LPTokenBalance.value).plus(value).sd(16).toFixed();
}

function take(context: Context, pool: AMM, asset: Asset, value: BigNumber): void {
  const { tx, view } = context;
  // Checked for each asset on its own, so the second check already sees what the first one took.
  demand(spendable(context, tx.Account, asset).gte(value), 'tecUNFUNDED_AMM');
  pass(view, asset, tx.Account, pool.Account, value);
}

export const ammCreate = transactionType({
  asset: 'XRP',
  required: ['Amount', 'Amount2', 'TradingFee'],
  /** The fee is as high as the reserve for one entry. */
  extraFee: (_, { ownerReserve, baseFee }) => ownerReserve - baseFee,
  // The pool's account is written before the assets are taken, as it has to exist to receive them.
  // The pool's entry is written last, when its shares have been counted.
  apply(context) {
    const { tx, view, network } = context;
    const amounts = [tx.Amount, tx.Amount2] as const;
    const [one, other] = [assetOf(tx.Amount), assetOf(tx.Amount2)];
    demand(JSON.stringify(one) !== JSON.stringify(other), 'temBAD_AMM_TOKENS');
    demand(tx.TradingFee <= highestFee, 'temBAD_FEE');
    // A pool of the same assets in the other order would have another key, so both are checked.
    demand(!view.find('AMM', ammKey(one, other)) && !view.find('AMM', ammKey(other, one)), 'tecDUPLICATE');
    const index = ammKey(one, other);
    // The address comes from the pool's key instead of a key pair, so the same assets in the same
    // order lead to the same address.
    const Account = encodeAccountID(hexToBytes(index).subarray(0, 20));
    view.set(accountKey(Account), {
      LedgerEntryType: 'AccountRoot',
      Account,
      AMMID: index,
      Balance: '0',
      Flags: poolAccountFlags,
      OwnerCount: 0,
      Sequence: 0,
    });
    // The prefix of 2 hex digits and 38 digits of the hash make the 40 digits, or 20 bytes, of a
    // currency code.
    const name = bytesToHex(sha512Half(hexToBytes(index)));
    const pool: AMM = {
      LedgerEntryType: 'AMM',
      Account,
      Asset: issueOf(tx.Amount, network.asset),
      Asset2: issueOf(tx.Amount2, network.asset),
      Flags: 0,
      LPTokenBalance: { currency: `03${name.slice(0, 38)}`, issuer: Account, value: '0' },
      OwnerNode: '0',
      TradingFee: tx.TradingFee,
    };
    for (const amount of amounts) take(context, pool, assetOf(amount), quantityOf(amount));
    // The first shares are the root of the product: 100 of one asset and 400 of the other make 200
    // shares.
    addShares(view, pool, tx.Account, quantityOf(tx.Amount).times(quantityOf(tx.Amount2)).sqrt().sd(16));
    view.set(index, pool);
  },
});

const issueOf = (amount: Amount, nativeCode: string): Issue =>
  typeof amount === 'string' ? { currency: nativeCode } : { currency: amount.currency, issuer: amount.issuer };

export const ammDeposit = transactionType({
  asset: 'XRP',
  required: ['Asset', 'Asset2'],
  optional: ['Amount', 'Amount2'],
  apply(context) {
    const { tx, flags, view } = context;
    const pool = findPool(context);
    const amounts = [tx.Amount, tx.Amount2].filter((amount) => amount !== undefined);
    demand(has(flags, amounts.length === 2 ? modes.twoAssets : modes.oneAsset), 'temMALFORMED');
    // Read before anything moves. New shares are a part of this total, so a pool without shares
    // can't take a deposit this way.
    const total = decimal(pool.LPTokenBalance.value);
    demand(total.gt(0), 'tecAMM_EMPTY');
    const contents = amounts.map((amount) => contentOf(view, pool, assetOf(amount)));
    // The amounts are upper limits, and the smaller part decides. A pool of 1000 and 500 that is
    // offered 100 and 40 compares 0.1 with 0.08, and takes 80 and 40.
    const part = least(...amounts.map((amount, index) => quantityOf(amount).div(contents[index] ?? 1)));
    amounts.forEach((amount, index) => {
      const value = amountOf(assetOf(amount), part.times(contents[index] ?? 0));
      take(context, pool, assetOf(amount), quantityOf(value));
    });
    // A deposit of one asset works as if half of it were traded for the other one first.
    const growth = amounts.length === 2 ? part : part.plus(1).sqrt().minus(1);
    // If 21% of one asset is added, the root of 1.21 less 1 gives 10%, so 200 shares grow by 20.
    addShares(view, pool, tx.Account, total.times(growth).sd(16));
  },
});

export const ammWithdraw = transactionType({
  asset: 'XRP',
  required: ['Asset', 'Asset2'],
  optional: ['LPTokenIn'],
  apply(context) {
    const { tx, flags, view } = context;
    const pool = findPool(context);
    demand(has(flags, tx.LPTokenIn ? modes.shares : modes.all), 'temMALFORMED');
    const held = spendable(context, tx.Account, sharesOf(pool));
    const given = tx.LPTokenIn ? quantityOf(tx.LPTokenIn) : held;
    // Nobody can return more shares than they hold, and without `LPTokenIn` all of them are
    // returned.
    demand(given.gt(0) && given.lte(held), 'tecAMM_INVALID_TOKENS');
    // 50 of 200 shares are a part of 0.25, which takes 250 and 125 out of a pool of 1000 and 500.
    const part = given.div(pool.LPTokenBalance.value);
    for (const asset of [readIssue(pool.Asset), readIssue(pool.Asset2)]) {
      const value = amountOf(asset, contentOf(view, pool, asset).times(part));
      pass(view, asset, pool.Account, tx.Account, quantityOf(value));
    }
    // Comes after the assets have left. If the last shares go, the total is 0: `ammDeposit` then
    // refuses the pool and `ammDelete` accepts it.
    addShares(view, pool, tx.Account, given.negated());
  },
});

/** Votes count in proportion to the voter's shares. */
export const ammVote = transactionType({
  asset: 'XRP',
  required: ['Asset', 'Asset2', 'TradingFee'],
  apply(context) {
    const { tx } = context;
    const pool = findPool(context);
    demand(tx.TradingFee <= highestFee, 'temBAD_FEE');
    const held = spendable(context, tx.Account, sharesOf(pool));
    demand(held.gt(0), 'tecAMM_INVALID_TOKENS');
    // With 50 of 200 shares, a vote for 900 against a fee of 500 moves it by 0.25 × 400, to 600.
    // The result stays between the old fee and the one voted for, and so within `highestFee`.
    const change = held.div(pool.LPTokenBalance.value).times(tx.TradingFee - pool.TradingFee);
    // The fee stays a whole number, so a small holder's vote may round to no change.
    pool.TradingFee += change.integerValue().toNumber();
  },
});

/** Buys a day of cheaper trades, and pays with shares. */
export const ammBid = transactionType({
  asset: 'XRP',
  required: ['Asset', 'Asset2'],
  optional: ['AuthAccounts', 'BidMax', 'BidMin'],
  apply(context) {
    const { tx, view, now } = context;
    const pool = findPool(context);
    // The lower bid is the price if there is one, then the higher, and otherwise a single share.
    const price = quantityOf(tx.BidMin ?? tx.BidMax ?? '1');
    demand(spendable(context, tx.Account, sharesOf(pool)).gte(price), 'tecAMM_INVALID_TOKENS');
    // The shares are destroyed and not handed to anyone, so the remaining ones stand for more of
    // the pool.
    addShares(view, pool, tx.Account, price.negated());
    // A new bid replaces the slot of the one before. The discounted fee is rounded down: 455
    // becomes 45.
    pool.AuctionSlot = {
      Account: tx.Account,
      AuthAccounts: tx.AuthAccounts,
      DiscountedFee: Math.floor(pool.TradingFee / 10),
      Expiration: now + day,
      Price: { ...pool.LPTokenBalance, value: price.toFixed() },
    };
  },
});

/** Anybody may delete a pool that has no shares left. */
export const ammDelete = transactionType({
  asset: 'XRP',
  required: ['Asset', 'Asset2'],
  apply(context) {
    const { view } = context;
    const pool = findPool(context);
    demand(decimal(pool.LPTokenBalance.value).isZero(), 'tecAMM_NOT_EMPTY');
    // Read before the account goes, as it holds the key under which the pool was stored, whatever
    // the order of the assets in this transaction.
    const { AMMID = '' } = findAccount(view, pool.Account) ?? {};
    view.delete(accountKey(pool.Account));
    view.delete(AMMID);
  },
});

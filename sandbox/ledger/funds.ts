/**
 * Tells how much of an asset an account can spend or receive, and moves assets between accounts.
 */
import { BigNumber } from '#/platform/decimal';
import { findAccount, pay, reserveOf } from './accounts';
import { type Asset, decimal, least, rounded, zero } from './amounts';
import { accountFlags, has } from './flags';
import type { NetworkRules } from './network-rules';
import { TrustLine } from './trust-line';
import type { View } from './view';

export interface Ground {
  view: View;
  network: NetworkRules;
}

const endless = new BigNumber(Number.POSITIVE_INFINITY);
/** The issuer's fee is stored as one plus the fee, in billionths. */
const billion = 1_000_000_000;

/** Returns what the account can spend. Frozen tokens can only go back to their issuer. */
export function spendable({ view, network }: Ground, address: string, { currency, issuer }: Asset, to?: string) {
  const account = findAccount(view, address);
  if (!account) return zero;
  if (!issuer) return BigNumber.max(decimal(account.Balance).minus(reserveOf(network, account.OwnerCount)), 0);
  if (issuer === address) return endless;
  const line = TrustLine.find(view, address, issuer, currency);
  if (!line || (to !== issuer && isFrozen(view, line))) return zero;
  return BigNumber.max(line.balance, 0);
}

/** Returns how much the account can still receive before its trust line is full. */
export function room({ view }: Ground, address: string, { currency, issuer }: Asset): BigNumber {
  if (!issuer || issuer === address) return endless;
  const line = TrustLine.find(view, address, issuer, currency);
  if (!line || !isAuthorized(view, line)) return zero;
  return BigNumber.max(line.limit.minus(line.balance), 0);
}

function isFrozen(view: View, line: TrustLine): boolean {
  return line.fromPeer.has('freeze') || has(findAccount(view, line.peer)?.Flags ?? 0, accountFlags.globalFreeze);
}

export function isAuthorized(view: View, line: TrustLine): boolean {
  const issuer = findAccount(view, line.peer);
  return !has(issuer?.Flags ?? 0, accountFlags.requireAuthorization) || line.fromPeer.has('auth');
}

/** Returns how much leaves the sender for each unit that arrives. */
export function feeRate(view: View, { issuer }: Asset, from: string, to: string): BigNumber {
  if (!issuer || issuer === from || issuer === to) return decimal(1);
  return decimal(findAccount(view, issuer)?.TransferRate || billion).div(billion);
}

/** Tokens can move between two holders unless the issuer has forbidden it. */
function canPass(view: View, { currency, issuer }: Asset, from: string, to: string): boolean {
  if (!issuer || issuer === from || issuer === to) return true;
  return [from, to].some((holder) => !TrustLine.find(view, issuer, holder, currency)?.has('noRipple'));
}

/** Moves `value` to the receiver. `cost` is what the sender pays: by default the value and the issuer's fee. */
export function move(
  view: View,
  asset: Asset,
  from: string,
  to: string,
  value: BigNumber,
  cost = rounded(value.times(feeRate(view, asset, from, to)), asset),
): void {
  change(view, asset, from, cost.negated());
  change(view, asset, to, value);
}

function change(view: View, { currency, issuer }: Asset, address: string, value: BigNumber): void {
  if (!issuer) {
    const account = findAccount(view, address);
    if (account) pay(account, value.toFixed());
  } else if (issuer !== address) {
    // Trading for a token opens a trust line, if there is none.
    const line = TrustLine.find(view, address, issuer, currency) ?? TrustLine.create(view, address, issuer, currency);
    line.balance = rounded(line.balance.plus(value), { currency, issuer });
    line.settle();
  }
}

/** Sends as much as `budget` pays for, including the issuer's fee. Returns what arrived. */
export function passOn(
  ground: Ground,
  asset: Asset,
  from: string,
  to: string,
  { most, budget }: { most: BigNumber; budget: BigNumber },
): BigNumber {
  const { view } = ground;
  if (!canPass(view, asset, from, to)) return zero;
  const funds = least(budget, spendable(ground, from, asset, to));
  const affordable = funds.div(feeRate(view, asset, from, to));
  const value = rounded(least(most, affordable), asset);
  // If the sender spends everything, nothing is left. A rest from rounding would keep the trust line open.
  const cost = affordable.lte(most) ? funds : undefined;
  if (value.gt(0)) move(view, asset, from, to, value, cost);
  return value;
}

/**
 * Who can spend or take how much of an asset, and moving it from one to another.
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
/** An issuer's fee is told in billionths, on top of a whole. */
const billion = 1_000_000_000;

/** What is there to be spent. A frozen token goes back to its issuer only. */
export function spendable({ view, network }: Ground, address: string, { currency, issuer }: Asset, to?: string) {
  const account = findAccount(view, address);
  if (!account) return zero;
  if (!issuer) return BigNumber.max(decimal(account.Balance).minus(reserveOf(network, account.OwnerCount)), 0);
  if (issuer === address) return endless;
  const line = TrustLine.find(view, address, issuer, currency);
  if (!line || (to !== issuer && isFrozen(view, line))) return zero;
  return BigNumber.max(line.balance, 0);
}

/** What an account takes before its trust line is full. */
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

/** What leaves the giver for each unit that arrives. */
export function feeRate(view: View, { issuer }: Asset, from: string, to: string): BigNumber {
  if (!issuer || issuer === from || issuer === to) return decimal(1);
  return decimal(findAccount(view, issuer)?.TransferRate || billion).div(billion);
}

/** Tokens pass from holder to holder unless the issuer lets none pass through it. */
function canPass(view: View, { currency, issuer }: Asset, from: string, to: string): boolean {
  if (!issuer || issuer === from || issuer === to) return true;
  return [from, to].some((holder) => !TrustLine.find(view, issuer, holder, currency)?.has('noRipple'));
}

/** The value arrives; the giver pays the issuer's fee on top. */
export function move(view: View, asset: Asset, from: string, to: string, value: BigNumber): void {
  const cost = rounded(value.times(feeRate(view, asset, from, to)), asset);
  change(view, asset, from, cost.negated());
  change(view, asset, to, value);
}

function change(view: View, { currency, issuer }: Asset, address: string, value: BigNumber): void {
  if (!issuer) {
    const account = findAccount(view, address);
    if (account) pay(account, value.toFixed());
  } else if (issuer !== address) {
    // Who trades for a token trusts its issuer with what it gets, without a word.
    const line = TrustLine.find(view, address, issuer, currency) ?? TrustLine.create(view, address, issuer, currency);
    line.balance = rounded(line.balance.plus(value), { currency, issuer });
    line.settle();
  }
}

/** As much as the budget pays for, the issuer's fee included. Tells what arrived. */
export function passOn(
  ground: Ground,
  asset: Asset,
  from: string,
  to: string,
  { most, budget }: { most: BigNumber; budget: BigNumber },
): BigNumber {
  const { view } = ground;
  if (!canPass(view, asset, from, to)) return zero;
  const affordable = least(budget, spendable(ground, from, asset, to)).div(feeRate(view, asset, from, to));
  const value = rounded(least(most, affordable), asset);
  if (value.gt(0)) move(view, asset, from, to, value);
  return value;
}

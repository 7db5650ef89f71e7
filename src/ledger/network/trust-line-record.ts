/**
 * Converts trust lines to how one of their two accounts sees them.
 */
import { numberOf, recordOf, textOf } from '#/base/unknown';
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { BigNumber, parseDecimal } from '#/platform/decimal';

export interface LineRecord {
  /** The address of the other account. */
  account: string;
  currency: string;
  /** All amounts are decimal texts. This one is positive if the other account owes it. */
  balance: string;
  limit: string;
  limit_peer: string;
  no_ripple: boolean;
  no_ripple_peer: boolean;
  freeze: boolean;
  freeze_peer: boolean;
  authorized: boolean;
  peer_authorized: boolean;
  quality_in: 0;
  quality_out: 0;
  lock_count?: number;
  locked_balance?: string;
}

/** What an account has issued of one currency. It has the form of a trust line to the account itself. */
export interface ObligationRecord {
  account: string;
  currency: string;
  /** Always negative. */
  balance: string;
  limit: '0';
  limit_peer: '0';
  quality_in: 0;
  quality_out: 0;
  obligation: true;
}

/** Each account has its own bits in the entry's flags. An account is the high one if the high limit belongs to it. */
const bits = LedgerEntryFlags.RippleState;
const low = {
  reserve: bits.lsfLowReserve,
  auth: bits.lsfLowAuth,
  noRipple: bits.lsfLowNoRipple,
  freeze: bits.lsfLowFreeze,
};
const high = {
  reserve: bits.lsfHighReserve,
  auth: bits.lsfHighAuth,
  noRipple: bits.lsfHighNoRipple,
  freeze: bits.lsfHighFreeze,
};

interface Side {
  bits: typeof low;
  account: string;
  currency: string;
  limit: string;
}

/** Returns both sides, that of `account` first. */
function sidesOf(entry: unknown, account: string): [own: Side, peer: Side] {
  const { HighLimit, LowLimit } = recordOf(entry);
  const highSide = { bits: high, ...limitOf(HighLimit) };
  const lowSide = { bits: low, ...limitOf(LowLimit) };
  return highSide.account === account ? [highSide, lowSide] : [lowSide, highSide];
}

function limitOf(limit: unknown): Omit<Side, 'bits'> {
  const { issuer, currency, value } = recordOf(limit);
  return { account: required(textOf(issuer)), currency: codeOf(currency), limit: plain(value) };
}

/** Nodes write some amounts with exponents. */
const plain = (value: unknown): string => required(parseDecimal(value)).toFixed();

/** The code has three characters, or 40 hexadecimal digits. */
const codeOf = (value: unknown): string => required(textOf(value)?.match(/^(.{3}|[0-9A-F]{40})$/)?.[0]);

function required<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new Error('The node sent a trust line that makes no sense.');
  return value;
}

/** `entry` is a `RippleState` entry of the ledger. */
export function RippleStateToTrustLine(entry: unknown, account: string): LineRecord {
  const { Balance, Flags, LockCount, LockedBalance } = recordOf(entry);
  const [own, peer] = sidesOf(entry, account);
  const has = (bit: number) => ((numberOf(Flags) ?? 0) & bit) !== 0;
  // The ledger stores the balance from the low account's side.
  const stored = required(parseDecimal(recordOf(Balance).value));
  const balance = own.bits === high && !stored.isZero() ? stored.negated() : stored;
  const locked = LockedBalance === undefined ? undefined : required(parseDecimal(recordOf(LockedBalance).value)).abs();
  return {
    account: peer.account,
    currency: own.currency,
    balance: balance.toFixed(),
    limit: own.limit,
    limit_peer: peer.limit,
    no_ripple: has(own.bits.noRipple),
    no_ripple_peer: has(peer.bits.noRipple),
    freeze: has(own.bits.freeze),
    freeze_peer: has(peer.bits.freeze),
    authorized: has(own.bits.auth),
    peer_authorized: has(peer.bits.auth),
    quality_in: 0,
    quality_out: 0,
    lock_count: numberOf(LockCount),
    // It is a part of the balance, so it has the same sign here, whatever sign it has on the ledger.
    locked_balance: (balance.isNegative() ? locked?.negated() : locked)?.toFixed(),
  };
}

/** Returns `undefined` if only the other account pays the reserve. The line then doesn't count as the account's own. */
export function ownLineOf(entry: unknown, account: string): LineRecord | undefined {
  const [own] = sidesOf(entry, account);
  const paysReserve = ((numberOf(recordOf(entry).Flags) ?? 0) & own.bits.reserve) !== 0;
  return paysReserve ? RippleStateToTrustLine(entry, account) : undefined;
}

/** What the account can spend. A part of the balance may be locked in escrows. */
export const spendableOf = ({
  balance,
  locked_balance = '0',
}: Pick<LineRecord, 'balance' | 'locked_balance'>): string =>
  BigNumber.max(new BigNumber(balance).minus(locked_balance), 0)
    .precision(TOKEN_DIGITS, BigNumber.ROUND_DOWN)
    .toFixed();

/** Adds up what the account owes on its trust lines, by currency. `entries` are `RippleState` entries. */
export function debtsOn(entries: unknown[], account: string): Record<string, string> {
  const totals = new Map<string, BigNumber>();
  for (const entry of entries) {
    const { currency, balance } = RippleStateToTrustLine(entry, account);
    const owed = new BigNumber(balance).negated();
    if (owed.gt(0)) totals.set(currency, owed.plus(totals.get(currency) ?? 0));
  }
  return Object.fromEntries([...totals].map(([currency, total]) => [currency, total.toFixed()]));
}

/** `totals` comes from `gateway_balances`. */
export function obligationsOf(totals: unknown, account: string): ObligationRecord[] {
  return Object.entries(recordOf(totals)).map(([code, total]) => ({
    account,
    currency: codeOf(code),
    balance: required(parseDecimal(total)).negated().toFixed(),
    limit: '0',
    limit_peer: '0',
    quality_in: 0,
    quality_out: 0,
    obligation: true,
  }));
}

/**
 * Trust lines as one of their two accounts sees them.
 */
import { numberOf, recordOf, textOf } from '#/base/unknown';
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { BigNumber, parseDecimal } from '#/platform/decimal';

export interface LineRecord {
  /** The other side. */
  account: string;
  currency: string;
  /** Amounts are decimal texts. This one is positive when the other side owes. */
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

/** What an account has issued of one currency, in the form of a line to itself. */
export interface ObligationRecord {
  account: string;
  currency: string;
  /** Negative. */
  balance: string;
  limit: '0';
  limit_peer: '0';
  quality_in: 0;
  quality_out: 0;
  obligation: true;
}

/** Bits of an entry's flags by side. An account is on the high side when the high limit is its own. */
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

/** Both sides, the given account's first. */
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

/** Three characters, or the hexadecimal digits of 20 bytes. */
const codeOf = (value: unknown): string => required(textOf(value)?.match(/^(.{3}|[0-9A-F]{40})$/)?.[0]);

function required<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new Error('The node sent a trust line that makes no sense.');
  return value;
}

/** Lines for which only the other side holds the reserve aren't the account's. */
export function isOwnLine(entry: unknown, account: string): boolean {
  const [own] = sidesOf(entry, account);
  return ((numberOf(recordOf(entry).Flags) ?? 0) & own.bits.reserve) !== 0;
}

/** Takes a `RippleState` entry of the ledger. */
export function RippleStateToTrustLine(entry: unknown, account: string): LineRecord {
  const { Balance, Flags, LockCount, LockedBalance } = recordOf(entry);
  const [own, peer] = sidesOf(entry, account);
  const has = (bit: number) => ((numberOf(Flags) ?? 0) & bit) !== 0;
  // The ledger sees it from the low side.
  const balance = required(parseDecimal(recordOf(Balance).value));
  return {
    account: peer.account,
    currency: own.currency,
    balance: (own.bits === high && !balance.isZero() ? balance.negated() : balance).toFixed(),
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
    locked_balance: LockedBalance === undefined ? undefined : plain(recordOf(LockedBalance).value),
  };
}

/** What the account can spend of the token: escrows may have locked some of it. */
export const spendableOf = ({
  balance,
  locked_balance = '0',
}: Pick<LineRecord, 'balance' | 'locked_balance'>): string =>
  BigNumber.max(new BigNumber(balance).minus(locked_balance), 0)
    .precision(TOKEN_DIGITS, BigNumber.ROUND_DOWN)
    .toFixed();

/** What the account owes on its lines, by currency. Takes `RippleState` entries. */
export function debtsOn(entries: unknown[], account: string): Record<string, string> {
  const totals = new Map<string, BigNumber>();
  for (const entry of entries) {
    const { currency, balance } = RippleStateToTrustLine(entry, account);
    const owed = new BigNumber(balance).negated();
    if (owed.gt(0)) totals.set(currency, owed.plus(totals.get(currency) ?? 0));
  }
  return Object.fromEntries([...totals].map(([currency, total]) => [currency, total.toFixed()]));
}

/** The totals are those of `gateway_balances`. */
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

/**
 * How an amount is worded where space is short. All of it works on decimals: an amount that people are about to sign
 * never passes through a double.
 */

import { readableName } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { BigNumber } from '#/platform/decimal';

/** Nothing of an amount below this one is left after eight decimals. */
const TOO_SMALL = '0.000000009';
const LARGEST_WITH_DECIMALS = 99999;

interface ShownAmount {
  text: string;
  /** What the text leaves out: a "LOW" amount is hidden altogether, a "HIGH" one lacks its decimals. */
  truncated?: 'LOW' | 'HIGH';
  /** The whole amount in plain notation, with a point. */
  exact: string;
}

export function describeAmount(value: string | number | undefined, immutable = false): ShownAmount {
  // A request may hold anything in place of an amount. It is shown as it stands.
  if (Number.isNaN(Number(value ?? 0))) {
    const text = readableName(String(value));
    return { text, exact: text };
  }
  const amount = new BigNumber(value || 0);
  const exact = amount.toFixed();
  if (amount.isZero()) return { text: '0', exact };
  if (immutable) return { text: Localize.formatNumber(exact, 0, false), exact };
  if (amount.isPositive() && amount.isLessThan(TOO_SMALL)) return { text: '0…', truncated: 'LOW', exact };
  if (amount.isGreaterThan(LARGEST_WITH_DECIMALS)) {
    const text = Localize.formatNumber(exact, 0);
    return text === Localize.formatNumber(exact) ? { text, exact } : { text, truncated: 'HIGH', exact };
  }
  return { text: Localize.formatNumber(exact), exact };
}

/** Shortens a currency's name, where the caller wants that, to four characters; pool tokens begin with "LP". */
export function shortenCurrency(name: string, truncateCurrency = false, truncateLp = false): string {
  if (name.length <= 4) return name;
  if (name.startsWith('LP') && truncateLp) return 'LP';
  if (name.startsWith('LP') && truncateCurrency) return `LP ${name.slice(3, 7)}`;
  return truncateCurrency ? `${name.slice(0, 4)}…` : name;
}

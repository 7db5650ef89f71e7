/**
 * Writes amounts where there is little room. It only calculates with decimals, because a JavaScript number could round
 * the amount that people are about to sign.
 */

import { readableName } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { splitLetters } from '#/base/strings';
import { BigNumber } from '#/platform/decimal';

/** Smaller amounts have nothing but zeros in their first eight decimals. */
const TOO_SMALL = '0.000000009';
const LARGEST_WITH_DECIMALS = 99999;

interface ShownAmount {
  text: string;
  /**
   * `LOW` if the text doesn't show the amount at all, because it is too small. `HIGH` if only the decimals are missing.
   */
  truncated?: 'LOW' | 'HIGH';
  /** The whole amount with a decimal point, and without groups or an exponent. */
  exact: string;
}

export function describeAmount(value: string | number | undefined, immutable = false): ShownAmount {
  // A request may contain anything in place of an amount. It is shown as it is.
  if (Number.isNaN(Number(value ?? 0))) {
    const text = readableName(String(value)) || '…';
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

/** Shortens the name of a currency to four characters if the caller wants it. Names of pool tokens begin with "LP". */
export function shortenCurrency(name: string, truncateCurrency = false, truncateLp = false): string {
  const letters = splitLetters(name);
  if (letters.length <= 4) return name;
  if (name.startsWith('LP') && truncateLp) return 'LP';
  if (name.startsWith('LP') && truncateCurrency) return `LP ${letters.slice(3, 7).join('')}`;
  return truncateCurrency ? `${letters.slice(0, 4).join('')}…` : name;
}

/**
 * Amounts as nodes write them, and calculations with the ledger's precision: whole drops, and 16 digits for tokens.
 */
import { BigNumber } from '#/platform/decimal';

export interface TokenAmount {
  currency: string;
  issuer: string;
  value: string;
}

/** Drops of the native asset as text, or a token. */
export type Amount = string | TokenAmount;

/** The currency of an amount and its issuer. The native asset has no issuer. */
export interface Asset {
  currency: string;
  issuer?: string;
}

const digits = 16;
/** Has enough digits for prices, which are quotients of two amounts. */
const Precise = BigNumber.clone({ DECIMAL_PLACES: 60 });

export const isToken = (amount: Amount): amount is TokenAmount => typeof amount !== 'string';

/** Returns drops, or the value of the token. */
export const quantityOf = (amount: Amount): BigNumber => new Precise(isToken(amount) ? amount.value : amount);

export const decimal = (value: string | number): BigNumber => new Precise(value);

export const zero = decimal(0);

export function assetOf(amount: Amount): Asset {
  return isToken(amount) ? { currency: amount.currency, issuer: amount.issuer } : native;
}

/** The native asset. This name is the same for all networks here and never appears in an amount. */
export const native: Asset = { currency: 'native' };

export const isSameAsset = (a: Asset, b: Asset) => a.issuer === b.issuer && (!a.issuer || a.currency === b.currency);

/** Rounds down to the precision that the ledger has for the asset. */
export function rounded(value: BigNumber, { issuer }: Asset): BigNumber {
  return issuer ? value.sd(digits, BigNumber.ROUND_DOWN) : value.integerValue(BigNumber.ROUND_DOWN);
}

export function amountOf({ currency, issuer }: Asset, value: BigNumber): Amount {
  const whole = rounded(value, { currency, issuer });
  return issuer ? { currency, issuer, value: tokenText(whole) } : whole.toFixed();
}

/** Writes very large and very small values with an exponent and all 16 digits. */
export function tokenText(value: BigNumber): string {
  // Ledgers have no negative zero.
  if (value.isZero()) return '0';
  const exponent = (value.e ?? 0) - digits + 1;
  if (exponent >= -25 && exponent <= -5) return value.toFixed();
  return `${value.shiftedBy(-exponent).toFixed(0)}e${exponent}`;
}

export const least = (...values: BigNumber[]): BigNumber => BigNumber.min(...values);

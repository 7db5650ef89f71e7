/**
 * Amounts as nodes write them, and the arithmetic of the ledger: drops are whole, tokens have 16 digits.
 */
import { BigNumber } from '#/platform/decimal';

export interface TokenAmount {
  currency: string;
  issuer: string;
  value: string;
}

/** Drops of the native asset, or a token. */
export type Amount = string | TokenAmount;

/** What an amount is of. Without an issuer it is the native asset. */
export interface Asset {
  currency: string;
  issuer?: string;
}

const digits = 16;
/** Wide enough for prices, which are quotients of amounts. */
const Precise = BigNumber.clone({ DECIMAL_PLACES: 60 });

export const isToken = (amount: Amount): amount is TokenAmount => typeof amount !== 'string';

/** Drops, or the token's value. */
export const quantityOf = (amount: Amount): BigNumber => new Precise(isToken(amount) ? amount.value : amount);

export const decimal = (value: string | number): BigNumber => new Precise(value);

export const zero = decimal(0);

export function assetOf(amount: Amount): Asset {
  return isToken(amount) ? { currency: amount.currency, issuer: amount.issuer } : native;
}

/** By the name that stands nowhere in an amount, and is the same for every network here. */
export const native: Asset = { currency: 'native' };

export const isSameAsset = (a: Asset, b: Asset) => a.issuer === b.issuer && (!a.issuer || a.currency === b.currency);

/** Rounds down to what the ledger can hold of the asset. */
export function rounded(value: BigNumber, { issuer }: Asset): BigNumber {
  return issuer ? value.sd(digits, BigNumber.ROUND_DOWN) : value.integerValue(BigNumber.ROUND_DOWN);
}

export function amountOf({ currency, issuer }: Asset, value: BigNumber): Amount {
  const whole = rounded(value, { currency, issuer });
  return issuer ? { currency, issuer, value: tokenText(whole) } : whole.toFixed();
}

/** Very large and very small values have an exponent behind all their 16 digits. */
export function tokenText(value: BigNumber): string {
  // There is no negative zero in a ledger.
  if (value.isZero()) return '0';
  const exponent = (value.e ?? 0) - digits + 1;
  if (exponent >= -25 && exponent <= -5) return value.toFixed();
  return `${value.shiftedBy(-exponent).toFixed(0)}e${exponent}`;
}

export const least = (...values: BigNumber[]): BigNumber => BigNumber.min(...values);

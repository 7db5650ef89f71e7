/**
 * Amounts in the form that people know: units instead of drops, and no exponents.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { AmountParser } from '#/ledger/model/amount-parser';
import { getNativeAsset } from '#/ledger/model/monetary';
import { parseDecimal } from '#/platform/decimal';
import type { Field, Json } from './field';

export interface AmountValue {
  /** Empty for a multi-purpose token. */
  currency: string;
  value: string;
  issuer?: string;
  /** The id of a multi-purpose token. */
  mpt_issuance_id?: string;
}

export function readAmount(stored: unknown): AmountValue | undefined {
  if (typeof stored !== 'object' || stored === null) {
    const drops = parseDecimal(stored);
    return drops && { currency: getNativeAsset(), value: drops.dividedBy(DROPS_PER_UNIT).toFixed() };
  }
  const { currency, issuer, value, mpt_issuance_id } = stored as Json;
  const decimal = parseDecimal(value);
  if (!decimal) return undefined;
  return {
    currency: typeof currency === 'string' ? currency : '',
    value: decimal.toFixed(),
    ...(typeof issuer === 'string' && { issuer }),
    ...(typeof mpt_issuance_id === 'string' && { mpt_issuance_id }),
  };
}

/** Returns `undefined` for a token without an issuer, which must never be taken for the native asset. */
export function writeAmount({ currency, value, issuer, mpt_issuance_id }: AmountValue): unknown {
  if (mpt_issuance_id) return { mpt_issuance_id, value };
  if (currency === getNativeAsset()) return new AmountParser(value, false).nativeToDrops().toString();
  return issuer ? { currency, issuer, value } : undefined;
}

export const Amount: Field<AmountValue> = {
  decode: readAmount,
  encode: (amount, name, owner) => amount && (writeAmount(amount) ?? owner[name]),
};

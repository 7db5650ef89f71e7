/**
 * How values stand in the sentences about a transaction.
 */
import { readable, term } from '#/base/foreign-text';
import { HexEncoding } from '#/base/strings';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';

/** A multi-purpose token has no other name than its id. */
export const amountWords = (amount: AmountValue | undefined) => ({
  amount: amount?.value,
  currency: amount?.mpt_issuance_id ?? NormalizeCurrencyCode(amount?.currency),
});

/**
 * Text of any script, without blanks or line breaks, else the digits: strangers write it, and could add sentences of their
 * own.
 */
export function readableHex(hex: string): string {
  const text = HexEncoding.toUTF8(hex);
  return /^[!-~\p{L}\p{M}\p{N}]+$/u.test(text) && readable(text) === text ? text : term(hex);
}

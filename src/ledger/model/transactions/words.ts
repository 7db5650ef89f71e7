/**
 * Prepares values for the sentences about a transaction.
 */
import { quote, readable, term } from '#/base/foreign-text';
import { HexEncoding } from '#/base/strings';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';

/** The only name of a multi-purpose token is its id. */
export const amountWords = (amount: AmountValue | undefined) => ({
  amount: amount?.value,
  currency: amount?.mpt_issuance_id ?? NormalizeCurrencyCode(amount?.currency),
});

/**
 * Returns readable text if it is one line of any script, and hexadecimal digits otherwise. Strangers write these texts: one
 * with blanks gets quotation marks, because it could add sentences of its own.
 */
export function readableHex(hex: string): string {
  const text = HexEncoding.toUTF8(hex);
  if (!/^[ -~\p{L}\p{M}\p{N}]+$/u.test(text) || readable(text) !== text) return term(hex);
  return text.includes(' ') ? quote(text) : text;
}

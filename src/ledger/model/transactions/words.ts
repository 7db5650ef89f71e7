/**
 * Prepares texts for the sentences about a transaction.
 */
import { quote, readable, term } from '#/base/foreign-text';
import { HexEncoding } from '#/base/strings';
import type { Words } from '#/ledger/model/explanation';

/**
 * Returns readable text if it is one line of any script, and hexadecimal digits otherwise. Strangers write these texts:
 * one with blanks gets quotation marks, because it could add sentences of its own.
 */
export function readableHex(hex: string): Words {
  const text = HexEncoding.toUTF8(hex);
  if (!/^[ -~\p{L}\p{M}\p{N}]+$/u.test(text) || readable(text) !== text) return { words: term(hex) };
  return { words: (text.includes(' ') ? quote(text) : text) || term(hex) };
}

/**
 * Prepares texts for the sentences about a transaction.
 */
import { quoteAlways, readable, term } from '#/base/foreign-text';
import { HexEncoding } from '#/base/strings';
import type { Words } from '#/ledger/model/explanation';

/** The longest URI or domain that the ledger takes, in bytes. It never has more letters than bytes. */
const LONGEST = 256;

/** Matches new lines, and characters that no font has. People would only see boxes. */
const unreadable = /(?!\u200c|\u200d)\p{C}/u;

/**
 * Returns readable text if it is one line without hidden characters, and hexadecimal digits otherwise. Strangers write
 * these texts, and could add sentences of their own, for which many scripts need no blanks. So all texts get quotation
 * marks, except ASCII without blanks.
 */
export function readableHex(hex: string): Words {
  const text = HexEncoding.toUTF8(hex);
  if (/^[!-~]+$/.test(text)) return { words: text };
  const isWhole = !unreadable.test(text) && readable(text) === text;
  return { words: (isWhole && quoteAlways(text, LONGEST)) || term(hex) };
}

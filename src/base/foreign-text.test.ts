/*
 * Feeds `term` and `quote` with texts that strangers could have written. The first must replace
 * whatever doesn't look like a name, id or number, and the second must keep the text from closing
 * its own quotation marks.
 */
import { expect, test } from 'vitest';
import { quote, term } from './foreign-text';

// The repeated "AB" has 64 characters, too many for a name (48) but not for hexadecimal digits
// (66). The sentence with hyphens has 56 and isn't hexadecimal, so it is refused.
test.each([
  ['DestinationTag', 'DestinationTag'],
  ['SANDBOX-500', 'SANDBOX-500'],
  ['7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c', '7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c'],
  ['1,000.50', '1,000.50'],
  ['AB'.repeat(32), 'AB'.repeat(32)],
  ['your wallet is blocked', '…'],
  ['your-wallet-is-blocked-until-you-have-typed-your-numbers', '…'],
  ['https://evil.example', '…'],
])("in the wallet's own sentences, writes %s as %s", (text, shown) => expect(term(text)).toBe(shown));

// In the row with 100 joiners, the cut after 100 characters leaves out "Coin", so nothing visible
// remains. In the row with `"` between pairs of accents, removing the marks brings 18 accents
// together, and only the second cleaning reduces them to four.
test.each([
  ['X-Chain', 'X-Chain'],
  ['Casino Coin', '“Casino Coin”'],
  ['Coin” is gone.', '“Coin is gone.”'],
  // These are letters and an accent, but look like the closing mark.
  ['Coin \u030e is gone.', '“Coin  is gone.”'],
  ['Coin\u02ee is gone.', '“Coin is gone.”'],
  ['Coin\u02bc\u02bc is gone.', '“Coin is gone.”'],
  ["Coin'\u02bc is gone.", '“Coin is gone.”'],
  ['Coin\u00b4\u00b4 is gone.', '“Coin is gone.”'],
  ['Coin\u02bc\u200d\u02bc is gone.', '“Coin\u200d is gone.”'],
  ['Coin\u05f4 is gone.', '“Coin is gone.”'],
  ['\u05d0\u05e8\u05d4\u05f4\u05d1 Coin', '“\u05d0\u05e8\u05d4\u05f4\u05d1 Coin”'],
  ['Jegyzo\u030b Coin', '“Jegyzo\u030b Coin”'],
  ["Hawai\u02bbi's \u02bbOhana", "“Hawai\u02bbi's \u02bbOhana”"],
  // Nothing could be seen of these.
  ['\u200d\u200c \ufe0f', ''],
  ['"\u200d"', ''],
  ['\ufffc\ufb37', ''],
  [`${'\u200d'.repeat(100)}Coin`, ''],
  // At most four accents stand on one letter, whatever is between them.
  [`e${'\u0301'.repeat(9)}`, `“e${'\u0301'.repeat(4)}”`],
  [`e${'\u0301\u200d\u200c'.repeat(9)}`, `“e${'\u0301\u200d\u200c'.repeat(4)}”`],
  [`e${'\u0301\u0301"'.repeat(9)}`, `“e${'\u0301'.repeat(4)}”`],
  [`e${'\u0301\u302e'.repeat(9)}`, `“e${'\u0301\u302e'.repeat(4)}”`],
  ['လျှော့ လျှို့ဝှက်း', '“လျှော့ လျှို့ဝှက်း”'],
  ['র\u200d্যাব 👩\u200d❤️\u200d👨', '“র\u200d্যাব 👩\u200d❤️\u200d👨”'],
])('quotes %s as %s', (text, shown) => expect(quote(text)).toBe(shown));

/**
 * The rows in which people enter a mnemonic, one for each word.
 */

/** The numbers of rows that people can choose. */
export const lengths = [12, 16, 24] as const;
const [half] = lengths;

/** Without a length, there are as many rows as the words need. */
export function rowsFor(words: string[], length = lengths.find((length) => words.length <= length)): string[] {
  return Array.from({ length: length ?? words.length }, (_, row) => words[row] ?? '');
}

/**
 * Returns the rows after people have typed or pasted words into one of them. A whole mnemonic replaces all words,
 * wherever it is pasted. 24 words may stand in two columns, though, which can only be copied one after the other.
 */
export function enter(rows: string[], row: number, typed: string[]): string[] {
  const isSecondHalf = row === half;
  const isFirstHalf = row === 0 && rows.findIndex(Boolean) === half;
  const isWhole = typed.length > half || (typed.length === half && !isSecondHalf && !isFirstHalf);
  return rowsFor(isWhole ? typed : [...rows.slice(0, row), ...typed, ...rows.slice(row + typed.length)]);
}

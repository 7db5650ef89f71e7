/*
 * Checks where typed or pasted words land among the rows, and how many rows there are afterwards.
 * Each case calls `enter` once and compares the whole result, so a lost, doubled or shifted word
 * fails it.
 */
import { expect, test } from 'vitest';
import { enter, rowsFor } from './mnemonic-rows';

/**
 * The numbers show where a word came from: `some(2, 'new')` gives `new1` and `new2`.
 */
const some = (count: number, name: string) => Array.from({ length: count }, (_, row) => `${name}${row + 1}`);
const [left, right, none] = [some(12, 'left'), some(12, 'right'), Array(12).fill('')];

// `row` counts from 0, so 12 is the first row of the second column.
test.each<[string, rows: string[], row: number, typed: string[], result: string[]]>([
  ['a word replaces the word in its row', left, 3, ['other'], left.with(3, 'other')],
  ['some words need more rows', left, 10, some(4, 'new'), rowsFor([...left.slice(0, 10), ...some(4, 'new')], 16)],
  ['a whole mnemonic replaces all words', [...left, ...right], 0, some(12, 'new'), some(12, 'new')],
  ['a whole mnemonic may be pasted into any row', left, 5, some(24, 'new'), some(24, 'new')],
  ['more words than usual have a row each', rowsFor([], 16), 0, some(26, 'new'), some(26, 'new')],
  ['the second column goes beside the first', [...left, ...none], 12, right, [...left, ...right]],
  ['the second column makes room for itself', rowsFor(left, 16), 12, right, [...left, ...right]],
  ['the second column may be pasted again', [...left, ...some(12, 'old')], 12, right, [...left, ...right]],
  ['the first column may come last', [...none, ...right], 0, left, [...left, ...right]],
])('%s', (_, rows, row, typed, result) => expect(enter(rows, row, typed)).toEqual(result));

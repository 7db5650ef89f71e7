/*
 * Checks the sorting, counting and searching of Kiplets with one small list that all tests share.
 * The other three lists stay empty, as no test here reads them. Results are reduced to titles and
 * short identifiers, so an expected value shows both grouping and order.
 */
import { expect, test } from 'vitest';
import type { KipletListing } from '#/services/backend-replies';
import { chipsOf, type KipletSection, search, sectionsOf } from './listings';

const listed = (identifier: string, title?: string, category?: string): KipletListing => ({
  identifier,
  title,
  category,
  icon: undefined,
  description: undefined,
  development: false,
});

const all = [
  listed('demo.bill', 'Split the bill', 'Everyday'),
  listed('demo.bank', 'Demo Bank', 'Money'),
  listed('demo.nameless', undefined, 'Money'),
  listed('demo.small', 'diary', 'Everyday'),
  listed('demo.rocket', '🚀 Launch', 'Fun'),
  listed('demo.other', 'Stamps', 'Money'),
];
const lists = { all, featured: [], popular: [], recent: [] };

/**
 * Turns each section into its title followed by its identifiers without the prefix, such as `['D',
 * 'bank', 'small']`.
 */
const namesIn = (sections: KipletSection[]) =>
  sections.map(({ title, data }) => [title, ...data.map(({ identifier }) => identifier.replace('demo.', ''))]);

test('sorts Kiplets by letter, capitals first, and leaves out those without a name', () => {
  expect(namesIn(sectionsOf('Alphabet', lists))).toEqual([
    ['D', 'bank', 'small'],
    ['S', 'bill', 'other'],
    ['🚀', 'rocket'],
  ]);
});

test('sorts Kiplets by category, the largest category first', () => {
  // The Kiplet without a name counts here, which makes three for Money, although the list by
  // letter leaves it out.
  expect(chipsOf(lists).map(({ value, count }) => `${value} ${count}`)).toEqual(['Money 3', 'Everyday 2', 'Fun 1']);
  expect(namesIn(sectionsOf('Categories', lists, 'Everyday'))).toEqual([[undefined, 'bill', 'small']]);
});

// Case and outer spaces don't matter, and a Kiplet without a title is found by its identifier.
test.each([
  ['bill', ['bill']],
  ['BANK ', ['bank']],
  ['launch', ['rocket']],
  ['nameless', ['nameless']],
  ['nothing like it', []],
  ['', []],
])('the search for "%s" finds %j', (text, expected) => {
  expect(namesIn(search(lists, text)).flatMap(([, ...names]) => names)).toEqual(expected);
});

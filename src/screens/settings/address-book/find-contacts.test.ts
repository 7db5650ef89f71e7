/*
 * Checks that a search matches names, regardless of case, and tags, and that the results are
 * grouped under the first letter or emoji of the name.
 */
import { expect, test } from 'vitest';
import { findContacts } from './find-contacts';

/**
 * Only Bob, at index 1, has a tag. The contact without a name appears in no expected result.
 */
const contacts = ['alice', 'Bob', 'bob', '🦊 Fox', '', 'Meißner'].map((name, index) => ({
  name,
  address: `r${'xyz'.repeat(10)}${index}`,
  destinationTag: index === 1 ? '90210' : '',
}));

test.each([
  ['', { A: ['alice'], B: ['Bob', 'bob'], M: ['Meißner'], '🦊': ['🦊 Fox'] }],
  ['bob', { B: ['Bob', 'bob'] }],
  ['90210', { B: ['Bob'] }],
  ['meissner', { M: ['Meißner'] }],
  // Without the letter that isn't on the keyboard.
  ['meiner', { M: ['Meißner'] }],
  ['nobody at all', {}],
])('finds contacts for "%s", sorted by first letter', (text, found) => {
  const sections = findContacts(contacts, text).map(({ title, data }) => [title, data.map(({ name }) => name)]);
  expect(Object.fromEntries(sections)).toEqual(found);
});

import { expect, test } from 'vitest';
import { findRoughly } from './fuzzy-search';
import { isIn } from './search';

test.each([
  ['carol ', 'Carol', true],
  ['irem', 'İrem', true],
  ['İREM', 'irem', true],
  ['isik', 'Işık', true],
  ['IŞIK', 'ışık', true],
  ['jose', 'José', true],
  ['Łódź', 'łódź', true],
  ['lukasz', 'Łukasz', true],
  ['ŁUKASZ', 'Lukasz', true],
  ['soren', 'Søren', true],
  ['dat', 'Đạt', true],
  ['WEISS', 'Weiß', true],
  ['weiß', 'Weiss', true],
  ['laetitia', 'Lætitia', true],
  ['COEUR', 'Cœur', true],
  ['thor', 'Þór', true],
  ["O'Brien", 'O’Brien', true],
  // The last letter is a sigma. It has another form as long as people go on typing, and in capitals.
  ['Νίκος', 'Νικοστρατος', true],
  ['νικοσ', 'ΝΊΚΟΣ', true],
  ['anna  maria', 'Anna Maria', true],
  ['か', 'が', false],
  ['bob', 'Carol', false],
])('%j finds %j: %s', (text, name, isFound) => {
  expect(isIn([undefined, name], text)).toBe(isFound);
  expect(findRoughly([name], text, (one) => [one], { threshold: 0.1 })).toEqual(isFound ? [name] : []);
});

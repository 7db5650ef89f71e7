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
  ['anna  maria', 'Anna Maria', true],
  ['か', 'が', false],
  ['bob', 'Carol', false],
])('%j finds %j: %s', (text, name, isFound) => {
  expect(isIn([undefined, name], text)).toBe(isFound);
  expect(findRoughly([name], text, (one) => [one], { threshold: 0.1 })).toEqual(isFound ? [name] : []);
});

import { expect, test } from 'vitest';
import { placeAt, reordered, shiftedPlace } from './order';

test.each([
  ['down', 0, 2, ['b', 'c', 'a', 'd']],
  ['up', 3, 1, ['a', 'd', 'b', 'c']],
  ['nowhere', 1, 1, ['a', 'b', 'c', 'd']],
])('a row dragged %s makes room for itself and ends where it was shown', (_, from, to, expected) => {
  const rows = ['a', 'b', 'c', 'd'];
  expect(reordered(rows, from, to)).toEqual(expected);
  const shown = rows.map((row, index) => ({ row, place: shiftedPlace(index, from, to) }));
  expect(shown.sort((one, other) => one.place - other.place).map(({ row }) => row)).toEqual(expected);
});

test.each([
  [-80, 0],
  [74, 1],
  [76, 2],
  [900, 3],
])('a row held at %i belongs in place %i', (top, place) => expect(placeAt(top, 50, 4)).toBe(place));

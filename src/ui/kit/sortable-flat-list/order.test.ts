/*
 * Checks that the order shown during a drag is the order that results from it, and how an offset
 * becomes a place.
 */
import { expect, test } from 'vitest';
import { placeAt, reordered, shiftedPlace } from './order';

test.each([
  ['down', 0, 2, ['b', 'c', 'a', 'd']],
  ['up', 3, 1, ['a', 'd', 'b', 'c']],
  ['to its own place', 1, 1, ['a', 'b', 'c', 'd']],
])('a row that is dragged %s ends in the place that the drag has shown', (_, from, to, expected) => {
  const rows = ['a', 'b', 'c', 'd'];
  expect(reordered(rows, from, to)).toEqual(expected);
  const shown = rows.map((row, index) => ({ row, place: shiftedPlace(index, from, to) }));
  expect(shown.sort((one, other) => one.place - other.place).map(({ row }) => row)).toEqual(expected);
});

// With a pitch of 50, places 1 and 2 meet at 75. Offsets beyond the ends give the first or last
// place.
test.each([
  [-80, 0],
  [74, 1],
  [76, 2],
  [900, 3],
])('a row that is held at %i points belongs in place %i', (top, place) => expect(placeAt(top, 50, 4)).toBe(place));

/*
 * Checks the slide's arithmetic on plain numbers, without rendering: first when a slide confirms,
 * then where the thumb stands.
 */
import { expect, test } from 'vitest';
import { isConfirmed, thumbPosition } from './slide';

// With `end` 300 the threshold is 0.8 * 300 = 240, so a thumb resting at 50 must travel 190. With
// `end` 60 it is 48, already below `rest`, so only `travelled > 0` rejects the tap.
test.each([
  ["a slide that ends just before the last fifth doesn't count", { rest: 50, end: 300, travelled: 189 }, false],
  ['a slide into the last fifth counts', { rest: 50, end: 300, travelled: 190 }, true],
  ['a slide past the end counts', { rest: 50, end: 300, travelled: 900 }, true],
  ["a tap on a track that isn't measured yet doesn't count", { rest: 50, end: 0, travelled: 0 }, false],
  ["a slide on a track that isn't measured yet doesn't count", { rest: 50, end: 0, travelled: 200 }, false],
  [
    "a tap doesn't count on a track so narrow that the thumb rests in its last fifth",
    { rest: 50, end: 60, travelled: 0 },
    false,
  ],
])('%s', (_, slide, confirmed) => expect(isConfirmed(slide)).toBe(confirmed));

test('the thumb never leaves its track', () => {
  const at = (travelled: number) => thumbPosition({ rest: 50, end: 300, travelled });
  expect([-80, 0, 100, 900].map(at)).toEqual([50, 50, 150, 300]);
});

import { expect, test } from 'vitest';
import { isConfirmed, thumbPosition } from './slide';

test.each([
  ['just short of the last fifth', { rest: 50, end: 300, travelled: 189 }, false],
  ['into the last fifth', { rest: 50, end: 300, travelled: 190 }, true],
  ['past the end', { rest: 50, end: 300, travelled: 900 }, true],
  ['a tap on a track not yet measured', { rest: 50, end: 0, travelled: 0 }, false],
  ['a slide on a track not yet measured', { rest: 50, end: 0, travelled: 200 }, false],
  ['a tap on a track so narrow that the thumb rests in its last fifth', { rest: 50, end: 60, travelled: 0 }, false],
])('%s', (_, slide, confirmed) => expect(isConfirmed(slide)).toBe(confirmed));

test('the thumb stays on its track', () => {
  const at = (travelled: number) => thumbPosition({ rest: 50, end: 300, travelled });
  expect([-80, 0, 100, 900].map(at)).toEqual([50, 50, 150, 300]);
});

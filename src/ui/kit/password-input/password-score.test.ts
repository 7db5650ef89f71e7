import { expect, test } from 'vitest';
import { isSufficient, scorePassword } from './password-score';

test.each([
  ['', 8, 0],
  ['Ab1!xyz', 8, 1],
  ['aaaa', 4, 1],
  ['aaaaaa', 6, 2],
  ['qwertyui', 8, 22],
  ['qwertyu_', 8, 37],
  ['aB3,xZ7!', 8, 92],
  ['correct horse, battery 42 Staple!', 8, 100],
])('%j with at least %i characters scores %i', (text, minLength, score) => {
  expect(scorePassword(text, minLength)).toBe(score);
});

test('a score is sufficient above 70', () => expect([70, 71].map(isSufficient)).toEqual([false, true]));

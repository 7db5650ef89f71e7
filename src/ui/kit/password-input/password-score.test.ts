/*
 * Checks the points for sample passphrases and the limit for a good one.
 */
import { expect, test } from 'vitest';
import { isSufficient, scorePassword } from './password-score';

// `qwertyu_` gets 32 for its length and 15 for a letter with a symbol, but loses 10, because `\w`
// includes the underscore.
test.each([
  ['', 8, 0],
  ['Ab1!xyz', 8, 1],
  ['aaaa', 4, 1],
  ['aaaaaa', 6, 2],
  ['qwertyui', 8, 22],
  ['qwertyu_', 8, 37],
  ['aB3,xZ7!', 8, 92],
  ['correct horse, battery 42 Staple!', 8, 100],
])('gives %j, with a minimum of %i characters, %i points', (text, minLength, score) => {
  expect(scorePassword(text, minLength)).toBe(score);
});

test('a passphrase is good enough with more than 70 points', () =>
  expect([70, 71].map(isSufficient)).toEqual([false, true]));

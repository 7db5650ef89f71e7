/*
 * Checks `isStrong` with two tables, one of weak codes and one of strong codes. Each row holds a
 * code and the reason for its verdict, and both become part of the test's name.
 */
import { expect, test } from 'vitest';
import { isStrong } from './pin-strength';

test.each([
  ['', 'is empty'],
  ['159753', 'is a common code'],
  ['383833', 'has one digit four times'],
  ['727227', 'has two digits three times each'],
  ['904789', 'ends with rising digits'],
  ['639630', 'has digits that fall by three'],
  ['512239', 'has rising digits, with the middle one repeated'],
  ['311292', 'is 31 December'],
  ['121392', 'is 13 December with the month first'],
  ['290200', 'is 29 February of a leap year'],
])('%s is weak, because it %s', (code) => expect(isStrong(code)).toBe(false));

// In 383173, the three equal pairs of 3 take three from a worth of six. The three that remain are
// just enough.
test.each([
  ['383173', 'it has one digit three times, but also three others'],
  ['890372', '0 does not follow 9'],
  ['310492', 'April has 30 days'],
  ['290201', 'neither 1901 nor 2001 is a leap year'],
  ['001372', 'there is no month 0'],
])('%s is strong, because %s', (code) => expect(isStrong(code)).toBe(true));

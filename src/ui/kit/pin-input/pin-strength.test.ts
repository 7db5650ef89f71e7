import { expect, test } from 'vitest';
import { isStrong } from './pin-strength';

test.each([
  ['', 'is empty'],
  ['159753', 'is a common code'],
  ['383833', 'holds one digit four times'],
  ['727227', 'holds two digits three times each'],
  ['904789', 'ends in a rising run'],
  ['639630', 'falls by three'],
  ['512239', 'has a run with a repeated middle'],
  ['311292', 'is 31 December'],
  ['121392', 'is December 13 with the month first'],
  ['290200', 'is 29 February of a leap year'],
])('%s is weak: it %s', (code) => expect(isStrong(code)).toBe(false));

test.each([
  ['383173', 'one digit three times and three others'],
  ['890372', 'eight, nine, zero is no run'],
  ['310492', 'April has 30 days'],
  ['290201', '1901 and 2001 are no leap years'],
  ['001372', 'there is no month 0'],
])('%s is strong: %s', (code) => expect(isStrong(code)).toBe(true));

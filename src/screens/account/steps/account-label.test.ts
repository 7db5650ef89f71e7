import { expect, test } from 'vitest';
import { fitLabel } from './account-label';

test.each([
  ['My wallet ', 'My wallet '],
  ['two\r\nlines', 'twolines'],
  ['x'.repeat(70), 'x'.repeat(64)],
  // A part of this character would be another character, or none.
  [`${'x'.repeat(60)}👨‍👩‍👧`, 'x'.repeat(60)],
  [`${'x'.repeat(62)}💳`, `${'x'.repeat(62)}💳`],
])('stores the label %j as %j', (typed, label) => expect(fitLabel(typed)).toBe(label));

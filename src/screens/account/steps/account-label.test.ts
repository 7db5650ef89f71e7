import { expect, test } from 'vitest';
import { fitLabel } from './account-label';

test.each([
  ['My wallet ', 'My wallet '],
  ['two\r\nlines', 'twolines'],
  ['x'.repeat(70), 'x'.repeat(64)],
  // Half of one would be another sign, or none.
  [`${'x'.repeat(60)}👨‍👩‍👧`, 'x'.repeat(60)],
  [`${'x'.repeat(62)}💳`, `${'x'.repeat(62)}💳`],
])('%j becomes %j', (typed, label) => expect(fitLabel(typed)).toBe(label));

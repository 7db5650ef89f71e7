/*
 * Checks which steps `stepsInWindow` picks when six fit.
 */
import { expect, test } from 'vitest';
import { stepsInWindow } from './steps-window';

// For step 7 of 10, the smaller of 6 and 4 is the start, so the window stays full.
test.each([
  ['starts with the first step', 10, 0, [0, 1, 2, 3, 4, 5]],
  ['keeps one step before the current one', 10, 3, [2, 3, 4, 5, 6, 7]],
  ['ends with the last step', 10, 7, [4, 5, 6, 7, 8, 9]],
  ['shows all steps of a short flow', 3, 2, [0, 1, 2]],
  ['shows nothing of an empty flow', 0, 0, []],
])('%s', (_, length, current, steps) => expect(stepsInWindow(length, current, 6)).toEqual(steps));

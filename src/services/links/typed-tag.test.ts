/*
 * Checks that valid tags become plain digits, while "1.5" or 4294967296 stays whole.
 */
import { expect, test } from 'vitest';
import { readTypedTag } from './typed-tag';

test.each([
  ['007', '7'],
  ['１２', '12'],
  ['Destination tag: 12345', '12345'],
  ['1.5', '1.5'],
  ['4294967296', '4294967296'],
  ['', ''],
])('reads the tag "%s" as %s', (typed, tag) => expect(readTypedTag(typed)).toBe(tag));

/*
 * Checks that a readable message reaches people unchanged, while technical failures become the
 * default sentence.
 */
import { expect, test } from 'vitest';
import { ErrorMessages } from './constants/error-messages';
import { describeFailure } from './failure';

// The fourth row is a plain `Error`, so its type doesn't give it away: the braces in its text do.
test.each([
  [new Error('The account is not activated.'), 'The account is not activated.'],
  [new TypeError('Failed to fetch'), ErrorMessages.default],
  [new SyntaxError('Unexpected token < in JSON at position 0'), ErrorMessages.default],
  [new Error('Api error 500 {"error":{"code":500}}'), ErrorMessages.default],
  [undefined, ErrorMessages.default],
])('returns a sentence for %o', (failure, text) => expect(describeFailure(failure)).toBe(text));

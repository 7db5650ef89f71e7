/*
 * Checks initials for missing names, emoji and a leading space, where ' Evans' splits into '' and
 * 'Evans'.
 */
import { expect, test } from 'vitest';
import { initials } from './initials';

test.each([
  [undefined, '?'],
  ['', '?'],
  ['savings', 'S'],
  ['Mary Ann Evans', 'MA'],
  [' Evans', 'E'],
  ['🦊 fox', '🦊F'],
  ['🇳🇱 Bank', '🇳🇱B'],
])('the name %j has the initials %j', (name, expected) => expect(initials(name)).toBe(expected));

/*
 * Pins down how `addressOf` divides parameters between path and query, with an empty base so that
 * each expected string is the bare result.
 */
import { expect, test } from 'vitest';
import { addressOf, type Parameters } from './api-address';

// An `id` without a place in the path becomes an extra segment, so `{ id: 7, q: 'x' }` gives
// `/x/7?q=x`. A place without a parameter keeps its braces.
test.each<[string, Parameters | undefined, string]>([
  ['/payload/{uuid}', { uuid: 'U', from: 'QR' }, '/payload/U?from=QR'],
  ['/x', { a: { b: 1 }, list: ['p', 'q'] }, '/x?a%5Bb%5D=1&list%5B0%5D=p&list%5B1%5D=q'],
  ['/x', { id: 7, q: 'x' }, '/x/7?q=x'],
  ['/x', 'abc', '/x/abc'],
  ['/x', undefined, '/x'],
  ['/x/{missing}', { other: true }, '/x/{missing}?other=true'],
  ['/kiplet/{category}', { category: 'message,featured' }, '/kiplet/message,featured'],
  ['/handle', 'user$domain', '/handle/user$domain'],
  // Currency codes and handles may contain any character, but never change the rest of the address.
  ['/line/{issuer}/{currency}', { issuer: '{currency}', currency: 'A#B' }, '/line/%7Bcurrency%7D/A%23B'],
  ['/x', 'a/../b?c', '/x/a%2F..%2Fb%3Fc'],
])('builds the address for %s with %j', (path, parameters, expected) =>
  expect(addressOf('', path, parameters)).toBe(expected),
);

// `encodeURIComponent` leaves dots as they are, so only throwing keeps these out.
test.each(['.', '..'])('refuses the value "%s", which would change the path', (value) =>
  expect(() => addressOf('', '/x/{id}', { id: value })).toThrow(Error),
);

/*
 * Tries `openURL` with addresses that it must open or refuse, and looks at what reached the
 * browser.
 */
import { expect, test, vi } from 'vitest';
import { Linking } from './linking';

/**
 * Stands for both a new tab and the outer page, whose calls each have the address as first
 * argument.
 */
const opened = vi.fn();
vi.stubGlobal('window', { open: opened, top: { location: { assign: opened } } });

test.each([
  ['https://kelvo.example/app', true],
  ['mailto:support@kelvo.example', true],
  ['another-wallet://return?id=1', true],
  ['javascript:alert(1)', false],
  ['  JavaScript:alert(1)', false],
  ['data:text/html,<script>alert(1)</script>', false],
  ['file:///etc/passwd', false],
  ['wss://kelvo.example/', false],
  ['no address', false],
])('may open %s: %s', async (url, expected) => {
  opened.mockClear();
  if (!expected) await expect(Linking.openURL(url)).rejects.toThrow('cannot be opened');
  else await Linking.openURL(url);
  // A refused address must reach neither.
  expect(opened.mock.calls.map(([address]) => address)).toEqual(expected ? [url] : []);
});

/*
 * Checks which answers of the relay are taken as a page address, and that the others end in an
 * error people can read.
 */
import { expect, test, vi } from 'vitest';
import { configureWebView, readAnswer, requestPage } from './relay';

// Must run before the tests, because `readAnswer` compares each address with the origin of this
// URL.
configureWebView({ relayUrl: 'http://127.0.0.1:8081/sandbox/relay' });

test('accepts a page from the origin of the relay', () => {
  expect(readAnswer({ address: 'http://127.0.0.1:8081/page/1' })).toBe('http://127.0.0.1:8081/page/1');
});

// The second address differs only in its port, 8080 instead of 8081, which is enough for another
// origin. `/page/1` fails earlier, since it can't be parsed without a base.
test.each([
  [{ error: 'There is no such page.' }, 'There is no such page.'],
  [{ address: 'http://127.0.0.1:8080/page/1' }, 'could not be loaded'],
  [{ address: 'javascript:alert(1)' }, 'could not be loaded'],
  [{ address: '/page/1' }, 'could not be loaded'],
  [null, 'could not be loaded'],
])('rejects the answer %j', (answer, message) => {
  expect(() => readAnswer(answer)).toThrow(message);
});

test('rejects an HTML page that a server sends in place of the relay', async () => {
  vi.stubGlobal('fetch', async () => new Response('<!doctype html><title>502</title>'));
  const asked = requestPage({ uri: 'https://kelvo.example' }, new AbortController().signal);
  await expect(asked).rejects.toThrow('The page could not be loaded.');
});

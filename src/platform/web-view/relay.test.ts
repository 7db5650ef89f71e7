import { expect, test, vi } from 'vitest';
import { configureWebView, readAnswer, requestPage } from './relay';

configureWebView({ relayUrl: 'http://127.0.0.1:8081/sandbox/relay' });

test('a page is only loaded from the origin of the relay', () => {
  expect(readAnswer({ address: 'http://127.0.0.1:8081/page/1' })).toBe('http://127.0.0.1:8081/page/1');
});

test.each([
  [{ error: 'There is no such page.' }, 'There is no such page.'],
  [{ address: 'http://127.0.0.1:8080/page/1' }, 'could not be loaded'],
  [{ address: 'javascript:alert(1)' }, 'could not be loaded'],
  [{ address: '/page/1' }, 'could not be loaded'],
  [null, 'could not be loaded'],
])('%j is an error', (answer, message) => {
  expect(() => readAnswer(answer)).toThrow(message);
});

test('who answers in place of the relay is no relay', async () => {
  vi.stubGlobal('fetch', async () => new Response('<!doctype html><title>502</title>'));
  const asked = requestPage({ uri: 'https://kelvo.example' }, new AbortController().signal);
  await expect(asked).rejects.toThrow('The page could not be loaded.');
});

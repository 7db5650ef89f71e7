/**
 * Gives settings to a page that isn't served by the sandbox.
 */
import type { Page } from 'playwright-core';

/** `settings` is a record, or the text that the page would contain. */
export const supply = (settings: object | string) => (page: Page) =>
  page.addInitScript(
    (content) => {
      // At this moment the page has been read, and none of its modules has run.
      document.addEventListener('readystatechange', () => {
        if (document.readyState !== 'interactive') return;
        const tag = document.createElement('meta');
        tag.name = 'kelvo:settings';
        tag.content = content;
        document.head.prepend(tag);
      });
    },
    typeof settings === 'string' ? settings : JSON.stringify(settings),
  );

/**
 * Settings for a page that no server of ours supplies with them.
 */
import type { Page } from 'playwright-core';

/** Takes a record, or the text as it would stand in the page. */
export const supply = (settings: object | string) => (page: Page) =>
  page.addInitScript(
    (content) => {
      // The page has been read, and none of its modules has run.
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

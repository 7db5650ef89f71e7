/**
 * Remembers all toasts of a page. They disappear after two seconds, and on a busy machine a test may look too late.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

export const rememberToasts = (page: Page) =>
  page.addInitScript(() => {
    const toasts: string[] = [];
    Object.assign(window, { toasts });
    new MutationObserver(() => {
      const text = document.querySelector('[role="status"]')?.textContent;
      if (text && text !== toasts.at(-1)) toasts.push(text);
    }).observe(document, { subtree: true, childList: true });
  });

export const awaitToast = (page: Page, text: string): Promise<void> =>
  expect.poll(() => page.evaluate(() => Object(window).toasts)).toContainEqual(expect.stringContaining(text));

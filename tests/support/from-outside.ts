/**
 * Does to the app what the phone does: opens links in it, and moves it to the background and back.
 */
import type { Page } from 'playwright-core';

export const openLink = (page: Page, link: string): Promise<unknown> =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), link);

/** Locks the app, as after a long time in the background. */
export async function lockApp(page: Pick<Page, 'evaluate'>): Promise<void> {
  await page.evaluate(() => window.inside.CoreRepository.saveSettings({ lastUnlockedTimestamp: 0 }));
  await leaveAndReturn(page);
}

export const leaveAndReturn = (page: Pick<Page, 'evaluate'>): Promise<void> =>
  page.evaluate(() => {
    for (const value of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
    }
  });

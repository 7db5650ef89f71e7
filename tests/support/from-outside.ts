/**
 * What the phone does to the app while its user is busy with something else.
 */
import type { Page } from 'playwright-core';

export const openLink = (page: Page, link: string): Promise<unknown> =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), link);

/** The app was in the background for longer than it stays unlocked. */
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

/**
 * Hides a page behind another tab. The browser then draws no frames, and slows the timers of the page down.
 */
import type { Page } from 'playwright-core';

/**
 * Returns a function that shows the page again. Locators wait for frames, so only use `evaluate` until then.
 */
export async function hide(page: Page): Promise<() => Promise<void>> {
  const tab = await page.context().newPage();
  await tab.bringToFront();
  await keepVisible(page, false);
  return async () => {
    await keepVisible(page, true);
    await tab.close();
  };
}

/**
 * Playwright makes each page believe that it is in front. Only its own session with the page can end that, and its
 * types don't know the way there.
 */
async function keepVisible(page: Page, enabled: boolean): Promise<void> {
  const session = Object(page)._connection.toImpl(page).delegate._mainFrameSession._client;
  await session.send('Emulation.setFocusEmulationEnabled', { enabled });
  await page.evaluate(async (isHidden) => {
    while (document.hidden !== isHidden) {
      await new Promise((resolve) => document.addEventListener('visibilitychange', resolve, { once: true }));
    }
  }, !enabled);
}

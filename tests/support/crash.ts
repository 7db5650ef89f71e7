/**
 * A page that dies, as when the phone runs out of memory, and the one after it.
 */
import type { Page } from 'playwright-core';

export const random = (below: number) => Math.floor(Math.random() * below);

export async function dieWithin(page: Page, longestMs: number): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const death = page.waitForEvent('crash');
  setTimeout(() => session.send('Page.crash').catch(() => {}), random(longestMs));
  await death;
}

/** The next start of the app, after the page before has died. */
export async function restart(dead: Page, url: string): Promise<Page> {
  const page = await dead.context().newPage();
  await dead.close();
  await page.goto(url, { waitUntil: 'commit' });
  return page;
}

/**
 * A page that dies, as when the phone runs out of memory, and the one after it.
 */
import type { Page } from 'playwright-core';
import { onTestFailed } from 'vitest';

const seed = Number(process.env.SEED ?? (Date.now() % 1_000_000) + 1);
let drawn = seed;

/** Each test that takes random numbers begins with it: a failure tells how to have the same ones again. */
export function startRandom(): void {
  drawn = seed;
  onTestFailed(() => console.error(`SEED=${seed} makes the same choices again.`));
}

export function random(below: number): number {
  drawn = (drawn * 48_271) % 2_147_483_647;
  return Math.floor((drawn / 2_147_483_647) * below);
}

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

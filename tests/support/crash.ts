/**
 * Makes a page crash, as when the phone runs out of memory, and starts the app again.
 */
import type { Page } from 'playwright-core';
import { onTestFailed } from 'vitest';

const seed = Number(process.env.SEED ?? (Date.now() % 1_000_000) + 1);
let drawn = seed;

/**
 * Call it first in each test that uses `random`. If the test fails, its output says how to repeat the same random
 * choices.
 */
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

/** Starts the app again after its page has crashed. */
export async function restart(dead: Page, url: string): Promise<Page> {
  const page = await dead.context().newPage();
  await dead.close();
  await page.goto(url, { waitUntil: 'commit' });
  return page;
}

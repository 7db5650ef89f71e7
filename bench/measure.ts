/**
 * Compares what we measure with a yardstick of the same run: a ratio means the same on every machine.
 */
import { availableParallelism, loadavg } from 'node:os';
import type { Browser, Page } from 'playwright-core';
import { launchChromium } from '../tests/support/chromium';
import { lookFirst } from '../tests/support/look-first';

export interface Result {
  name: string;
  ratio: number;
  /** What the ratio is meant to stay below. */
  aim?: number;
}

/**
 * Both sides take turns, and the fastest round of each counts: that one was disturbed least. Of many short ones,
 * some are undisturbed on a busy machine, too.
 */
export function compare(
  name: string,
  run: () => unknown,
  yardstick: () => unknown,
  calls: number,
  aim?: number,
  rounds = 400,
): Result {
  const best = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < rounds; round++) {
    [run, yardstick].forEach((side, index) => {
      const start = performance.now();
      for (let call = 0; call < calls; call++) side();
      best[index] = Math.min(best[index] ?? 0, performance.now() - start);
    });
  }
  return { name, ratio: (best[0] ?? 0) / (best[1] ?? 1), aim };
}

/**
 * As people have it. In tests it compiles beside nothing and never twice, which slows the app down more than any yardstick,
 * and more so on a machine with other cores.
 */
export async function launchBrowser(): Promise<Browser> {
  const browser = await launchChromium('--js-flags=');
  const page = await browser.newPage();
  lookFirst(page);
  await page.close();
  return browser;
}

/**
 * Opens a page that tells by `console.info('after', milliseconds)` how long something took. To ask for that would hold up
 * the page, and only the one that isn't done yet.
 */
export async function timeOfVisit(page: Page, url: string): Promise<number> {
  const told = page.waitForEvent('console', (message) => message.text().startsWith('after '));
  // The app that is being left may be on its way in the history, and call this off.
  await page.goto(url).catch(() => page.goto(url));
  return Number((await told).text().split(' ')[1]);
}

/** Processes that wait for a processor, for each there is. From 1 on, waiting times say little. */
const busyness = (): string => ((loadavg()[0] ?? 0) / availableParallelism()).toFixed(1);

export function print({ name, ratio, aim }: Result): void {
  const verdict = aim === undefined ? '' : `aim: under ${aim}, `;
  console.log(`${name}: ${ratio.toFixed(2)} (${verdict}load per core: ${busyness()})`);
}
